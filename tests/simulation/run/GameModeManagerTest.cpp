/*
 * Tests how a game mode is chosen from a level or an event, when it counts as won or lost, and
 * what its result records. ChooseMode() or GameModeManager makes the mode, simulated time runs on,
 * and the tests read the mode and its GameResult. Small subclasses open the current pattern and
 * the checkpoint grades, so a race can be played without a real level. A few tests look at display
 * texts and gameplay values alone.
 */
#include "simulation/run/GameModeManager.h"

#include "backend/ScriptedClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "level/run/CheckpointManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/PlayedBall.h"
#include "simulation/rider/LunsaRagdoll.h"

using Data::Event::Mode;
using Data::Level::CheckpointGrade;
using Data::Statistic::Stat;

namespace {
// A level in which the test says where the ball is.
class ToldCheckpoints : public CheckpointManager {
public:
    using CheckpointManager::_checkpointPerformance;
};
// The using declaration makes the inherited member public, so a test can put its own pattern in
// place.
class ToldPatterns : public LevelPatternGenerator {
public:
    using LevelPatternGenerator::_currentPattern;
};

class GameModeManagerTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        // Without this the ball could run out of life during waits of up to a minute, instead of
        // dying when the test says.
        Ball->CurrentLifetimeDepletionRate = 0;
    }
    static LevelData LevelOf(Mode mode, const std::string& key, JsonTree value) {
        LevelData level;
        level.Mode = mode;
        level.AdditionnalData.Set(key, std::move(value));
        return level;
    }
    // Needs a dead ball, as it works on the last ragdoll. With her standing still, the ride ends
    // after 3 seconds even if she has kicks left.
    void LetHerRest() const {
        Ball->LastRagdoll->SetVelocity({0, 0});
        Ball->LastRagdoll->SetAngularVelocity(0);
        Ball->LastRagdoll->StoppedWaitTimeWithKicks = 3;
    }
};
}  // namespace

COMPONENT(ToldCheckpoints, CheckpointManager)
COMPONENT(ToldPatterns, LevelPatternGenerator)

TEST_F(GameModeManagerTest, ATimedRunIsWonWhenSheComesToRestAfterItsEnd) {
    // The 3 seconds of rest count as playing time. A death at 58 ends at 61 and wins, one at 5
    // ends at 8 and loses, and at 60 the mode ends the ball itself.
    struct {
        float Death;
        bool IsWon;
    } cases[] = {{60, true}, {58, true}, {5, false}};
    for (auto [death, isWon] : cases) {
        BaseMode* mode = ChooseMode(LevelOf(Mode::Timed, "RaceTotalDuration", "60"));
        EXPECT_EQ(mode->TextToShow(), "");
        if (death < 60) Wait(death), Ball->TryKill();
        WaitUntil([&] { return Ball->IsDead(); }, 70);
        EXPECT_NEAR(mode->Result->GameTime, death, 0.02f);
        // The text shows the time left, 2 seconds after a death at 58, and stops at zero.
        EXPECT_EQ(mode->TextToShow(), GameResult::GetDisplayTime(std::max(60 - mode->Result->GameTime, 0.f)));
        EXPECT_FALSE(mode->IsOver());
        LetHerRest();
        Wait(4);
        EXPECT_EQ(mode->HasSucceeded(), isWon) << death;
        EXPECT_EQ(mode->HasFailed(), !isWon) << death;
        EXPECT_NEAR(mode->Result->GameTime, death + 3, 0.1f);
        Ball->Recover();
    }
}

TEST_F(GameModeManagerTest, RunsWithoutAUsableLengthTakeTheUsualOne) {
    const auto& usual = GameConfigurationManager::Instance()->Events;
    // The cast to a reference throws for a mode of another class, so these two also check which
    // class was chosen.
    auto duration = [] { return dynamic_cast<DistanceMode&>(*GameModeManager::ModeOfRun()).RaceTotalDuration; };
    auto distance = [] { return dynamic_cast<RaceMode&>(*GameModeManager::ModeOfRun()).RaceTotalDistance; };
    for (JsonTree value : {JsonTree(), JsonTree("soon"), JsonTree(-5)}) {
        ChooseMode(LevelOf(Mode::Timed, "RaceTotalDuration", value));
        EXPECT_EQ(duration(), usual.DefaultRaceTotalDuration) << value;
    }
    Data::Event::EventData event;
    // Zero is a real seed and must be kept, not taken for a missing one.
    event.LevelSeed = 0;
    // A total of 0 stands for none given and leads to the default, while 77 is taken as it is.
    for (float total : {0.f, 77.f}) {
        event.RaceTotal = total;
        event.Mode = Mode::Timed;
        GameModeManager::Instance()->ChooseModeEvent(event);
        EXPECT_EQ(duration(), total ? total : usual.DefaultRaceTotalDuration);
        event.Mode = Mode::Race;
        GameModeManager::Instance()->ChooseModeEvent(event);
        EXPECT_EQ(distance(), total ? total : usual.DefaultRaceTotalDistance);
    }
    EXPECT_EQ(GameModeManager::ModeOfRun()->Seed, 0);
    EXPECT_NE(ChooseMode()->Seed, BaseMode::NoSeed);
    // Of all the modes chosen above just the last is left, so choosing replaces and does not pile
    // up.
    EXPECT_EQ(GameModeManager::Instance()->Node().ChildCount(), 1);
}

TEST_F(GameModeManagerTest, ARaceIsWonAtTheGateOfItsEndPatternAndItsResultOutlivesIt) {
    auto* checkpoints = Add<ToldCheckpoints>();
    auto* patterns = Add<ToldPatterns>();
    Run->PatternGenerator = patterns;
    auto reach = [&](const std::string& pattern, CheckpointGrade grade) {
        patterns->_currentPattern = Add<Pattern>();
        patterns->_currentPattern->Data = std::make_shared<PatternData>();
        // The pattern has to be in place before the grade is added, because its Id decides whether
        // this gate ends the race.
        patterns->_currentPattern->Data->Id = pattern;
        Wait(1);
        checkpoints->_checkpointPerformance.push_back(grade);
        Wait(0.5f);
    };
    LevelData level = LevelOf(Mode::Race, "RaceTotalDistance", 5000);
    level.EndPattern = "end";
    auto& race = dynamic_cast<RaceMode&>(*ChooseMode(level));
    EXPECT_EQ(race.RaceTotalDistance, 5000);
    reach("hills", CheckpointGrade::Gold);
    EXPECT_FALSE(race.IsOver());
    // An unfinished race leaves the old score as it is.
    EXPECT_EQ(race.GetBestScore(9), 9);
    reach("end", CheckpointGrade::Bronze);
    EXPECT_TRUE(race.HasSucceeded());
    EXPECT_EQ(race.Result->Distance, 7500) << "with the last straight";
    // The second gate comes after 1 + 0.5 + 1 = 2.5 seconds, and the half second after it no
    // longer counts. Less is better: 0 stands for no score yet, and an old 2 stays.
    EXPECT_NEAR(race.GetBestScore(0), 2.5, 0.05);
    EXPECT_EQ(race.GetBestScore(2), 2);

    // The shared pointer keeps the result alive when Clear() takes the mode away. GameEnded() has
    // to come before the grades are cleared, since the Gold expected below can then come only from
    // the result.
    std::shared_ptr<GameResult> result = race.Result;
    result->GameEnded();
    checkpoints->_checkpointPerformance.clear();
    GameModeManager::Instance()->Clear();
    Loop::Frames(1);
    BackendClient::Use(std::make_shared<ScriptedClient>());
    auto* users = Add<UserManager>();
    result->UpdateUserStats();
    EXPECT_EQ(result->Stats.ValueOr(int(Stat::EventFinished), 0), 1);
    EXPECT_EQ(users->User->Server->Stats.CheckpointStats.ValueOr(int(CheckpointGrade::Gold), 0), 1);
    // The manager goes first, while the client it was made with is still in use.
    Destroy(&users->Node());
    BackendClient::Use(nullptr);
}

TEST_F(GameModeManagerTest, TheResultGrowsOnlyInPlay) {
    GameResult& result = *ChooseMode()->Result;
    Run->Countdown.StartGame();
    Wait(4);
    // Of the 4 seconds, 3 belong to the countdown and do not count.
    EXPECT_NEAR(result.GameTime, 1, 0.04f);

    float before = result.GameTime;
    // While another mode lies on top, the result below stands still; only the half second after
    // the pop is added.
    GameModeManager::Instance()->PushNewMode(Mode::Survival);
    Wait(1);
    GameModeManager::Instance()->PopLastMode();
    Wait(0.5f);
    EXPECT_NEAR(result.GameTime, before + 0.5f, 0.01f);

    auto chest = std::make_shared<Data::LootBox::LootBoxMissionData>();
    // The same chest is handed in twice and must count once.
    for (int i = 0; i < 2; ++i) result.CollectLootBox(chest);
    EXPECT_EQ(result.Stats.ValueOr(int(Stat::Chest), 0), 1);
}

TEST_F(GameModeManagerTest, DistancesAreShownInMetres) {
    double unitsPerMetre = 1 / GameResult::DistanceFormula(1);
    // Whole metres are rounded, 2.6 to 3, but decimals are cut off, 1.239 to 1.23, and points are
    // rounded again.
    EXPECT_EQ(GameResult::GetDisplayDistance(2.6 * unitsPerMetre, false), "3m");
    EXPECT_EQ(GameResult::GetDisplayDistance(1.239 * unitsPerMetre, true), "1.23m");
    EXPECT_EQ(GameResult::GetDisplayScore(41.7), "42pts");
}

TEST_F(GameModeManagerTest, ValuesComeFromTheConfigurationAndOnlyNumbersReplaceThem) {
    GameManager& game = *Add<GameManager>();
    // There are 40 values for 31 places, so the surplus must be dropped.
    std::vector<float> base = GameConfigurationManager::Instance()->Equipment.BaseGameplayValues, given(40, 2.f);
    EXPECT_EQ(game.BaseGameplayValues.Values, base);
    given[1] = std::numeric_limits<float>::quiet_NaN();
    game.SetCurrentGameplayValues(given);
    // A shorter list replaces only the places it covers. The result is 3 from here, the configured
    // value where the NaN was, and 2 in the other places.
    game.SetCurrentGameplayValues(std::array{3.f});
    std::vector<float> expected(31, 2.f);
    expected[0] = 3;
    expected[1] = base[1];
    EXPECT_EQ(game.CurrentGameplayValues.Values, expected);
    EXPECT_EQ(game.StartingGameplayValues.Values, expected);
}
