/*
 * Flies the ball, and in places its fallen rider, into dangers placed at the origin and checks
 * damage, lasting effects, sound and the hazards' own state. The touch table runs two common tests
 * over the kinds that hurt on contact; the later tests cover how boulders and drops wait for a
 * trigger, how beams shorten and how fires go out. Distances and speeds are chosen together, so
 * that a wait of known length carries the ball to or past the danger. Lost accumulates within a
 * test unless the bar is initialised again.
 */
#include "engine/audio/Mixer.h"
#include "hazards/AmongDangers.h"
#include "hazards/beams/ElectricityZone.h"
#include "hazards/beams/LaserRed.h"
#include "hazards/damage/Boulder.h"
#include "hazards/damage/FallingSpikes.h"
#include "hazards/fire/Fireball.h"
#include "hazards/fire/Smoke.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/WaterDrop.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/powerups/PowerHurtable.h"
#include "support/NoScreens.h"

namespace {
class DangersTest : public AmongDangers {
protected:
    void Wet(Vector2 place) const {
        // Makes one drop of the ball's own water with its collision on, then gives it two frames
        // to touch what is there.
        PoolManager::Instance()->Create(Ball->SweatPackWaterDropTemplate, place)->SetCollisionEnabled(true);
        Loop::Frames(2);
    }
};

// Each is flown into from above, at a place where it hurts.
struct Touch {
    std::string Kind;
    // Where the hazard is placed, not the ball: the hanging drop is raised by 90, while the others
    // sit at the origin.
    Vector2 At{0, 0};
    // None means that no effect is checked, not that there must be none.
    EffectType Lasting = EffectType::None;
    // False for the two flames, which let the ragdoll through.
    bool ThrowsRider = true;
};
class TouchTest : public AmongDangers, public testing::WithParamInterface<Touch> {
protected:
    static constexpr Vector2 Above{0, 170}, Down{0, -400};
};
const Touch Touches[] = {
    {"surface"},
    {"ice", {}, EffectType::Frozen},
    {"slime", {}, EffectType::Toxic},
    {"embers", {}, EffectType::Fire},
    {"burr"},
    {"boulder"},
    {"drop", {0, 90}},
    {"grill", {}, EffectType::Fire, false},
    {"fireball", {}, EffectType::Fire, false},
    {"fence", {}, EffectType::Stun},
    {"wire"},
    {"laser"},
};
}  // namespace
// Kinds become test names, so they must be unique and consist of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Dangers, TouchTest, testing::ValuesIn(Touches), [](auto& info) { return info.param.Kind; });

TEST_P(TouchTest, TakesATenthOfTheBarOnce) {
    Place(GetParam().Kind, {GetParam().At});
    Throw(Above, Down);
    WaitUntil([&] { return Lost() > 0; }, 1);
    if (GetParam().Lasting != EffectType::None) EXPECT_TRUE(Ball->HasEffect(GetParam().Lasting));
    // Time for a second hit to show up: the loss must still be exactly one Hit, 30 / 10 = 3. A
    // stunned ball is not expected to bounce.
    Wait(0.15f);
    EXPECT_FLOAT_EQ(Lost(), Hit);
    if (GetParam().Lasting != EffectType::Stun) EXPECT_GT(Ball->SoftBody->Velocity().y, 50) << "thrown back";
}

TEST_P(TouchTest, ThrowsTheFallenRiderUnlessItIsAFlame) {
    Place(GetParam().Kind, {GetParam().At});
    Ball->Kill();
    LunsaRagdoll& rider = *Ball->LastRagdoll;
    Loop::Frames(2);
    rider.Node().SetPosition(Above);
    rider.SetVelocity(Down);
    // WaitUntil gives the time it took, so a result below the limit means that she was thrown and
    // not that the wait ran out.
    bool isThrown = WaitUntil([&] { return rider.BodyTorso->Velocity().y > 100; }, 1.5f) < 1.5f;
    EXPECT_EQ(isThrown, GetParam().ThrowsRider);
}

// ---- surfaces ----

TEST_F(DangersTest, IceStrikesARestingBallEachTimeItCanBeHurt) {
    // Gravity is needed here to keep the ball lying on the ice. With a bounce speed of 0 the
    // strikes do not lift it off.
    Ball->SetGravityScale(1);
    Place("ice", {})->Get<PowerFrozen>()->Hurtable = {0.05f, 0, ChangeTypes::DamageFrozen};
    int strikes = 0;
    int listener = Ball->Lifetime->OnDamage.AddForever([&](LevelObjectType) { ++strikes; });
    Throw({0, 60}, {0, 0});
    Wait(2);
    // The listener holds a reference to the local counter, so it has to go before the test ends.
    Ball->Lifetime->OnDamage.Remove(listener);
    // Two seconds at 0.2 s apart leave room for about ten strikes; frames between them cost a
    // little.
    EXPECT_NEAR(strikes, 9, 1) << "it is invincible for 0.2 s each time";
    EXPECT_TRUE(Ball->HasEffect(EffectType::Frozen));
}

TEST_F(DangersTest, SlimeIsHeardOnce) {
    constexpr float Level = 0.2f;
    SceneObject* sounds = Clone(Scenes::Template("sounds"));
    // Everything is muted except the one sound under test, so the mixer's output can be read as
    // its level.
    for (AudioSource* source : sounds->GetAllInChildren<AudioSource>()) source->Volume = 0;
    AudioContainer& toxic = *SoundManager::Instance()->GetSound("SFX/Game/Impact_Toxic");
    // One second of a constant level. Two copies playing at once would add up to twice the level,
    // which makes a doubled sound measurable at whatever moment it is sampled.
    toxic.SetDefaultClip(AudioClip::FromSamples(std::vector(48000, Level), 1, 48000));
    toxic.Source().Volume = 1;
    auto hear = [] {
        std::vector<float> samples(4800);
        Mixer::Render(samples);
        return samples.back();
    };
    Loop::Frames(1);
    SoundManager::Instance()->PlaySound("SFX/Game/Impact_Toxic");
    float once = hear();
    ASSERT_GT(once, 0);
    // Longer than the clip, so the reference sound is over before the slime plays its own.
    Wait(1.5f);

    Place("slime", {});
    Throw({0, 80}, {0, -300});
    WaitUntil([&] { return Lost() > 0; }, 1);
    EXPECT_NEAR(hear(), once, once / 10);
}

TEST_F(DangersTest, FrostTakesTheBallsVoice) {
    struct Listener : NoScreens {
        int Cries = 0;
        void PlayFlavorVO(std::string_view, float, bool) override { ++Cries; }
    };
    auto listener = std::make_shared<Listener>();
    RunUi::Use(listener);
    Ball->ChangeLifetime(-1, ChangeTypes::DamageFrozen, LevelObjectType::DamagingSurface);
    EXPECT_EQ(listener->Cries, 0);
    Ball->ChangeLifetime(-1, ChangeTypes::DamageToxic, LevelObjectType::DamagingSurface);
    EXPECT_EQ(listener->Cries, 1);
    // The listener is installed globally and would otherwise stay in use for later tests.
    RunUi::Use(nullptr);
}

// ---- boulder ----

TEST_F(DangersTest, ABoulderWaitsForTheBallAndIsKickedOnce) {
    // The ball reaches the trigger within a third of a second and is near x = -390 after 0.7, so
    // it never touches the boulders.
    AwakeTrigger* trigger = PlaceTrigger({-500, 0});
    auto* kicked = Place<Boulder>("boulder", {.Settings = R"({"ImpulseX": -100, "ImpulseY": 0})", .Trigger = trigger});
    // An impulse with only one of its two parts does not kick: this boulder wakes and merely
    // drops, with no sideways speed.
    auto* half = Place<Boulder>("boulder", {.At = {300, 0}, .Settings = R"({"ImpulseX": 50})", .Trigger = trigger});
    // Without a trigger it does not wake and must stay exactly where it was placed.
    auto* unlinked = Place<Boulder>("boulder", {{600, 0}});
    Wait(0.5f);
    EXPECT_EQ(kicked->Node().Position(), Vector2(0, 0));

    Throw({-600, 0}, {300, 0});
    Wait(0.7f);
    EXPECT_NEAR(kicked->Rigidbody->Velocity().x, -100, 1);
    EXPECT_EQ(half->Rigidbody->Velocity().x, 0);
    EXPECT_LT(half->Node().Position().y, -10);
    EXPECT_EQ(unlinked->Node().Position(), Vector2(600, 0));
}

TEST_F(DangersTest, WhateverSleepsIsWokenByTheBall) {
    for (const char* kind : {"belt", "lift", "cannon", "wire"}) {
        LevelObject* sleeper = Place(kind, {.At = {0, 500}, .Trigger = PlaceTrigger({-500, 0})});
        Throw({-600, 0}, {300, 0});
        // No frame has run since the throw, so the sleeper cannot have been reached yet.
        EXPECT_FALSE(sleeper->IsActivated) << kind;
        Wait(0.7f);
        EXPECT_TRUE(sleeper->IsActivated) << kind;
    }
}

// ---- falling spikes ----

TEST_F(DangersTest, ADropSinksFallsAndShattersOnTheGround) {
    AddGround({0, -450}, {1000, 100});
    auto* drop = Place<FallingSpikes>("drop", {});
    SceneObject& body = drop->Rigidbody->Node();
    Wait(0.5f);
    // At rest the drop hangs 12.5 below its place. The warning sink adds another 12, to about
    // -24.5, before the body stops being kinematic and falls.
    EXPECT_EQ(body.Position(), Vector2(0, -12.5f));

    // Resting off to one side and below, the ball sets the drop off without being under it, so
    // nothing is lost.
    Throw({-120, -200}, {0, 0});
    // Several frames for each step: none of its small moves may get lost.
    for (int frame = 0; frame < 400 && drop->Rigidbody->Type() == BodyType::Kinematic; ++frame)
        Loop::Frame(Loop::FixedFrame / 3);
    EXPECT_NEAR(body.Position().y, -12.5f - 12, 1);

    WaitUntil([&] { return !drop->Sprite->IsActive(); }, 2);
    // The ground's top is at -450 + 50 = -400; breaking below -300 shows that it shattered there
    // and not in the air.
    EXPECT_LT(body.Position().y, -300);
    EXPECT_TRUE(drop->Shards[0]->Node().IsActive());
    Wait(3.1f);
    EXPECT_FALSE(drop->Shards[0]->Node().IsActive() || drop->Sprite->IsActive());
    EXPECT_EQ(Lost(), 0);
}

TEST_F(DangersTest, ADropMissesABallAtFullSpeedAndHitsASlowOne) {
    // From x = -300 the fast ball is under the drop after 0.67 s, too early for it, and the slow
    // one after 1.25 s. The miss comes first because Lost adds up over both rounds.
    for (auto [speed, lost] : {std::pair(450.f, 0.f), std::pair(240.f, Hit)}) {
        LevelObject* drop = Place("drop", {});
        Throw({-300, -200}, {speed, 0});
        Wait(1.5f);
        EXPECT_FLOAT_EQ(Lost(), lost) << speed;
        Remove(drop);
    }
}

TEST_F(DangersTest, ADropShatteredWhileHangingIsGoneForGood) {
    auto* drop = Place<FallingSpikes>("drop", {});
    // With the trigger off, the ball can reach the drop before it is released and break it where
    // it hangs.
    drop->FallTrigger->SetEnabled(false);
    Throw({-100, -60}, {300, 0});
    Wait(0.5f);
    ASSERT_FALSE(drop->Sprite->IsActive());

    drop->FallTrigger->SetEnabled(true);
    Throw({-100, -60}, {300, 0});
    Wait(1);
    EXPECT_FALSE(drop->IsActivated);
    // Free flight ends near -100 + 300 = 200, so passing 150 shows that nothing stopped the ball.
    // The loss is still that of the first hit.
    EXPECT_GT(Ball->Position().x, 150);
    EXPECT_FLOAT_EQ(Lost(), Hit);
}

// ---- beams ----

TEST_F(DangersTest, ALaserEndsAtTheNearestThingInIt) {
    for (float angle : {0.f, 90.f, 180.f}) {
        // Places a point on the beam's axis for the angle under test. The beam runs from -150 to
        // 150 on it, and its collider's length is the y of its size.
        auto along = [&](float x) { return Rotated({x, 0}, angle); };
        auto* laser = Place<LaserRed>("laser", {.Angle = angle, .Settings = R"({"Width": 300, "Height": 30})"});
        LevelObject* far = Place("burr", {{900, 900}});
        LevelObject* near = Place("burr", {{-900, 900}});
        Loop::Frames(2);
        EXPECT_EQ(laser->HurtCollider->Size().y, 300);

        far->Node().SetPosition(along(100));
        near->Node().SetPosition(along(-50));
        Loop::Frames(3);
        // From the start at -150 the near burr is 100 away and the far one 250. The beam stops 40
        // short of a burr's centre, giving 60, and 210 once the near one is gone.
        EXPECT_NEAR(laser->HurtCollider->Size().y, 100 - 40, 1) << angle;
        Remove(near);
        Loop::Frames(1);
        EXPECT_NEAR(laser->HurtCollider->Size().y, 250 - 40, 1) << angle;
        far->Node().SetPosition(Vector2(900, 900));
        Loop::Frames(3);
        EXPECT_EQ(laser->HurtCollider->Size().y, 300);
        Remove(far);
        Remove(laser);
    }
}

TEST_F(DangersTest, AFenceIsSpentByOneShockButNotByAnInvincibleBall) {
    auto* fence = Place<ElectricityZone>("fence", {.Settings = R"({"Width": 400, "Height": 40})"});
    Ball->HealthModule->InvincibleHurtTimeFactor = 0.25f;
    Ball->HealthModule->InvincibleEffect();
    Throw({170, 60}, {0, -300});
    Wait(0.3f);
    EXPECT_TRUE(fence->Sprite->Node().IsActive());
    Throw(FarAway, {0, 0});
    // Lets the shortened invincibility run out, with the ball far away, before the second try.
    Wait(0.3f);

    Throw({170, 60}, {0, -300});
    Wait(0.3f);
    EXPECT_TRUE(Ball->HasEffect(EffectType::Stun));
    EXPECT_FALSE(fence->Sprite->Node().IsActive());
}

// ---- fire ----

TEST_F(DangersTest, WaterPutsAFireOutAndItPaysOnce) {
    for (std::string kind : {"grill", "fireball"}) {
        Ball->Lifetime->Init();
        // Empties 20 of the bar first, since a payment into a full one could not be seen.
        Ball->Lifetime->ChangeLifetime(-20, ChangeTypes::DamageNeutral, LevelObjectType::Other);
        auto* fire = Place<Fire>(kind, {});
        Wet({45, kind == "grill" ? 100 : 0});
        Wait(fire->ExtinguishTime / 2);
        // The flame shrinks evenly with time, so half of ExtinguishTime leaves about half its
        // size. The margin covers the frames spent in Wet.
        EXPECT_NEAR(fire->BurningFireContainer->LocalScale().x, 0.5f, 0.08f) << kind;
        EXPECT_FALSE(InFlight<Smoke>().empty());

        Wait(fire->ExtinguishTime / 2 + 0.1f);
        float lost = Lost();
        EXPECT_LT(lost, 20) << kind;
        EXPECT_FALSE(fire->IsActivated || fire->Collider->IsEnabled());
        Wet({45, 0});
        Wait(1);
        // More water on a dead fire must neither pay again nor light it.
        EXPECT_EQ(Lost(), lost);
        EXPECT_FALSE(fire->IsActivated);
        EXPECT_TRUE(InFlight<Smoke>().empty());
        Remove(fire);
    }
}

TEST_F(DangersTest, TheJetOfABallThatPassesCloseAbovePutsAGrillOutButNotThatOfAReplay) {
    auto* grill = Place<Fire>("grill", {});
    // The replay goes first: it has to leave the grill burning, and the same grill then serves the
    // real ball.
    for (bool isReplay : {true, false}) {
        Ball->IsGhostReplay = isReplay;
        Ball->Init(nullptr);
        // Set again after Init, so that the ball keeps its height of 170 over the grill.
        Ball->SetGravityScale(0);
        Throw({-300, 170}, {450, 0});
        Ball->CommandDirection = {1, 0};
        Ball->CommandSweatPack = true;
        Wait(1.6f);
        EXPECT_EQ(grill->IsActivated, isReplay);
        EXPECT_FALSE(Ball->HasEffect(EffectType::Fire));
    }
}

TEST_F(DangersTest, ANovaClearsTheWayThroughAFire) {
    auto* fire = Place<Fire>("fireball", {});
    Ball->ActivateEffect(std::make_shared<SweatNovaEffect>(5.f, EffectType::SweatNova));
    Wait(1);
    Throw({-300, 0}, {450, 0});
    // At 450 for 1.2 s the ball travels 540 and ends beyond the fire, through the place where it
    // burned.
    Wait(1.2f);
    EXPECT_FALSE(Ball->HasEffect(EffectType::Fire));
    EXPECT_FALSE(fire->IsActivated);
}

TEST_F(DangersTest, AFireballThatNoPatternPlacedCanBePutOutAtOnce) {
    // Cloned without a record and without Initialize, yet it must be burning already. An
    // ExtinguishTime of 0 leaves no time to shrink over, so the flame has to be off within the two
    // frames of Wet.
    auto* fire = Clone(Scenes::Template("hazards/fireball"))->Get<Fireball>();
    fire->ExtinguishTime = 0;
    EXPECT_TRUE(fire->IsActivated);
    Wet({45, 0});
    EXPECT_FALSE(fire->BurningFireContainer->IsActive());
}
