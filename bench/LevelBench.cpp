#include <malloc.h>

#include "DecodedSounds.h"
#include "OwnProcess.h"
#include "Ratio.h"
#include "devtools/autopilot/Autopilot.h"
#include "devtools/autopilot/LevelTrial.h"
#include "engine/core/Loop.h"
#include "engine/core/Worker.h"
#include "engine/physics/world/PhysicsWorld.h"
#include "engine/render/Window.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

namespace {

// ---- a long run without its picture: building and removing patterns is never felt, and nothing piles up ----

constexpr int PatternsToCross = 200, SettledAfter = 20, Repeats = 3;
constexpr double MostAgainstSpot = 1.5, MostAgainstMedian = 6;

// Microseconds of this thread alone: neither the worker nor a busy machine counts.
double TimedFrame() {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e6 + double(time.tv_nsec) / 1e3;
    };
    double start = now();
    Loop::Frames(1);
    return now() - start;
}

double MedianOf(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

void EnterLevel() {
    UseGameContent();
    if (Window::IsOpen()) Window::Open(Window::Kind::ForPictures);  // left by another benchmark
    Random::Seed(1);
    Scenes::Load("level");
    Loop::Frames(300);  // the patterns, the pools and the countdown
    DecodeAllSounds();
}

// The same ball and screens at full thrust, to and fro in the first pattern: no danger is met and nothing is built.
double MedianFrameOnTheSpot() {
    constexpr float Nearest = 200, Farthest = 600;
    EnterLevel();
    const Vazi& ball = *Level::Instance()->Vazi;
    float start = ball.Position().x;
    Input::Feed("key down Space");
    std::vector<double> frames(600);
    for (double& frame : frames) {
        float way = ball.Position().x - start;
        if (way < Nearest || way > Farthest) Input::Feed(way < Nearest ? "pad axis LeftX 1" : "pad axis LeftX -1");
        frame = TimedFrame();
    }
    Input::Clear();
    Loop::Clear();
    return MedianOf(frames);
}

int CountObjects(const SceneObject& object) {
    int count = 1;
    for (const SceneObject* child : object.Children()) count += CountObjects(*child);
    return count;
}

// What must stay level.
struct Holdings {
    double Objects = 0, Bodies = 0, Meshes = 0, Megabytes = 0;

    void Add(double weight) {
        const SceneObject& run = LevelManager::Instance()->Node();
        Objects += weight * CountObjects(run);
        Bodies += weight * double(run.GetAllInChildren<Rigidbody>().size());
        Meshes += weight * CountAssets().Meshes;
        Megabytes += weight * double(mallinfo2().uordblks) / 1e6;
    }
};

struct LongRun {
    std::vector<double> Frames;
    int QuietFrames = 0, QuietFramesThatAllocate = 0;  // quiet: nothing is built
    Holdings Early, Late;                              // means over 20 patterns

    LongRun() {
        Frames.reserve(200'000);
        EnterLevel();
        std::shared_ptr<LevelData> level = LevelTrial::FindLevel("Kettle Hills");
        level->PatternsSeed = 1;
        Random::Seed(1);
        LevelManager::Instance()->TryOut(level);
        Level::Instance()->Vazi->Lifetime->CanEnd = false;
        Autopilot::Engage(*Pilot::Find("good"));
        for (int crossed = 0; crossed < PatternsToCross && CrossPattern(crossed >= SettledAfter); ++crossed) {
            if (crossed / SettledAfter == 1) Early.Add(1. / SettledAfter);
            if (crossed >= PatternsToCross - SettledAfter) Late.Add(1. / SettledAfter);
        }
        Loop::Clear();
    }

    bool CrossPattern(bool isMeasured) {
        constexpr int MostFrames = 3600;
        const LevelPatternGenerator& road = *Level::Instance()->PatternGenerator;
        Ref<Pattern> next = road.Current()->LinkedExitPatterns.front();
        for (int frame = 0; frame < MostFrames && road.Current() != next; ++frame) {
            bool wasBuilding = road.IsBuilding();
            int64_t allocations = CountAllocations();
            double time = TimedFrame();
            if (!isMeasured) continue;
            Frames.push_back(time);
            if (wasBuilding || road.IsBuilding()) continue;
            ++QuietFrames;
            QuietFramesThatAllocate += CountAllocations() > allocations;
        }
        return road.Current() == next;
    }
};

// A shared machine disturbs single frames, but hardly the same one each time. A run repeats itself to the frame only
// from the start of the program, so this is done in fresh ones, and takes the least time of each frame.
std::vector<double> UndisturbedFrames() {
    std::vector<double> least = OwnProcess::Run("LevelFrames");
    for (int repeat = 1; repeat < Repeats; ++repeat) {
        std::vector<double> frames = OwnProcess::Run("LevelFrames");
        if (frames.size() != least.size()) return {};
        for (size_t i = 0; i < least.size(); ++i) least[i] = std::min(least[i], frames[i]);
    }
    return least;
}

void LevelFrames(benchmark::State& state) {
    Worker::MakePredictable();
    Clock::Replace(std::make_shared<ManualClock>());  // what loads for so long each frame then loads alike
    std::optional<LongRun> run;
    for (auto _ : state) run.emplace();
    Clock::Replace(nullptr);
    if (run->Late.Objects == 0) return state.SkipWithError("the pilot is stuck");
    if (OwnProcess::IsThis()) return OwnProcess::Report(run->Frames);

    double byTheSpot = MedianOf(run->Frames) / MedianFrameOnTheSpot();
    std::vector<double> frames = UndisturbedFrames();
    if (frames.empty()) return state.SkipWithError("the run does not repeat itself");
    std::ranges::sort(frames);
    double median = MedianOf(frames), worst = frames.back();
    auto& counters = state.counters;
    counters["median_us"] = median;
    counters["median_by_spot"] = byTheSpot;
    counters["worst_by_median"] = worst / median;
    counters["worst_disturbed_by_median"] = std::ranges::max(run->Frames) / median;
    counters["worst_of_1000_by_median"] = frames[frames.size() - frames.size() / 1000] / median;
    counters["quiet_frames_allocating"] = double(run->QuietFramesThatAllocate) / run->QuietFrames;
    counters["objects_grew"] = run->Late.Objects / run->Early.Objects;
    counters["bodies_grew"] = run->Late.Bodies / run->Early.Bodies;
    counters["meshes_grew"] = run->Late.Meshes / run->Early.Meshes;
    counters["memory_grew_mb"] = run->Late.Megabytes - run->Early.Megabytes;
    if (byTheSpot <= MostAgainstSpot && worst <= MostAgainstMedian * median) return;
    std::string verdict =
        fmt::format("the median frame takes {:.2f} times that on the spot, the worst {:.1f} times the median",
                    byTheSpot, worst / median);
    state.SkipWithError(verdict.c_str());
}
BENCHMARK(LevelFrames)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
