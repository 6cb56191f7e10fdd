/*
 * Tests what spawners launch: when and where shots leave, whom they hurt, how they burst, and that
 * projectiles find their way back to the pool. A projectile is a child of its spawner while held,
 * and lies below the pool's active root once launched; the helpers tell the two apart by that.
 * Several tests shorten times or limit ammo through a setup callback, so that a single shot can be
 * followed. Pooled projectiles serve again, so some checks look for traces of an earlier use.
 */
#include "hazards/AmongDangers.h"
#include "hazards/effects/FXExplosion.h"
#include "hazards/projectiles/AimingProjectileSpawner.h"
#include "hazards/projectiles/FlyingEnemy.h"
#include "hazards/projectiles/FlyingEnemySpawner.h"
#include "hazards/projectiles/ProjectileMultiSpawner.h"
#include "hazards/projectiles/VelocityProjectile.h"
#include "presentation/animation/SpriteAnimation.h"
#include "simulation/effects/PowerupEffects.h"

namespace {
class ProjectilesTest : public AmongDangers {
protected:
    // A waiting projectile may be inactive, hence the wider search.
    static size_t HeldBy(const LevelObject& spawner) {
        return spawner.Node().GetAllInChildren<Projectile>(Inactive::Include).size();
    }
    // When each of the next shots leaves, in seconds from now.
    static std::vector<float> TimeShots(float seconds) {
        // Looks once a frame and recycles whatever is in flight, so no shot is counted twice and
        // none reaches the ball. Shots leaving together add the same time more than once.
        std::vector<float> times;
        for (int frame = 0; float(frame) < seconds * 60; ++frame) {
            Loop::Frames(1);
            for (Projectile* shot : InFlight()) {
                times.push_back(float(frame) / 60);
                PoolManager::Instance()->Recycle(shot);
            }
        }
        return times;
    }
};

class SpawnerTest : public AmongDangers, public testing::WithParamInterface<std::string> {
protected:
    // Without the lateral force even a lob rises straight to a ball above it.
    LevelObject* PlaceSpawner() { return Place(GetParam(), {.Settings = R"({"LateralForce": 0})"}); }
};
}  // namespace
INSTANTIATE_TEST_SUITE_P(Spawners, SpawnerTest, testing::Values("shot", "spray", "lob", "trap", "turret", "nest"),
                         [](auto& info) { return info.param; });

// The ball hangs still above the spawner, so its upward speed can come only from the hit.
TEST_P(SpawnerTest, AShotThrowsTheBallAndTakesATenthOfTheBar) {
    PlaceSpawner();
    Throw({0, 220}, {0, 0});
    WaitUntil([&] { return Lost() > 0; }, 4);
    // Leaves time for the throw, and for a second loss that must not come: exactly one Hit may be
    // gone.
    Wait(0.15f);
    EXPECT_FLOAT_EQ(Lost(), Hit);
    EXPECT_GT(Ball->SoftBody->Velocity().y, 100);
}

TEST_P(SpawnerTest, LeavesNothingBehindWheneverItIsRemoved) {
    // The moments differ so that removal meets the spawner at different points of its cycle.
    for (float seconds : {0.1f, 0.5f, 1.1f}) {
        Throw({-200, 300}, {0, 0});
        auto* spawner = PlaceSpawner()->Get<ProjectileSpawner>();
        Wait(seconds);
        // Refs turn empty when their object is destroyed, so the check at the end can tell
        // destroyed from returned.
        std::vector<Ref<Projectile>> made;
        // Gathers both those still held by the spawner and those already launched.
        for (SceneObject* root : {&spawner->Node(), PoolManager::Instance()->ActiveRoot.Get()})
            for (Projectile* shot : root->GetAllInChildren<Projectile>(Inactive::Include)) made.push_back(shot);
        // Without a projectile the loop at the end would check nothing and pass.
        ASSERT_FALSE(made.empty());

        Remove(spawner);
        Throw(FarAway, {0, 0});
        // Shots under way may finish their flight; seven seconds is the limit for it.
        WaitUntil([] { return InFlight().empty(); }, 7);
        for (const Ref<Projectile>& shot : made)
            EXPECT_TRUE(shot && shot->Node().Parent() == PoolManager::Instance()->InactiveRoot) << seconds;
    }
}

// ---- projectiles ----

TEST_F(ProjectilesTest, AShotThrowsTheFallenRiderAndSparesABallInItsNova) {
    Place("shot", {});
    // The nova's 2 seconds outlast the wait of 1.5, so the hit falls within it.
    Ball->ActivateEffect(std::make_shared<SweatNovaEffect>(2.f, EffectType::SweatNova));
    Throw({0, 220}, {0, 0});
    Wait(1.5f);
    EXPECT_GT(Ball->SoftBody->Velocity().y, 100);
    EXPECT_EQ(Lost(), 0);

    Throw(FarAway, {0, 0});
    Ball->Kill();
    LunsaRagdoll& rider = *Ball->LastRagdoll;
    NextShot();
    // Weightless and at rest, she can gain upward speed only from the shot.
    rider.SetGravityScale(0);
    rider.Node().SetPosition(Vector2(0, 200));
    rider.SetVelocity({0, 0});
    // WaitUntil gives the seconds that passed, so a result below the limit means the condition
    // came true.
    EXPECT_LT(WaitUntil([&] { return rider.BodyTorso->Velocity().y > 100; }, 1), 1);
}

// The block above the spawner stops each shot. The counts agree with a circle walked in whole
// degrees: 360 / 7 rounds to 51, and 0, 51 up to 357 are eight bursts; 360 / 200 rounds to 2,
// which makes 180. Asking for none still gives one.
TEST_F(ProjectilesTest, BurstsIntoAFanThatAlwaysEnds) {
    AddGround({0, 300}, {400, 100});
    Place("shot", {});
    for (auto [asked, made] : {std::pair(0, 1u), std::pair(3, 3u), std::pair(7, 8u), std::pair(200, 180u)}) {
        // The projectile may be one that burst before, so its impact flag has to be clear again.
        Projectile* shot = NextShot();
        EXPECT_FALSE(shot->HasImpacted()) << "from its last use";
        // Equal limits leave no room for chance in the number.
        shot->ExplosionsMin = shot->ExplosionsMax = asked;
        NextShot<FXExplosion>();
        EXPECT_EQ(InFlight<FXExplosion>().size(), made);
        EXPECT_FALSE(InFlight<FXExplosion>().front()->GuaranteeHurt);
        EXPECT_TRUE(InFlight().empty());
    }
}

TEST_F(ProjectilesTest, ReachesItsSpeedAndBurstsWhenItsTimeIsOver) {
    // Turned by -90 degrees the spawner shoots along x, and with one round no other shot gets in
    // the way.
    Place<ProjectileSpawner>("shot", {.Angle = -90}, [](ProjectileSpawner& spawner) { spawner.Ammo = 1; });
    Projectile* shot = NextShot();
    shot->MaxLifetime = 2;
    shot->ExpirationExplosionDelay = 0.5f;
    Wait(1);
    // The first second is for gaining speed; the distance of the next one is then the speed
    // itself.
    float before = shot->Node().Position().x;
    Wait(1);
    EXPECT_NEAR(shot->Node().Position().x - before, shot->MaxSpeed, 1);
    EXPECT_NEAR(shot->Node().Position().y, 0, 0.1f);
    EXPECT_TRUE(shot->HasExitedSpawner);
    // The two waits used up the lifetime of 2 seconds, so just the delay of 0.5 remains. The
    // tolerance is a little over two frames.
    EXPECT_NEAR(WaitUntil([] { return !InFlight<FXExplosion>().empty(); }, 1), 0.5f, 0.04f);
}

// ---- spawners ----

TEST_F(ProjectilesTest, ASpawnerKeepsItsRhythmUntilItsAmmoIsSpent) {
    Place<ProjectileSpawner>("shot", {}, [](ProjectileSpawner& spawner) {
        spawner.Ammo = 3;
        spawner.LaunchHeight = 0;
        spawner.PauseTimeBeforeLaunch = 1;
        spawner.PauseBeforeReturnToIdle = 0.2f;
        spawner.RateOfFire = 2;
        // Half a second that it has to wait for.
        SpriteAnimation& shooting = *spawner.ShootingAnimation;
        shooting.Sprites.push_back(shooting.Sprites[0]);
        shooting.FrameInterval = 0.24f;
        shooting.Loop = false;
    });
    // Shots are due at about 1, 4.5 and 8 seconds. Thirteen seconds would hold a fourth at 11.5,
    // which the ammo rules out.
    std::vector<float> times = TimeShots(13);
    ASSERT_EQ(times.size(), 3);
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(times[i], 1 + 3.5f * float(i), 0.1f);
}

TEST_F(ProjectilesTest, ATrapSleepsUntilTheBallIsInItsCircle) {
    auto* trap = Place<ProjectileTriggerSpawner>("trap", {.Trigger = PlaceTrigger({5000, 0})});
    // With a radius of 300, a ball at -340 is 40 short of the circle and must not wake the trap;
    // at -300 it lies on the edge and does.
    trap->UpdateTriggerRadius(300);
    Throw({-340, 0}, {0, 0});
    EXPECT_TRUE(TimeShots(1).empty());
    Throw({-300, 0}, {0, 0});
    EXPECT_EQ(TimeShots(1).size(), 1);
}

// The cloud lies over the first spawner, so its projectile bursts before launch and returns to the
// pool. The second spawner then holds it while the first still goes through its cycle, and the
// first must not launch it.
TEST_F(ProjectilesTest, WhatBurstsInACloudWhileHeldIsNotLaunchedByItsOldSpawner) {
    Place("cloud", {{0, 100}});
    Place("shot", {});
    Loop::Frames(3);
    // This one gets the same projectile from the pool, and holds it for long.
    auto* other =
        Place<ProjectileSpawner>("shot", {{900, 0}}, [](auto& spawner) { spawner.PauseTimeBeforeLaunch = 9; });
    // The second spawner pauses for 9 seconds, so a shot within these 3 could only be the first
    // one's doing.
    EXPECT_TRUE(TimeShots(3).empty());
    EXPECT_EQ(HeldBy(*other), 1);
}

// Here 45 limits the turn towards rising angles and 30 towards falling ones. At rest 0, a ball at
// 100 gives 45, and one at 250, which is -110, gives -30 or 330. At rest 180 the limits are 225
// and 150.
TEST_F(ProjectilesTest, ATurretFollowsTheBallAsFarAsItsLimits) {
    struct {
        float Rest, Ball, Aim;
    } cases[] = {{0, 30, 30}, {0, 330, 330}, {0, 100, 45}, {0, 250, 330}, {180, 260, 225}, {180, 100, 150}};
    for (auto [rest, ball, aim] : cases) {
        // The ball is moved after the turret is placed; the pause lets the aim follow before the
        // shot leaves.
        auto* turret = Place<AimingProjectileSpawner>(
            "turret", {.Angle = rest, .Settings = R"({"ClockwiseClampAngle": 45, "CounterClockwiseClampAngle": 30})"},
            [](auto& spawner) { spawner.PauseTimeBeforeLaunch = 2; });
        Throw(Rotated({0, 3000}, ball), {0, 0});
        Projectile* shot = NextShot();
        // Comparing directions instead of angles makes 330 and -30 the same.
        EXPECT_LT(glm::distance(shot->Direction, Rotated({0, 1}, aim)), 0.01f) << rest << " " << ball;
        PoolManager::Instance()->Recycle(shot);
        Remove(turret);
    }
}

TEST_F(ProjectilesTest, AVolleyFansOutAndOneThatIsNeverLaunchedDoesNotPileUp) {
    auto* spray = Place<ProjectileMultiSpawner>("spray", {.Settings = R"({"Spread": 20})"});
    NextShot();
    std::vector<Projectile*> volley = InFlight();
    ASSERT_EQ(volley.size(), 3);
    // A spread of 20 gives -20, 0 and 20 degrees, in the order of the volley.
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(SignedAngle({0, 1}, volley[i]->Direction), -20 + 20 * float(i), 0.01f);

    // From here on the next volley is held back; after 8 seconds there must still be one set of
    // three, not one for each cycle.
    spray->LaunchOnShow = false;
    Wait(8);
    EXPECT_EQ(HeldBy(*spray), 3);
}

TEST_F(ProjectilesTest, ALobThrowsToEitherSideInTurn) {
    Place("lob", {.Settings = R"({"LaunchForce": 300, "LateralForce": 50, "AlternateLateralDirection": true})"});
    for (float lateral : {50.f, -50.f, 50.f}) {
        auto* thrown = NextShot<VelocityProjectile>();
        Loop::Frames(2);
        // Measured two frames after the launch, when the upward speed has dropped a little from
        // 300.
        EXPECT_LT(glm::distance(thrown->ProjectileBody->Velocity(), {lateral, 296}), 2);
        // Otherwise the next NextShot could come upon this one again.
        PoolManager::Instance()->Recycle(thrown);
    }
}

// ---- flying enemies ----

TEST_F(ProjectilesTest, AnEnemyWaitsInItsNestThenHoversDashesStraightAndTires) {
    auto* nest = Place<FlyingEnemySpawner>("nest", {}, [](auto& spawner) { spawner.Ammo = 1; });
    EXPECT_TRUE(TimeShots(2).empty());
    // The enemy is still a child of its nest, so its times can be changed before it sets out.
    auto* enemy = nest->Node().GetInChildren<FlyingEnemy>();
    enemy->ChargeStartDelay = 0.5f;
    enemy->ChargeInterval = enemy->MaxLifetime = 2;
    enemy->HomingTime = 0.3f;
    enemy->MaxSpeed = 300;
    enemy->MoveSpeedCurve = nullptr;  // full speed
    Vector2 start = enemy->Node().Position();

    Throw(start + Vector2(300, 0), {0, 0});
    ASSERT_EQ(NextShot(), enemy);
    Wait(0.45f);
    // At 0.45 seconds the charge delay of 0.5 is not over, so it has not moved at all.
    EXPECT_EQ(enemy->Node().Position(), start);
    Throw(FarAway, {0, 0});  // too late for it to follow
    Wait(1.6f);
    // It lives 2 seconds and hovers for the first 0.5, so it dashes for 1.5 seconds at 300, which
    // is 450 units. It goes straight on although the ball has left.
    EXPECT_LT(glm::distance(enemy->Node().Position(), start + Vector2(450, 0)), 8);
    EXPECT_FLOAT_EQ(enemy->AttackAnimation->SpriteRenderer()->Tint.A, 0.3f);
    Wait(0.6f);
    EXPECT_TRUE(InFlight().empty());
}
