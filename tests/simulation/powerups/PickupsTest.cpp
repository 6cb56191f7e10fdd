/*
 * Puts pickups near the ball and checks what they give to its lifetime and how many orbs fly off
 * to the gauge. SetUp stops the drain and takes 10 from the full 30, so the tests start from 20
 * and have room for gains. Collected orbs are counted among the active objects of the PoolManager
 * while still in flight.
 */
#include "backend/user/GameConfigurationManager.h"
#include "simulation/PlayedBall.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/powerups/GiveOrbs.h"
#include "simulation/powerups/PowerChangeLifetime.h"
#include "simulation/powerups/TimeOrb.h"
#include "simulation/powerups/UICollectedTimeOrb.h"
#include "support/NoScreens.h"

namespace {
// The gauge is so far up that collected orbs are still on their way when FlyingOrbs counts them.
struct FarGauge : NoScreens {
    std::optional<Vector2> EndGaugePosition() const override { return Vector2(0, 5000); }
};

class PickupsTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Currencies = Clone(Scenes::Template("powerups/managers/CurrencyManager"))->Get<CurrencyManager>();
        Currencies->Init();
        RunUi::Use(std::make_shared<FarGauge>());
        SceneObject::Create("Camera")->Add<Camera>();  // the gauge goes with it
        Ball->LifetimeDepletionRate = Ball->CurrentLifetimeDepletionRate = 0;
        Ball->Lifetime->ChangeLifetime(-10, ChangeTypes::DamageNeutral, LevelObjectType::Other);
        Wait(2);
    }
    static SceneObject* Place(std::string_view file, Vector2 position) {
        SceneObject* object = Clone(Scenes::Template(file));
        object->SetPosition(position);
        // Objects without a LevelObject are placed as they are; the others need Initialize before
        // they take part.
        if (auto* level = object->Get<LevelObject>()) level->Initialize(true);
        return object;
    }
    static int FlyingOrbs() {
        int count = 0;
        for (SceneObject* object : PoolManager::Instance()->ActiveRoot->Children())
            count += object->Get<UICollectedTimeOrb>() != nullptr;
        return count;
    }
    void Magnet(float seconds) {
        Ball->ActivateEffect(std::make_shared<RuvizazMagnetEffect>(seconds, EffectType::Magnet));
    }

    CurrencyManager* Currencies = nullptr;
    // Read while the fixture is being constructed, before SetUp runs, so the configuration must be
    // available by then.
    float OrbValue = GameConfigurationManager::Instance()->Level.TimeOrbsLifetimeModifier;
};
}  // namespace

TEST_F(PickupsTest, TheMagnetBringsAnOrbToTheRestingBall) {
    SceneObject* orb = Place("powerups/time_orb", {90, 0});
    Wait(0.5f);
    // Without the magnet the orb must not stir, which shows that the later pull is the effect's
    // doing.
    EXPECT_EQ(orb->Position(), Vector2(90, 0));
    Magnet(5);
    Wait(1);
    EXPECT_FALSE(orb->IsActive());
    EXPECT_FLOAT_EQ(Ball->Lifetime->Current(), 20 + OrbValue);
    EXPECT_EQ(FlyingOrbs(), 1);
}

TEST_F(PickupsTest, AnOrbStaysWhereItIsWhenTheBallDies) {
    Magnet(5);
    Wait(0.5f);
    SceneObject* orb = Place("powerups/time_orb", {110, 0});
    // Stops as soon as the orb is well on its way but not yet collected; the assertion after it
    // makes sure that the magnet had really begun to pull.
    for (int frames = 0; frames < 30 && orb->Position().x > 100; ++frames) Loop::Frames(1);
    ASSERT_LT(orb->Position().x, 110);
    Ball->Kill();
    Loop::Frames(1);
    Vector2 place = orb->Position();
    Wait(0.5f);
    EXPECT_EQ(orb->Position(), place);
    EXPECT_TRUE(orb->IsActive());
}

TEST_F(PickupsTest, OrbsAreWorthMoreWhileTheStopwatchRuns) {
    Ball->ActivateEffect(std::make_shared<SoftCurrencyMultiplierEffect>(1.f, EffectType::Currency, 2.5f));
    Wait(0.1f);
    // Lies too far away to be collected and serves only to show the changed sprite.
    SceneObject* shown = Place("powerups/time_orb", {900, 0});
    Place("powerups/time_orb", {0, 0});
    Wait(0.25f);
    EXPECT_FLOAT_EQ(Ball->Lifetime->Current(), 20 + 2.5f * OrbValue);
    // The single orb is worth 2.5 but flies as two, since there are no half orbs to show.
    EXPECT_EQ(FlyingOrbs(), 2);
    EXPECT_EQ(shown->Get<SpriteRenderer>()->Sprite, Resources::Load<Sprite>("world/orb_watch_04"));
    // By now 1.35 s have passed since the effect began, more than its one second, so value and
    // sprite must be back to normal.
    Wait(1);
    EXPECT_EQ(Currencies->TimeOrbsValue, 1);
    EXPECT_NE(shown->Get<SpriteRenderer>()->Sprite, Resources::Load<Sprite>("world/orb_watch_04"));
}

TEST_F(PickupsTest, ABatchOfOrbsIsGivenOnceAndFliesInASmallerSwarm) {
    GiveOrbs batch;
    batch.MinTimeOrbs = 14;
    batch.MaxTimeOrbs = 15;
    batch.TimeOrbsStatFactor = Data::Equipment::Stats::ExpFactor;
    Game->CurrentGameplayValues.SetExpFactor(1.5f);
    batch.Init();
    // The second call must add nothing to the lifetime or the swarm.
    for (int i = 0; i < 2; ++i) batch.Give({0, 0}, Ball, 1.1f);
    // The batch is worth 23 orbs, but the lifetime stops at its full 30; only 20 orbs fly.
    EXPECT_FLOAT_EQ(Ball->Lifetime->Current(), std::min(30.f, 20 + 23 * OrbValue));
    EXPECT_EQ(FlyingOrbs(), 20);
}

TEST_F(PickupsTest, ABonusTouchedByManyPartsOfTheBallCountsOnce) {
    SceneObject* life = Place("powerups/life", {0, 0});
    life->Get<PowerChangeLifetime>()->ChangeAmount = 0.1f;
    Wait(0.2f);
    // A tenth of the full 30 is 3, so one touch gives 23. The soft body touches with several parts
    // at once, and counting each would give more.
    EXPECT_FLOAT_EQ(Ball->Lifetime->Current(), 23);
    EXPECT_FALSE(life->IsActive());
}
