/*
 * Turns the words of the command line into an Options value by way of one table. Parse looks up
 * each word that begins with -- in that table, takes the next word as its value where the row
 * names one, and lets the row's function check and store it. The text is also kept in Given, which
 * is the only place where some rows leave their value. Whatever is wrong ends in a
 * std::runtime_error, and the help text is printed from the same table, so a new row needs no
 * other change here.
 */
#include "app/Options.h"

#include <charconv>
#include <filesystem>
#include <limits>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/core/Registry.h"
#include "presentation/localization/LanguageCode.h"

namespace {

// Accepts the text only when from_chars has used all of it: "12x" stops early, and "", " 5" and
// "+5" do not begin with a digit, so all of them throw. A number too large for T throws as well,
// and so does a minus sign where T is unsigned.
template <class T>
T Number(std::string_view text, T least) {
    T number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < least)
        throw std::runtime_error(fmt::format("\"{}\" is no whole number from {} on", text, least));
    return number;
}

// Cuts at the first match, so "5=a=b.png" gives "5" and "a=b.png". Either half may be empty;
// Number then refuses it where a number is wanted.
std::pair<std::string, std::string> Split(const std::string& text, char at) {
    size_t place = text.find(at);
    if (place == text.npos) throw std::runtime_error(fmt::format("\"{}\" has no {}", text, at));
    return {text.substr(0, place), text.substr(place + 1)};
}

// Other devices may never end.
std::string FileToRead(const std::string& file) {
    // A file that does not exist passes here, as it is no character device. /dev/null is let
    // through because reading it ends at once.
    if (std::filesystem::is_character_file(file) && file != "/dev/null")
        throw std::runtime_error(fmt::format("{} is a device", file));
    return file;
}

// An empty Value marks a switch, for which Parse takes no further word. Read is a plain function
// pointer, so the lambdas in the table cannot capture anything.
struct Option {
    std::string_view Name, Value, Help;
    void (*Read)(Options& options, const std::string& value);
};

// A row whose function ignores its value leaves it to be read from Given. "scene" and "level" both
// write Scene, so the later one on the command line wins.
constexpr Option All[] = {
    {"scene", "NAME", "start with this scene", [](Options& o, const std::string& v) { o.Scene = v; }},
    {"level", "NAME", "start a run of this level at once, without menus",
     [](Options& o, const std::string&) { o.Scene = "level"; }},
    {"patterns", "NAME,NAME", "with --level: these patterns, and then the end; with --scene PatternEditor: this one",
     [](Options&, const std::string&) {}},
    {"difficulty", "NAME", "with --level: only Easy, Medium, Hard or Expert, or a mutator's number",
     [](Options&, const std::string&) {}},
    {"autopilot", "PILOT", "let good, fair, keys, poor or blind play every run",
     [](Options& o, const std::string& v) { o.Autopilot = v; }},
    {"soak", "N", "press anything on every screen for N frames while services fail, and end at the first fault",
     [](Options& o, const std::string& v) { o.Frames = Number<int64_t>(v, 1), o.IsSoak = true; }},
    {"balance", "N", "with --level: let each pilot, or that of --autopilot, play N runs; print how they fared",
     [](Options& o, const std::string& v) {
         // Called only for its check; the count itself stays in Given. The largest number of
         // frames means no end in practice, and being other than 0 it also makes IsWithoutDisplay
         // and IsRepeatable true.
         Number(v, 1);
         o.Frames = std::numeric_limits<int64_t>::max();
     }},
    {"profile", "NAME", "play as this player; a name with a / is a folder",
     [](Options& o, const std::string& v) { o.Profile = v; }},
    {"seasoned", "", "if the profile is new, make it that of a player of level 12",
     [](Options& o, const std::string&) { o.Seasoned = true; }},
    {"make-seasoned", "", "only make that player, as of now, and end",
     [](Options& o, const std::string&) { o.MakeSeasoned = true; }},
    {"link", "ADDRESS", "open this invite link of a friend", [](Options&, const std::string&) {}},
    {"size", "WIDTHxHEIGHT", "size of the window, such as 1920x1080",
     [](Options& o, const std::string& v) {
         // "1920x1080" becomes 1920 and 1080. Anything below 320 or 180 is refused.
         auto [width, height] = Split(v, 'x');
         o.Width = Number(width, 320), o.Height = Number(height, 180);
     }},
    {"language", "CODE", "start in this language, such as eng or deu, whatever the player has chosen",
     [](Options&, const std::string& v) {
         // Only checks that the code is known; the text itself is found in Given.
         if (!engine::EnumerationOf<LanguageCode>().Parse(v))
             throw std::runtime_error(fmt::format("\"{}\" is no language", v));
     }},
    {"frames", "N", "run N frames without a window, as fast as possible; the exit code is 1 after any error",
     [](Options& o, const std::string& v) { o.Frames = Number<int64_t>(v, 1); }},
    {"picture", "N=FILE", "write frame N as a PNG file; may be given several times",
     [](Options& o, const std::string& v) {
         // "90=a.png" asks for frame 90 in a.png. Frames count from 1, so 0 is refused.
         auto [frame, file] = Split(v, '=');
         o.Pictures.emplace_back(Number<int64_t>(frame, 1), file);
     }},
    {"watch", "OBJECT/CHILD:COMPONENT.FIELD", "print this value in every frame; may be given several times",
     [](Options& o, const std::string& v) { o.Watches.push_back(v); }},
    {"input", "FILE", "take the input from a file, with lines such as \"60 key down Space\" or \"tap ButtonPlay\"",
     [](Options& o, const std::string& v) { o.InputFile = FileToRead(v); }},
    {"tour", "SCRIPT", "play a script of tests/tour without a window; the exit code is 1 when it fails",
     [](Options& o, const std::string& v) { o.InputFile = FileToRead(v), o.IsTour = true; }},
    {"pictures", "FOLDER", "write the pictures that the script names into this folder",
     [](Options& o, const std::string& v) { o.PictureFolder = v; }},
    {"record", "FILE", "write the input into such a file", [](Options& o, const std::string& v) { o.RecordFile = v; }},
    {"seed", "N", "make chance repeat itself",
     [](Options& o, const std::string& v) { o.Seed = Number<uint64_t>(v, 0); }},
    {"developer", "", "show the frame rate, and let F12 open the inspector",
     [](Options& o, const std::string&) { o.Developer = true; }},
    {"debug-physics", "", "show shapes, joints and contacts",
     [](Options& o, const std::string&) { o.DebugPhysics = true; }},
    {"check-content", "", "list all faults of the content folder, and end",
     [](Options& o, const std::string&) { o.CheckContent = true; }},
    {"help", "", "show this", [](Options& o, const std::string&) { o.Help = true; }},
};

// Names must match in full; there are no short forms. The table lives as long as the program, so
// the reference stays valid.
const Option& Find(std::string_view name) {
    for (const Option& option : All)
        if (name == option.Name) return option;
    throw std::runtime_error(fmt::format("There is no option --{}; --help lists them all.", name));
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        if (!arguments[i].starts_with("--"))
            throw std::runtime_error(fmt::format("\"{}\" is no option; --help lists them all.", arguments[i]));
        const Option& option = Find(arguments[i].substr(2));
        std::string value;
        // The next word is the value even if it begins with --, so "--seed --help" fails in Number
        // instead of showing the help.
        if (!option.Value.empty()) {
            if (i + 1 == arguments.size() || arguments[i + 1].empty())
                throw std::runtime_error(fmt::format("--{} needs {}.", option.Name, option.Value));
            value = arguments[++i];
        }
        // Puts the option and its expected value before the reason: "--size 12" ends as --size
        // needs WIDTHxHEIGHT: "12" has no x.
        try {
            option.Read(options, value);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("--{} needs {}: {}.", option.Name, option.Value, error.what()));
        }
        // Reached only after Read has accepted the value. A switch is entered with an empty text,
        // so its key tells that it was given.
        options.Given[std::string(option.Name)] = value;
    }
    // Waits until all words are read, because --frames may stand behind --picture. With 60 frames,
    // picture 60 passes and 61 throws; with Frames at 0 there is no limit.
    for (const auto& [frame, file] : options.Pictures)
        if (options.Frames && frame > options.Frames)
            throw std::runtime_error(
                fmt::format("There is no frame {} for {}: --frames ends at {}.", frame, file, options.Frames));
    return options;
}

std::string Options::HelpText() {
    std::string text = "Vemmick: Tumblegrove. Options:\n";
    for (const Option& option : All)
        text += fmt::format("  --{} {}\n      {}\n", option.Name, option.Value, option.Help);
    return text;
}
