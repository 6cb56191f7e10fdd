// Turns the recipes below content/sounds, music and voices into the sounds that the game loads:
//   sounds CONTENT OUTPUT
// Only what changed is made anew.
#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <regex>
#include <set>

#include <nlohmann/json.hpp>

#include "../InParallel.h"
#include "Score.h"
#include "Speaker.h"
#include "VorbisFile.h"

namespace fs = std::filesystem;

namespace {

constexpr float Loudness = -16;          // LUFS
constexpr size_t Moment = Rate * 2 / 5;  // as long as the ear takes to judge it

Json ReadRecipe(const fs::path& file) {
    std::ifstream text(file);
    // The last argument lets recipes hold comments; the one before makes a syntax error throw.
    return Json::parse(text, nullptr, true, true);
}

// ---- effects ---------------------------------------------------------------------------------------

void WriteEffect(Stereo sound, float loudness, bool isLoop, const fs::path& target) {
    // GainFor gets both sides, but the left alone goes into the file: effects and voices are mono.
    float gain = GainFor(sound, Loudness + loudness, Moment);
    for (float& sample : sound.Left) sample *= gain;
    Limit(sound.Left);
    // A loop keeps its silent end, which belongs to its length.
    if (!isLoop) CutSilentEnd(sound.Left);
    WriteVorbis(target, {sound.Left});
}

void MakeEffect(const fs::path& recipeFile, const fs::path& target) {
    Json recipe = ReadRecipe(recipeFile);
    const std::set<std::string> keys{"layers", "notes", "step", "room", "loop", "loudness"};
    for (auto& [key, value] : recipe.items())
        if (!keys.contains(key)) throw std::runtime_error("a recipe has no value " + key);
    constexpr float untilItEnds = 1000;
    // Without a step a note is held for 1000 seconds: layers without sustain end by their decay,
    // while those with sustain need a hold.
    float loop = recipe.value("loop", 0.f), step = recipe.value("step", untilItEnds), room = recipe.value("room", 0.f);

    Instrument instrument(recipe.at("layers"));
    Stereo sound;
    sound.Resize(size_t(loop * Rate));
    unsigned count = 0;
    // A "." is a rest that still takes its step. With a step of 0.25 the third note starts at
    // sample 24000. The count is also the take, so repeated noises differ.
    for (const std::string note : recipe.value("notes", Json{"A4"})) {
        if (note != ".")
            sound.Add(instrument.Play(PitchOf(float(ReadNote(note))), step, count), size_t(step * float(count) * Rate),
                      1, 1, loop > 0);
        ++count;
    }
    if (room > 0) {
        Stereo back = Room(sound, loop > 0);
        sound.Add(back.Left, 0, room, room, false);
    }
    WriteEffect(std::move(sound), recipe.value("loudness", 0.f), loop > 0, target);
}

// ---- voices ----------------------------------------------------------------------------------------

// All that a speaker says, by the name of its sound: his own lines, and the texts whose keys are his.
std::map<std::string, std::string> LinesOf(const Json& speaker, const fs::path& texts) {
    // The texts come second, so they replace a line of the same name.
    auto lines = speaker.value("lines", std::map<std::string, std::string>());
    const std::regex keys(speaker.at("texts").get<std::string>());
    std::ifstream file(texts);
    for (std::string line; std::getline(file, line);) {
        size_t sign = line.find('=');
        // The whole key must match, and the text may hold further equal signs: "A=b=c" gives b=c
        // under A.
        if (sign != line.npos && std::regex_match(line.substr(0, sign), keys))
            lines[line.substr(0, sign)] = line.substr(sign + 1);
    }
    return lines;
}

// When the line was last worded anew. The file remembers it, so that a change of other texts costs nothing.
fs::file_time_type Remember(const std::string& line, const fs::path& file) {
    std::string before;
    std::getline(std::ifstream(file), before);
    // An empty line equals what a missing file yields, so existence is asked too; last_write_time
    // would throw without the file.
    if (before != line || !fs::exists(file)) {
        fs::create_directories(file.parent_path());
        std::ofstream(file) << line;
    }
    return fs::last_write_time(file);
}

void MakeLine(const fs::path& speakerFile, const std::string& line, const fs::path& target) {
    Samples speech = Speaker(ReadRecipe(speakerFile)).Say(line);
    WriteEffect({speech, speech}, 0, false, target);
}

// ---- music -----------------------------------------------------------------------------------------

// The intro ends like the loop does, so that the loop's beginning follows both.
void LeadOver(Samples& intro, const Samples& loop) {
    // These 960 samples take 20 milliseconds, and both sounds must be at least as long. The weight
    // of the loop grows from 1/960 to 1, so the intro's last sample equals the loop's.
    constexpr size_t fade = Rate / 50;
    for (size_t i = 0; i < fade; ++i) {
        float& sample = intro[intro.size() - fade + i];
        sample = std::lerp(sample, loop[loop.size() - fade + i], float(i + 1) / fade);
    }
}

// Night.ogg has Night_Intro.ogg beside it. RemoveOrphans relies on the same name to keep it.
fs::path IntroOf(const fs::path& music) { return music.parent_path() / (music.stem().string() + "_Intro.ogg"); }

void MakeMusic(const fs::path& recipeFile, const fs::path& target) {
    // The callback below hands out references, which stay valid while a map grows; a vector would
    // move its instruments.
    std::map<std::string, Instrument> instruments;
    Score score(ReadRecipe(recipeFile), [&](const std::string& name) -> const Instrument& {
        fs::path file = recipeFile.parent_path() / "instruments" / (name + ".json");
        return instruments.try_emplace(name, ReadRecipe(file)).first->second;
    });
    Stereo loop = score.Loop(), intro = score.Intro();
    // One gain, taken from the loop, serves both, so the loudness does not jump where the intro
    // ends.
    float gain = GainFor(loop, Loudness, loop.Count());
    for (Samples* side : {&loop.Left, &loop.Right, &intro.Left, &intro.Right}) {
        for (float& sample : *side) sample *= gain;
        Limit(*side);
    }
    // An intro from an earlier run must not outlive its place in the recipe.
    fs::remove(IntroOf(target));
    if (intro.Count()) {
        // After the limiting, so that both ends match as they are written.
        LeadOver(intro.Left, loop.Left);
        LeadOver(intro.Right, loop.Right);
        WriteVorbis(IntroOf(target), {intro.Left, intro.Right});
    }
    // Last, because MakeChanged looks at this file: if the run stops before it, the music is made
    // again.
    WriteVorbis(target, {loop.Left, loop.Right});
}

// ---- all of them -----------------------------------------------------------------------------------

struct Item {
    fs::path Recipe, Target;
    std::function<void(const fs::path& recipe, const fs::path& target)> Make;
    fs::file_time_type Changed;  // with all that it uses
};

fs::file_time_type NewestIn(const fs::path& folder) {
    // The folder's own time changes when a file is added or removed, so that a deleted instrument
    // counts too.
    fs::file_time_type newest = fs::last_write_time(folder);
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        newest = std::max(newest, entry.last_write_time());
    return newest;
}

fs::file_time_type LastChangeOf(const fs::path& recipe) {
    // The running program counts as well, so a new build of it makes all sounds anew.
    return std::max(fs::last_write_time(recipe), fs::last_write_time("/proc/self/exe"));
}

void AddLines(const fs::path& speaker, const fs::path& texts, const fs::path& output, std::vector<Item>& items) {
    for (const auto& [name, line] : LinesOf(ReadRecipe(speaker), texts)) {
        // The line is copied, since the items outlive the map it comes from.
        auto make = [line](const fs::path& recipe, const fs::path& target) { MakeLine(recipe, line, target); };
        fs::file_time_type worded = Remember(line, output / "voices" / (name + ".said"));
        items.push_back(
            {speaker, output / "sounds/Voice" / (name + ".ogg"), make, std::max(worded, LastChangeOf(speaker))});
    }
}

std::vector<Item> FindRecipes(const fs::path& content, const fs::path& output) {
    std::vector<Item> items;
    auto add = [&](const fs::path& recipe, auto make, fs::file_time_type changed) {
        if (recipe.extension() != ".json") return;
        // Below the content folder, sounds/Door/Open.json becomes sounds/Door/Open.ogg in the
        // output.
        fs::path target = output / recipe.lexically_relative(content).replace_extension(".ogg");
        items.push_back({recipe, target, make, std::max(changed, LastChangeOf(recipe))});
    };
    // One changed instrument makes all music anew, as nothing here looks up which recipe uses it.
    fs::file_time_type instruments = NewestIn(content / "music/instruments");
    for (const fs::directory_entry& entry : fs::directory_iterator(content / "music"))
        add(entry.path(), MakeMusic, instruments);
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(content / "sounds"))
        add(entry.path(), MakeEffect, fs::file_time_type::min());
    for (const fs::directory_entry& entry : fs::directory_iterator(content / "voices"))
        if (entry.path().extension() == ".json")
            AddLines(entry.path(), content / "Translations/eng.txt", output, items);
    return items;
}

// False when a recipe has a fault.
bool MakeChanged(const std::vector<Item>& items) {
    std::atomic<bool> allWorked = true;
    std::mutex printing;
    InParallel(items.size(), [&](size_t i) {
        const Item& item = items[i];
        // A target exactly as old as its last change is made again, since the order of the two is
        // not known.
        if (fs::exists(item.Target) && fs::last_write_time(item.Target) > item.Changed) return;
        // Caught here, a fault costs its own recipe and not the others.
        try {
            fs::create_directories(item.Target.parent_path());
            item.Make(item.Recipe, item.Target);
        } catch (const std::exception& error) {
            allWorked = false;
            std::lock_guard lock(printing);
            std::cerr << item.Recipe.string() << ": " << error.what() << "\n";
        }
    });
    return allWorked;
}

void RemoveOrphans(const std::vector<Item>& items, const fs::path& output) {
    std::set<fs::path> wanted;
    for (const Item& item : items) {
        wanted.insert(item.Target);
        // An intro has no item of its own, so it is named here or it would be deleted.
        if (item.Target.parent_path() == output / "music") wanted.insert(IntroOf(item.Target));
    }
    // Gathered first, as deleting during the walk may upset the iterator. Leftover .part files go
    // as well.
    std::vector<fs::path> orphans;
    for (const char* folder : {"sounds", "music"})
        if (fs::exists(output / folder))
            for (const fs::directory_entry& entry : fs::recursive_directory_iterator(output / folder))
                if (entry.is_regular_file() && !wanted.contains(entry.path())) orphans.push_back(entry.path());
    for (const fs::path& orphan : orphans) fs::remove(orphan);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "sounds CONTENT OUTPUT\n";
        return 2;
    }
    try {
        std::vector<Item> items = FindRecipes(arguments[1], arguments[2]);
        // A fault in FindRecipes throws before this, so a list cut short by it deletes no sounds.
        RemoveOrphans(items, arguments[2]);
        return MakeChanged(items) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "sounds: " << error.what() << "\n";
        return 1;
    }
}
