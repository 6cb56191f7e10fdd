/*
 * Tests that effects end on time and give back what they changed. Each is activated on the ball,
 * frames pass, and the effect list is read together with the state that it touched: drag, angle,
 * the sweat pack and the shared gameplay values. The later tests put two effects of one kind
 * together, give them extreme stats or take away the target of one.
 */
#include "simulation/PlayedBall.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/FrozenEffect.h"
#include "simulation/effects/SlowEffect.h"
#include "simulation/effects/SweatSputteringEffect.h"
#include "simulation/rider/LunsaRagdoll.h"

namespace {
class TimedEffectsTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
    }
};
}  // namespace

TEST_F(TimedEffectsTest, EffectsEndInTheirTimeAndUndoThemselves) {
    // A copy to compare with, since effects may change the shared values while they last.
    auto values = Game->CurrentGameplayValues.Values;
    // With the usual resistance toxic and ice last half their time.
    std::function<std::shared_ptr<BaseEffect>()> makers[] = {
        [&] { return std::make_shared<BlockSweatpackUseEffect>(Ball, 1.f, EffectType::BlockSweatpackUse); },
        [&] {
            return std::make_shared<SweatSputteringEffect>(Ball, 0.1f, 0.2f, 0.1f, 0.2f, 30.f, 2.f, EffectType::Toxic);
        },
        [&] { return std::make_shared<FrozenEffect>(Ball, 2.f, EffectType::Frozen); },
        [&] { return std::make_shared<StunLockEffect>(Ball, 1.f, EffectType::Stun); },
    };
    // Each effect is made only when its turn comes, after the one before has ended.
    for (auto& make : makers) {
        auto effect = make();
        Ball->ActivateEffect(effect);
        // All four should last 1 second: still there at 0.95, gone at 1.05.
        Wait(0.95f);
        EXPECT_TRUE(Ball->HasEffect(effect->EffectType)) << NameOf(effect->EffectType);
        Wait(0.1f);
        EXPECT_TRUE(Ball->EffectList().empty()) << NameOf(effect->EffectType);
        EXPECT_TRUE(Ball->CanUseSweatPack);
        EXPECT_TRUE(Ball->SoftBody->IsEnabled());
        EXPECT_FALSE(Ball->SoftBody->Body->IsFrozen());
        EXPECT_EQ(Ball->Lunsa->AngleOffset, 0);
        EXPECT_EQ(Game->CurrentGameplayValues.Values, values);
    }
    // The stun comes last in the list, so its protection can still be seen here.
    EXPECT_TRUE(Ball->IsInvincible()) << "after a stun";
}

TEST_F(TimedEffectsTest, OneOfAKindLastsAsLongAsTheLonger) {
    // The second lengthens the first from 0.5 to 1, and the third with 0.2 must not shorten it. No
    // frame runs, so exactly 1 is left.
    for (float seconds : {0.5f, 1.f, 0.2f})
        Ball->ActivateEffect(std::make_shared<BlockSweatpackUseEffect>(Ball, seconds, EffectType::BlockSweatpackUse));
    EXPECT_EQ(Ball->EffectList().size(), 1u);
    EXPECT_EQ(Ball->EffectList()[0]->DurationLeft, 1);
}

// Whatever the equipment is worth.
TEST_F(TimedEffectsTest, EveryEffectEnds) {
    Game->CurrentGameplayValues.SetElectricityStunFactor(3);
    // A negative resistance lengthens the ice instead of shortening it, yet there must be an end
    // within 5.2 seconds.
    Game->CurrentGameplayValues.SetResistSlows(-4);
    Ball->ActivateEffect(std::make_shared<StunLockEffect>(Ball, 0.5f, EffectType::Stun));
    Ball->ActivateEffect(std::make_shared<FrozenEffect>(Ball, 0.5f, EffectType::Frozen));
    Wait(5.2f);
    EXPECT_TRUE(Ball->EffectList().empty());
}

TEST_F(TimedEffectsTest, ACloudSlowsBallAndRiderUntilTheyLeaveOrMeetAgain) {
    int errors = Log::ErrorCount();
    float drag = Ball->SoftBody->Body->Drag();
    // Needed for the ragdoll, so that ball and rider can be slowed apart from each other.
    Ball->Kill();
    LunsaRagdoll* ragdoll = Ball->LastRagdoll;
    Ball->ActivateEffect(std::make_shared<SlowEffect>(Ball, 1.f, 5.f, EffectType::Slow));
    Ball->ActivateEffect(std::make_shared<SlowEffect>(ragdoll, 1.f, 9.f, EffectType::Slow));
    Wait(0.3f);
    EXPECT_EQ(Ball->SoftBody->Body->Drag(), 5);
    // Both have the 5 of the first cloud, neither the 9 of the second nor a sum.
    EXPECT_EQ(ragdoll->BodyTorso->Drag(), 5) << "one cloud at a time";
    // Frees the ball alone, and its old drag is back at once, before the effect ends.
    Ball->GetActiveEffect<SlowEffect>()->UnaffectVazi();
    EXPECT_EQ(Ball->SoftBody->Body->Drag(), drag);
    // Reviving removes the ragdoll while the effect may still hold on to it. The effect must end
    // without an error all the same.
    Ball->Recover();
    Wait(2);
    EXPECT_TRUE(Ball->EffectList().empty());
    EXPECT_EQ(Log::ErrorCount(), errors);
}
