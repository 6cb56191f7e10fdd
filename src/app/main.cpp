/*
 * Reads the options and then does one job: print help, check the content, fill a profile with a
 * seasoned player, or run the game. Run sets up clock, scene and input before it opens the window,
 * then services and the first scene, and hands over to RunFrames. Each turn there advances the
 * script or random player, runs one engine frame, prints the watches and saves pictures. Errors
 * thrown on the way end up in main, which prints them and returns 2.
 */
#include <filesystem>
#include <iostream>

#include <fmt/ranges.h>

#include "app/FrameClock.h"
#include "app/LostWindow.h"
#include "app/Options.h"
#include "app/PhysicsPicture.h"
#include "app/Profile.h"
#include "app/RunAtExit.h"
#include "app/SeasonedPlayer.h"
#include "app/Watch.h"
#include "devtools/autopilot/Autopilot.h"
#include "app/script/ScriptPlayer.h"
#include "app/soak/RandomPlayer.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Application.h"
#include "engine/core/ContentCheck.h"
#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Devices.h"
#include "engine/input/InputFile.h"
#include "engine/render/Window.h"
#include "services/ServicePanel.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/Services.h"
#include "startup/flow/SceneNames.h"

using namespace engine;

namespace {

// A fault of whoever starts the game; said in one sentence.
[[noreturn]] void Refuse(const std::string& sentence) { throw std::runtime_error(sentence); }

// What must be the same in each run, so that the same frames give the same pictures.
std::shared_ptr<ManualClock> MakeRepeatable() {
    // The clock stands still unless someone advances it; RunFrames does so through the pointer
    // that is returned here.
    auto clock = std::make_shared<ManualClock>();
    Clock::Replace(clock);
    Worker::MakePredictable();
    Random::Seed(1);
    return clock;
}

// The exit code is 0 for clean content and 1 when there is at least one problem, so that a calling
// program can tell.
int CheckContent() {
    std::vector<ContentProblem> problems = ContentCheck::Run();
    for (const ContentProblem& problem : problems) std::cout << problem.ToText() << '\n';
    std::cout << fmt::format("{} faults in the content\n", problems.size());
    Loop::Shutdown();
    return problems.empty() ? 0 : 1;
}

// By the computer's own clock, so that his chests, events and challenges are those of today.
int OnlyMakeSeasonedPlayer(const Options& options) {
    if (options.Profile.empty()) Refuse("--make-seasoned needs --profile.");
    // Opened before the player is made, and kept until the function ends, since his data goes into
    // this folder.
    const Profile profile(options);
    if (profile.IsReadOnly()) Refuse(fmt::format("Nothing can be kept in {}.", options.Profile));
    if (!MakeSeasonedPlayer(nullptr)) Refuse(fmt::format("There is a player in {} already.", options.Profile));
    Loop::Shutdown();
    std::cout << fmt::format("Meet him with: ./play --profile {}\n", options.Profile);
    return 0;
}

// Without a scene option the first name of the list is taken. Throws for an unknown scene, and Run
// calls it before there is a window.
std::string FirstScene(const Options& options) {
    std::vector<std::string> names = Scenes::Names();
    if (names.empty()) Refuse("The game cannot start: content/scenes.json is missing or names no scene.");
    if (options.Scene.empty()) return names.front();
    if (options.Scene == SceneNames::Gameplay) return std::string(SceneNames::Loading);  // the only way there
    if (!Resources::Exists(typeid(TextAsset), "scenes/" + options.Scene))
        Refuse(fmt::format("There is no scene {}; there are: {}.", options.Scene, fmt::join(names, ", ")));
    return options.Scene;
}

void EngageAutopilot(const std::string& name) {
    const Pilot* pilot = Pilot::Find(name);
    if (!pilot) Refuse(fmt::format("There is no pilot {}; --help names them.", name));
    Autopilot::Engage(*pilot);
}

// A script may name options of its own; those of the command line hold over them.
Options ReadOptions(const std::vector<std::string>& arguments) {
    // Parsed once to learn the input file, then again with everything in order: for a tour the
    // language first, then the script's options, then the command line. A later option holds over
    // an earlier one, so both script and command line can still choose another language.
    Options options = Options::Parse(arguments);
    if (options.InputFile.empty()) return options;
    std::vector<std::string> all = ScriptFile::Read(options.InputFile).Options;
    if (options.IsTour) all.insert(all.begin(), {"--language", "eng"});  // whatever this computer speaks
    all.insert(all.end(), arguments.begin(), arguments.end());
    return Options::Parse(all);
}

// None when the input comes from the player, or from a file that goes by frames alone.
std::unique_ptr<ScriptPlayer> OpenScript(const Options& options, std::shared_ptr<ManualClock> clock) {
    if (options.InputFile.empty()) return nullptr;
    ScriptFile script = ScriptFile::Read(options.InputFile);
    // A tour gets a player even for a file without steps, because Run asks it at the end whether
    // it has finished. For other files without steps, null sends Run on to InputFile::Play.
    if (!options.IsTour && !script.HasSteps()) return nullptr;
    auto player = std::make_unique<ScriptPlayer>(std::move(script));
    player->PictureFolder = options.PictureFolder;
    player->Clock = std::move(clock);
    return player;
}

// What a player is spared is an error on a tour.
void BeStrictAboutTexts() {
    TranslationSystem& texts = TranslationSystem::Instance();
    // The option must be present here; ReadOptions puts it in for a tour with an input file.
    const std::string& wanted = *Application::Option("language");
    if (NameOf(texts.Language()) != wanted) Refuse(fmt::format("There are no texts in the language {}.", wanted));
    texts.OnMissingKey.AddForever([](std::string_view key) { Log::ErrorOnce("There is no text {}.", key); });
}

// Writes one line per watch: frame, name, value. The value is empty while the object does not
// exist. A watch that throws is logged and leaves the others to be printed.
void PrintWatches(std::vector<Watch>& watches, int64_t frame) {
    for (Watch& watch : watches) {
        try {
            std::string value = watch.Read();
            std::cout << frame << ',' << watch.Name() << ',' << value << '\n';
        } catch (const std::exception& error) {
            Log::ErrorOnce("{}: {}", watch.Name(), error.what());
        }
    }
    std::cout.flush();  // for who reads along
}

// As a phone does with a game that nobody sees.
void SleepWhilePaused() {
    Preferences::Save();
    Mixer::SetSuspended(true);
    // Quitting must end this loop as well, or a game closed while paused would never get out.
    // Reminders still appear between the waits.
    while (Application::IsPaused() && !Application::IsQuitting()) {
        Devices::Wait();
        ShowDueReminders();
    }
    Mixer::SetSuspended(false);
}

// `play` does something before each frame, and may end the game.
void RunFrames(const Options& options, std::vector<Watch>& watches, ManualClock* ownClock,
               const std::function<bool()>& play) {
    FrameClock frameClock;
    // Frames count from 1, as do the numbers of the pictures; zero in options.Frames means no
    // limit.
    for (int64_t frame = 1; !Application::IsQuitting() && (!options.Frames || frame <= options.Frames); ++frame) {
        if (Application::IsPaused()) {
            SleepWhilePaused();
            // Otherwise the time spent asleep would count as part of the next frame.
            frameClock.Restart();
        }
        if (!play()) break;
        ShowDueReminders();
        // Three cases: without a display each frame has the fixed length; with one it is the time
        // measured; with an own clock it is fixed again, display or not. The clock moves before
        // Loop::Frame, so the frame already sees its new time: in frame 60 it stands 60 fixed
        // frames after its start.
        int64_t length = options.IsWithoutDisplay() ? Loop::FixedFrame : frameClock.Next();
        if (ownClock) {
            length = Loop::FixedFrame;
            ownClock->Nanoseconds += length;
        }
        Loop::Frame(length);
        // Watches and pictures come after the frame, so both show its outcome, and before Present.
        PrintWatches(watches, frame);
        for (const auto& [number, file] : options.Pictures)
            if (number == frame) SavePicture(file);
        if (!Application::IsQuitting()) Window::Present();  // the window may be gone
        FrameTimes::Report();
    }
    // Read notes when it has found its object, so this catches misspelt paths. The error also
    // counts for the exit code of a run without display.
    for (const Watch& watch : watches)
        if (!watch.WasFound()) Log::Error("{}: there never was such an object", watch.Name());
}

int Run(const Options& options) {
    // A malformed watch throws here, before anything is opened.
    std::vector<Watch> watches(options.Watches.begin(), options.Watches.end());
    static const Profile profile(options);  // also a lost window ends it
    std::shared_ptr<ManualClock> ownClock = options.IsRepeatable() ? MakeRepeatable() : nullptr;
    // Has to follow MakeRepeatable, which seeds with 1 and would undo the wish of the command
    // line.
    if (options.Seed) Random::Seed(*options.Seed);
    std::string scene = FirstScene(options);
    if (!options.Autopilot.empty()) EngageAutopilot(options.Autopilot);
    std::unique_ptr<ScriptPlayer> script = OpenScript(options, ownClock);
    // Only a file for which OpenScript made no player is replayed as plain input; a failure ends
    // the run with 2.
    if (!script && !options.InputFile.empty() && !InputFile::Play(options.InputFile)) return 2;
    std::optional<RandomPlayer> randomPlayer;
    if (options.IsSoak) randomPlayer.emplace(options.Seed.value_or(1), ownClock, options.Frames);
    if (!options.RecordFile.empty() && !InputFile::Record(options.RecordFile)) return 2;

    if (options.Width) Window::Resize(options.Width, options.Height);
    if (!options.IsWithoutDisplay()) SurviveRefusedRequests();
    if (!Window::Open(options.IsWithoutDisplay() ? Window::Kind::ForPictures : Window::Kind::OnDisplay)) return 1;
    if (!options.IsWithoutDisplay()) {
        Window::SetTitle("Vemmick: Tumblegrove", "Torvek/Torvek_Tangerine_01");
        EndWhenWindowIsLost();
        Devices::Open();
        Mixer::OpenDevice();
    }
    // The result is ignored on purpose of the option: with a player already in the folder, the
    // game goes on with him. Without an own clock the pointer is null, which means the system's.
    if (options.Seasoned) MakeSeasonedPlayer(ownClock);
    UseLocalServices();
    if (profile.IsReadOnly()) ServicePanel::Warn("Storage_ReadOnly", profile.Folder());
    if (options.IsTour) BeStrictAboutTexts();
    if (options.DebugPhysics) PhysicsPicture::Show();
    if (options.Developer) Scenes::SurviveLoads(Clone(Scenes::Template("devtools/tools")));
    FrameTimes::AreOn = options.Developer;
    Scenes::Load(scene);

    // Returning false ends the game. The random player decides alone if there is one. Otherwise
    // only a tour ends with its script; after any other script the game runs on.
    RunFrames(options, watches, ownClock.get(), [&] {
        if (randomPlayer) return randomPlayer->Advance();
        return !script || script->Advance() || !options.IsTour;
    });
    // Only when the game itself quits, not when the frames are used up or a tour is over.
    if (Application::IsQuitting()) SettleRunAtExit();
    if (options.IsTour && !script->HasEnded()) Log::Error("{}: the game has ended before it.", options.InputFile);

    Application::SetPaused(true);   // the last chance to keep something,
    Loop::Frame(Loop::FixedFrame);  // and the frame in which it is sent
    Loop::Shutdown();
    EndLocalServices();
    Devices::Close();
    IsWindowLost() ? Window::Abandon() : Window::Close();
    // A soak run is judged by its random player alone. Other runs fail on logged errors only
    // without a display; in front of a person they return 0.
    if (randomPlayer) return randomPlayer->HasFoundFault() ? 1 : 0;
    return options.IsWithoutDisplay() && Log::ErrorCount() ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        Options options = ReadOptions({arguments + 1, arguments + count});
        // Set before any of the jobs starts, since code further on asks Application for options,
        // as BeStrictAboutTexts does.
        Application::SetOptions(options.Given);
        if (options.Help) return std::cout << Options::HelpText(), 0;
        if (options.MakeSeasoned) return OnlyMakeSeasonedPlayer(options);
        return options.CheckContent ? CheckContent() : Run(options);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 2;
    }
}
