/*
 * Tests what a checkpoint does to the ball and its rider, and where the road puts patterns that
 * are checkpoints. The fixture adds eight regular patterns and a checkpoint at 200 in the start
 * pattern. StartWith begins a run with a given share of the life bar, after which the ball or the
 * fallen rider is driven over that point and the grades noted by CheckpointManager are compared.
 */
#include "level/run/BareRoad.h"
#include "level/run/CheckpointManager.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"

using Data::Level::CheckpointGrade;

class CheckpointTest : public BareRoad {
protected:
    void SetUp() override {
        BareRoad::SetUp();
        AddRegularPatterns();
        // The front is "start", as the base class adds it first.
        Place(*PatternDatabase::Instance()->CurrentVersion->PatternData.front(), "Other_Checkpoint", 200);
    }
    void StartWith(float shareOfBar) {
        Start();
        // Life would otherwise run down during the flight and spoil the exact shares. The change
        // below is negative: with a share of 0.75 a quarter of the bar is taken, and with 0 all of
        // it, which kills the ball.
        Ball->CurrentLifetimeDepletionRate = 0;
        Ball->ChangeLifetime((shareOfBar - 1) * Full(), ChangeTypes::NeutralDecrease, LevelObjectType::None);
    }
    float Full() const { return Ball->Lifetime->MaxLifetime(); }
    static const std::vector<CheckpointGrade>& Grades() {
        return CheckpointManager::Instance()->CheckpointPerformance();
    }
};

TEST_F(CheckpointTest, GradesTheBarBeforeItRefillsIt) {
    using enum CheckpointGrade;
    // The refill is half a bar. If it came before the grade, even 0.499 would be judged as 0.999;
    // so it must come after, and 0.75 and 0.95 then stop at a full bar.
    for (auto [share, grade] : {std::pair{0.95f, Gold}, {0.75f, Silver}, {0.5f, Bronze}, {0.499f, None}}) {
        StartWith(share);
        Fly(300, 160);
        // At 160 the checkpoint is still ahead, and time already slows down if a grade is to be
        // won.
        EXPECT_EQ(Time::Scale() < 1, grade != None) << share;
        Fly(300, 300);
        // Crossing the same checkpoint backwards must not add a second grade.
        Fly(-300, 100);
        EXPECT_THAT(Grades(), testing::ElementsAre(grade)) << share;
        EXPECT_NEAR(Ball->Lifetime->Current() / Full(), std::min(share + 0.5f, 1.f), 0.001f);
    }
}

TEST_F(CheckpointTest, OnlyTheRiderRevivesTheBall) {
    // The bonus factor becomes the share of life after the revival, but not less than 0.4 and not
    // more than 1.
    for (auto [factor, share] : {std::pair{0.f, 0.4f}, {0.25f, 0.4f}, {0.6f, 0.6f}, {1.5f, 1.f}}) {
        StartWith(0);
        GameManager::Instance()->CurrentGameplayValues.SetCheckpointLifetimeBonusFactor(factor);
        Loop::Frames(2);
        ASSERT_TRUE(Ball->LastRagdoll);
        // The rider is stopped short of the checkpoint, so that the dead ball passes it alone and
        // must earn nothing.
        Ball->LastRagdoll->SetVelocity({0, 0});
        Ball->SetStartingPosition({100, 100});
        Fly(600, 300);
        EXPECT_TRUE(Grades().empty());

        // The ragdoll goes away when the ball is revived, which ends the loop; 300 frames are the
        // limit if that does not happen.
        for (int frame = 0; frame < 300 && Ball->LastRagdoll; ++frame, Loop::Frames(1))
            Ball->LastRagdoll->SetVelocity({400, 0});
        EXPECT_FALSE(Ball->IsDead());
        EXPECT_NEAR(Ball->Lifetime->Current() / Full(), share, 0.001f) << factor;
    }
}

TEST_F(CheckpointTest, NoneCountsOnceTheTimeIsUp) {
    Data->Mode = Data::Event::Mode::Timed;
    Data->AdditionnalData.Set("RaceTotalDuration", 1);
    // A share of 1 takes no life, so it is the clock that ends this run: one second is 60 frames,
    // and 70 go by.
    StartWith(1);
    Loop::Frames(70);
    ASSERT_TRUE(Ball->LastRagdoll);
    for (int frame = 0; frame < 120; ++frame, Loop::Frames(1)) Ball->LastRagdoll->SetVelocity({400, 0});
    // Past 400 he has certainly crossed the checkpoint at 200.
    EXPECT_GT(Ball->LastRagdoll->Node().Position().x, 400);
    EXPECT_TRUE(Grades().empty());
}

TEST_F(CheckpointTest, EachDifficultyBeginsWithOne) {
    AddPattern("gate", 1000).IsCheckpoint = true;
    Data->PatternSpawnChance = {{int(Difficulty::Easy), {{0, 20, 20, 0}, {4000, 10, 10, 0}}},
                                {int(Difficulty::Medium), {{0, 0, 0, 0}, {4000, 20, 20, 0}, {9000, 10, 10, 0}}},
                                {int(Difficulty::Hard), {{0, 0, 0, 0}, {9000, 20, 20, 0}}}};
    std::vector<float> gates;
    // Each move adds one pattern, so looking at the last one is enough. The start takes 1500 and
    // the others 1000 each, so 4500 is the first joint after Medium sets in at 4000, and 9500 the
    // first after Hard at 9000.
    for (Start(); Road->TotalGeneratedLength() < 17'000; MoveOn())
        if (Road->Last()->Data->IsCheckpoint) gates.push_back(Road->TotalGeneratedLength() - 1000);
    EXPECT_THAT(gates, testing::ElementsAre(4500, 9500, 14'500));
    EXPECT_EQ(CheckpointManager::Instance()->FindCurrentDifficulty(4000), Difficulty::Easy);
    EXPECT_EQ(CheckpointManager::Instance()->FindCurrentDifficulty(4001), Difficulty::Medium);
}
