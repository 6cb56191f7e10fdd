// No other test finds ground that cannot be played.
#include "devtools/autopilot/Autopilot.h"

#include <gtest/gtest.h>

#include "devtools/autopilot/LevelTrial.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Worker.h"
#include "level/patterns/PatternDatabase.h"
#include "level/run/Checkpoint.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "support/GameContent.h"

// Each test builds the game, the pattern database and the level anew, and TearDown removes them.
// Runs start through LevelManager and move on only by Loop::Frames, so a test decides how many
// frames pass.
class Flown : public testing::Test {
protected:
    static constexpr int Second = 60;  // frames

    void SetUp() override {
        UseGameContent();
        Worker::MakePredictable();
        SceneObject::Create("Game")->Add<GameManager>();
        Clone(Scenes::Template("run/pattern_database"));
        Clone(Scenes::Template("run/gameplay"));
        Level::Instance()->Countdown.CanShowCountdown = false;
        // Loading goes on across frames, so the loop below hands out frames until nothing is
        // pending. The tests can then take PatternData as complete.
        Patterns().LoadUnloadedPatterns();
        while (Patterns().IsLoading()) Loop::Frames(1);
    }
    void TearDown() override {
        Loop::Clear();
        SceneFile::Clear();
    }

    static PatternLoader& Patterns() { return *PatternDatabase::Instance()->CurrentVersion; }
    static Vazi& Ball() { return *Level::Instance()->Vazi; }
};

TEST_F(Flown, ThePoorPilotWinsTheTutorials) {
    for (const char* name : {"Tutorial 1", "Tutorial 2", "Tutorial 3"}) {
        Random::Seed(1);
        Autopilot::Engage(*Pilot::Find("poor"));
        ASSERT_TRUE(LevelManager::Instance()->TryOut(LevelTrial::FindLevel(name)));
        // At most 7200 frames, two minutes of play; the loop ends sooner when the run does. A
        // pilot who gets nowhere thus fails the check below instead of hanging the test.
        for (int frame = 0; frame < 120 * Second && LevelManager::Instance()->InPlay; ++frame) Loop::Frames(1);
        EXPECT_TRUE(GameModeManager::ModeOfRun()->HasSucceeded()) << name;
    }
}

// Behind the opening pattern, which is the same for all.
TEST_F(Flown, RunsOfALevelBeginDifferently) {
    // Ten seeds must give at least 10 / 2 = 5 different second patterns and 10 / 3 = 3 different
    // thirds.
    constexpr int Runs = 10;
    for (const auto& level : LevelManager::Instance()->AllLevels()) {
        if (!level->UseForEvent) continue;  // a tutorial
        std::map<std::string, int> seconds, thirds;
        for (int seed = 1; seed <= Runs; ++seed) {
            // The seed goes into a copy, because the level in AllLevels is used again by later
            // runs.
            std::shared_ptr<LevelData> run = level->Clone();
            run->PatternsSeed = seed;
            ASSERT_TRUE(LevelManager::Instance()->TryOut(run));
            const LevelPatternGenerator& road = *Level::Instance()->PatternGenerator;
            // No frame passes after TryOut, so the road is read just as TryOut has built it, with
            // its last pattern counted as the third.
            ++seconds[road.First()->LinkedExitPatterns.front()->Data->Name];
            ++thirds[road.Last()->Data->Name];
        }
        EXPECT_GE(seconds.size(), Runs / 2) << level->Name;
        EXPECT_GE(thirds.size(), Runs / 3) << level->Name;
    }
}

TEST_F(Flown, ARaceIsAsLongAsItSays) {
    for (const auto& level : LevelManager::Instance()->AllLevels()) {
        if (!level->UseForEvent) continue;
        for (auto [length, seed] : {std::pair(8000.f, 1), {13'000.f, 2}, {16'500.f, 5625}, {16'500.f, 5856}}) {
            std::shared_ptr<LevelData> race = level->Clone();
            race->Mode = Data::Event::Mode::Race;
            race->AdditionnalData.Set("RaceTotalDistance", length);
            race->PatternsSeed = seed;
            ASSERT_TRUE(LevelManager::Instance()->TryOut(race));
            LevelPatternGenerator& road = *Level::Instance()->PatternGenerator;
            // Walks the road as a ball would, one pattern at a time, until the closing pattern has
            // been placed.
            while (road.Last()->Data->Id != level->EndPattern) {
                road.SetCurrentPattern(road.Current()->LinkedExitPatterns.front());
                road.SetCurrentPattern(road.Current());  // finishes the building at once
            }
            // The length is asked up to the current pattern, so the one that holds the gate is
            // made current first.
            road.SetCurrentPattern(road.Last());
            Vector2 gate = road.Last()->Node().GetInChildren<Checkpoint>()->Node().Position();
            EXPECT_NEAR(road.TotalLengthToCurrentPattern(gate), length + Data::Event::EventData::FinalStraight, 1)
                << level->Name;
        }
    }
}

TEST_F(Flown, ARunThatIsLeftWhileItBuildsLeavesNothing) {
    // Returns the number of meshes left once the run is gone. Going on to the next pattern sets
    // off new building, and the frames decide how far it gets before the run is left.
    auto startAndLeave = [](int frames) {
        LevelManager::Instance()->TryOut(LevelTrial::FindLevel("Kettle Hills"));
        LevelPatternGenerator& road = *Level::Instance()->PatternGenerator;
        road.SetCurrentPattern(road.Current()->LinkedExitPatterns.front());
        Loop::Frames(frames);
        LevelManager::Instance()->ReturnToMainMenu();
        Loop::Frames(2);
        return CountAssets().Meshes;
    };
    // The first count is the measure for the others, so meshes that stay loaded for good do not
    // matter. The loop then leaves after 10, 23, 36 and so on up to 88 frames.
    int meshes = startAndLeave(1);
    for (int frames = 10; frames < 100; frames += 13) EXPECT_EQ(startAndLeave(frames), meshes) << frames;
}

// The parameter is a share of all patterns, so that the cores can divide them.
class EveryPattern : public Flown, public testing::WithParamInterface<int> {
public:
    // MyShare steps by this number and the suite at the end runs from 0 to 7, so the shares cover
    // the list without taking a pattern twice.
    static constexpr int Shares = 8;

protected:
    struct Flight {
        std::shared_ptr<PatternData> Pattern;
        int Difficulty = 0;
        float StartSpeed = 0;
        bool IsUpsideDown = false;
        int WaitFrames = 0;  // just behind the entry: what moves, or has woken, is elsewhere afterwards

        std::string Text() const {
            return fmt::format("{}, difficulty {}, from {}{}", Pattern->Name, Difficulty, StartSpeed,
                               IsUpsideDown ? ", upside down" : "");
        }
    };
    struct Outcome {
        bool HasArrived = false, IsHurt = false;
        int Frames = 0;
        float FarthestOff = 0;  // from the orb line
    };

    // Share 3 looks at the patterns with index 3, 11, 19 and so on.
    static PatternList MyShare() {
        PatternList share;
        const PatternList& all = Patterns().PatternData;
        for (size_t i = size_t(GetParam()); i < all.size(); i += Shares)
            if (all[i]->Id != LevelOf(*all[i])->EndPattern) share.push_back(all[i]);  // that one is closed
        return share;
    }
    // Where it weighs the most.
    static std::shared_ptr<LevelData> LevelOf(const PatternData& pattern) {
        // A level that is not for events counts as -1 and loses to an event level with a weight of
        // zero or more. The result is a copy, which Prepare can restrict without touching the
        // shared level.
        auto weight = [&](const auto& level) { return level->UseForEvent ? pattern.WeightIn(level->Theme) : -1; };
        return (*std::ranges::max_element(LevelManager::Instance()->AllLevels(), {}, weight))->Clone();
    }
    // The easiest first. What is not regular has one form.
    static std::vector<int> DifficultiesOf(const PatternData& pattern, bool withMutators) {
        // A set of bits; -1 has all of them set and marks the pattern that is not regular. With
        // 10, which is 2 + 8, the list without mutators shrinks to 2 and 8, and its last entry is
        // taken as the hardest form.
        int supported = int(pattern.DifficultiesIn(LevelOf(pattern)->Theme));
        if (supported == -1) return {int(PatternData::PatternDifficulty::Easy)};
        std::vector<int> all = withMutators ? std::vector{2, 4, 8, 16, 1, 32, 64, 128} : std::vector{2, 4, 8, 16};
        std::erase_if(all, [&](int difficulty) { return !(supported & difficulty); });
        return all;
    }

    // The ball stands still while the rest of the level moves on. Its velocity is read before the
    // freeze and given back after it, so the flight goes on as before.
    static void Hold(int frames) {
        Vector2 velocity = Ball().SoftBody->Velocity();
        Ball().SoftBody->FreezePosition();
        Loop::Frames(frames);
        Ball().SoftBody->UnfreezePosition();
        Ball().SoftBody->SetVelocityToAllBodies(velocity);
    }
    static void Prepare(const Flight& flight, std::string_view pilot) {
        std::shared_ptr<LevelData> level = LevelOf(*flight.Pattern);
        LevelTrial::RestrictTo(*level, {flight.Pattern->Id});
        LevelTrial::RestrictTo(*level, PatternData::PatternDifficulty(flight.Difficulty));
        level->PatternsSeed = 1;
        Random::Seed(1);
        // A failed ASSERT returns from Prepare only, not from its caller, which is why Fly asks
        // InPlay once more.
        ASSERT_TRUE(LevelManager::Instance()->TryOut(level)) << flight.Text();
        // The wait changes this number too: tries that wait 0 and 23 frames pass 1 and 24.
        Autopilot::Engage(*Pilot::Find(pilot), 1 + flight.WaitFrames);
        // Damage must not end the flight. Fly notes it through OnDamage and can still see whether
        // the ball arrives.
        Ball().Lifetime->CanEnd = false;
        Hold(10);  // until the pilot has seen it
        Ball().SoftBody->SetVelocityToAllBodies({flight.StartSpeed, 0});
        if (flight.IsUpsideDown) Ball().SetGravityScale(-Ball().Rigidbody->GravityScale());
    }
    static Outcome Fly(Flight flight, std::string_view pilot) {
        Outcome outcome;
        Prepare(flight, pilot);
        if (!LevelManager::Instance()->InPlay) return outcome;
        // The listener writes into the local outcome, so it has to be removed before Fly returns.
        int listener = Ball().Lifetime->OnDamage.AddForever([&](LevelObjectType) { outcome.IsHurt = true; });
        const LevelPatternGenerator& road = *Level::Instance()->PatternGenerator;
        const OrbLine& line = Scenes::FindFirst<Autopilot>()->Line();

        // Who is thrown back gains way again from there; but not for ever.
        constexpr float Gain = 50, Crawl = 60, WaitingPlace = 150;
        // A pattern 3000 long allows 50 seconds, or 3000 frames.
        int mostFrames = int(flight.Pattern->Length / Crawl) * Second;
        float rearmost = 0;
        // Stall counts the frames since the ball last gained 50 on its rearmost place. From 0, a
        // distance of 40 still counts as stalling, while 51 resets the count and becomes the new
        // mark. Thrown back to 20, the mark drops to 20 and 71 is enough for the next reset. More
        // than 300 frames without a gain end the flight.
        for (int stall = 0; !outcome.HasArrived && stall <= 5 * Second && outcome.Frames < mostFrames;
             ++outcome.Frames) {
            Loop::Frames(1);
            float distance = Level::Instance()->VaziDistanceDone();
            // The exchange sets the wait to zero, so the ball is held once at the most. The held
            // frames are not added to the outcome and do not count against its time.
            if (distance > WaitingPlace && flight.WaitFrames > 0) Hold(std::exchange(flight.WaitFrames, 0));
            stall = distance > rearmost + Gain ? 0 : stall + 1;
            rearmost = stall == 0 ? distance : std::min(rearmost, distance);
            const Vector2 ball = Ball().Position();
            outcome.FarthestOff = std::max(outcome.FarthestOff, glm::distance(ball, line.PointAhead(ball, 0)));
            outcome.HasArrived = road.Current() != road.First();
        }
        Ball().Lifetime->OnDamage.Remove(listener);
        return outcome;
    }

    // In time, and at one of four moments unhurt.
    static void ExpectPassable(Flight flight) {
        constexpr float LeastSpeed = 250;
        for (int wait : {0, 23, 47, 71}) {
            flight.WaitFrames = wait;
            Outcome outcome = Fly(flight, "good");
            ASSERT_TRUE(outcome.HasArrived) << flight.Text();
            ASSERT_LE(float(outcome.Frames) / Second, flight.Pattern->Length / LeastSpeed) << flight.Text();
            if (!outcome.IsHurt) return;
        }
        ADD_FAILURE() << "The good pilot is always hurt in " << flight.Text();
    }
    // Bad luck may throw him back again and again; a trap holds him every time.
    static void ExpectNoTrap(Flight flight) {
        constexpr float WidestRoom = 700;
        for (int wait : {0, 23, 47}) {
            flight.WaitFrames = wait;
            Outcome outcome = Fly(flight, "poor");
            ASSERT_LT(outcome.FarthestOff, WidestRoom) << "The poor pilot leaves the passage of " << flight.Text();
            if (outcome.HasArrived) return;
        }
        ADD_FAILURE() << "The poor pilot is stuck at " << Ball().Position().x << " in " << flight.Text();
    }
};

// Harder forms only add things.
TEST_P(EveryPattern, CanBePlayedInItsHardestForm) {
    // The ASSERTs inside the two helpers leave only the helper, so one bad pattern does not keep
    // the rest of the share from being flown.
    for (const auto& pattern : MyShare()) {
        int hardest = DifficultiesOf(*pattern, false).back();
        ExpectPassable({pattern, hardest, 550});
        ExpectNoTrap({pattern, hardest});
    }
}

// Takes minutes; ./check --balance runs it.
TEST_P(EveryPattern, DISABLED_CanBePlayedInEveryForm) {
    for (const auto& pattern : MyShare())
        for (int difficulty : DifficultiesOf(*pattern, true)) {
            // Four starts with up to four flights each and up to three flights of the poor pilot
            // make at most 19 flights for one difficulty.
            for (float speed : {0.f, 550.f})
                for (bool isUpsideDown : {false, true}) ExpectPassable({pattern, difficulty, speed, isUpsideDown});
            ExpectNoTrap({pattern, difficulty});
        }
}

INSTANTIATE_TEST_SUITE_P(Share, EveryPattern, testing::Range(0, EveryPattern::Shares));
