/*
 * Tests the lifetime bar: what takes from it, what adds to it and what holds its drain. Current
 * changes at once, while Transition and Old follow it later for display, and the drain waits for
 * them. Losses come either straight through ChangeLifetime or, with Hit, as an effect on the ball,
 * which can also make it invincible. A full bar is 30 and loses 1 a second.
 */
#include "simulation/effects/Lifetime.h"

#include "simulation/PlayedBall.h"
#include "simulation/effects/ChangeLifetimeEffect.h"
#include "simulation/effects/LifetimeDepletionEffect.h"
#include "simulation/effects/PowerupEffects.h"

namespace {
class LifetimeTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Bar = Ball->Lifetime;
    }
    // The share is of the whole bar: 0.1 takes 3 and leaves 27.
    void Hit(float share, ChangeTypes type) {
        Ball->ActivateEffect(std::make_shared<ChangeLifetimeEffect>(Ball, -share, 0.f, EffectType::ChangeLifetime, type,
                                                                    LevelObjectType::Other));
    }
    Lifetime* Bar = nullptr;
};
}  // namespace

TEST_F(LifetimeTest, LossIsShownBeforeTheDrainGoesOn) {
    Bar->ChangeLifetime(-6, ChangeTypes::DamageNeutral, LevelObjectType::Other);
    struct {
        // Front is the value that falls first, from 30 to 24 in half a second. Trail stays at 30
        // that long and then comes down too.
        float Seconds, Front, Trail;
    } cases[] = {{0.25f, 27, 30}, {0.5f, 24, 30}, {1, 24, 25}, {1.1f, 24, 24}};
    float after = 0;
    for (auto [seconds, front, trail] : cases) {
        Wait(seconds - after);
        after = seconds;
        EXPECT_NEAR(Bar->Current(), 24, 0.02f) << seconds;
        EXPECT_NEAR(Bar->Transition(), front, 0.25f) << seconds;
        EXPECT_NEAR(Bar->Old(), trail, 0.25f) << seconds;
    }
    Wait(1);
    // The trail has arrived at about 1.1 seconds, so one more second drains 24 to 23.
    EXPECT_NEAR(Bar->Current(), 23, 0.05f);
    EXPECT_EQ(Bar->Old(), Bar->Current());
}

TEST_F(LifetimeTest, NothingHurtsAnInvincibleBall) {
    Hit(0.1f, ChangeTypes::DamageSpike);
    EXPECT_TRUE(Ball->IsInvincible());
    // Comes while the first hit still protects the ball, so only 3 are lost, not 6.
    Hit(0.1f, ChangeTypes::DamageSpike);
    EXPECT_FLOAT_EQ(Bar->Current(), 27);
}

TEST_F(LifetimeTest, ElectricityTakesLifetimeWithoutMakingInvincible) {
    Hit(0.1f, ChangeTypes::DamageElectricity);
    EXPECT_FALSE(Ball->IsInvincible());
    EXPECT_FLOAT_EQ(Bar->Current(), 27);
}

TEST_F(LifetimeTest, EquipmentChangesWhatItsStatIsFor) {
    using Data::Equipment::Stats;
    struct {
        ChangeTypes Type;
        Stats Stat;
        // A damage factor multiplies: 10 at 0.4 costs 4. Resistance works the other way: 1.2 takes
        // a fifth off, so 10 cost 8.
        float Value, Change;  // of 10
    } cases[] = {{ChangeTypes::DamageFire, Stats::FireDamageFactor, 0.4f, -4},
                 {ChangeTypes::DamageSpike, Stats::SpikeDamageFactor, 0.5f, -5},
                 {ChangeTypes::DamageExplosion, Stats::ExplosionDamageFactor, 0.6f, -6},
                 {ChangeTypes::DamageToxic, Stats::ToxicDamageFactor, 0.7f, -7},
                 {ChangeTypes::DamageElectricity, Stats::ResistDamage, 1.2f, -8},
                 {ChangeTypes::DamageFrozen, Stats::ResistDamage, 1.2f, -8},
                 {ChangeTypes::BonusCheckpoint, Stats::CheckpointLifetimeBonusFactor, 1.1f, 11}};
    // All stats are in force together, so a change that went by the wrong one would miss its
    // number.
    for (auto [type, stat, value, change] : cases) Ball->CurrentGameplayValues()[stat] = value;
    for (auto [type, stat, value, change] : cases) {
        Bar->Init();
        // From 15 there is room both ways: the largest gain, 11, ends at 26 and is not cut off at
        // 30.
        Bar->ChangeLifetime(-15, ChangeTypes::DamageNeutral, LevelObjectType::Other);
        Bar->ChangeLifetime(change < 0 ? -10.f : 10.f, type, LevelObjectType::Other);
        EXPECT_FLOAT_EQ(Bar->Current(), 15 + change) << NameOf(stat);
    }
}

TEST_F(LifetimeTest, DrainWaitsForStopwatchesAndStops) {
    Ball->ActivateEffect(std::make_shared<SoftCurrencyMultiplierEffect>(1.f, EffectType::Currency, 2.f));
    Wait(1);
    // For its one second the currency effect stops the drain completely.
    EXPECT_FLOAT_EQ(Bar->Current(), 30);
    // Two that overlap restore the true rate.
    Ball->ActivateEffect(std::make_shared<LifetimeDepletionEffect>(Ball, 0.5f, EffectType::Resistance));
    Wait(0.25f);
    float before = Bar->Current();
    Ball->ActivateEffect(std::make_shared<LifetimeDepletionEffect>(Ball, 0.5f, EffectType::LifetimeRefill));
    // The first effect ended 0.15 seconds ago, the second has 0.1 left. The drain must not start
    // again with the end of the first.
    Wait(0.4f);
    EXPECT_EQ(Bar->Current(), before);
    Wait(1);
    EXPECT_LT(Bar->Current(), before - 0.5f);
}

TEST_F(LifetimeTest, GainsUnderTheMagnetHoldTheDrain) {
    // Drains about 5, so that the nine gains of 0.1 have room in the bar.
    Wait(5);
    Ball->ActivateEffect(std::make_shared<RuvizazMagnetEffect>(9.f, EffectType::Magnet));
    for (int i = 0; i < 9; ++i) Bar->ChangeLifetime(0.1f, ChangeTypes::Bonus, LevelObjectType::Other);
    float held = Bar->Current();
    // The nine gains do not add up to nine waits: the hold is limited to the sum of both times.
    // The magnet lasts 9 seconds and so outlives the measurement.
    EXPECT_NEAR(WaitUntil([&] { return Bar->Current() < held; }, 5), Bar->RefillWaitTime + Bar->RefillMaxWaitTime,
                0.05f);
}

TEST_F(LifetimeTest, AnEmptyBarEndsTheRide) {
    // Leaves 0.5, half a second's worth of drain once that begins.
    Bar->ChangeLifetime(-29.5f, ChangeTypes::DamageNeutral, LevelObjectType::Other);
    Wait(3);
    EXPECT_FALSE(Ball->IsDead()) << "still being shown";
    Wait(2);
    EXPECT_TRUE(Ball->IsDead());
    // A gain after the end must not bring the ball back.
    Bar->ChangeLifetime(10, ChangeTypes::Bonus, LevelObjectType::Other);
    EXPECT_EQ(Bar->Current(), 0);
}

TEST_F(LifetimeTest, InstaDeathLeavesNothing) {
    PlayEvent({Data::Event::Mutators::InstaDeath});
    // A hundredth would cost 0.3 of 30, but in this event any hit is the last.
    Hit(0.01f, ChangeTypes::DamageSpike);
    EXPECT_EQ(Bar->Current(), 0);
}
