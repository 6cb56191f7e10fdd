/*
 * Tests how the ball is driven, killed, revived and started again. Most tests set a command such
 * as CommandSweatPack, let frames pass and read the velocity or position of the soft body. Those
 * about death follow the ragdoll that Kill leaves in LastRagdoll and that Recover takes up again.
 * Many switch gravity off, so that only the force in question moves the ball.
 */
#include "simulation/ball/Vazi.h"

#include "simulation/PlayedBall.h"
#include "simulation/ball/VaziSweatDrop.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/rider/LunsaRagdoll.h"

using VaziTest = PlayedBall;

TEST_F(VaziTest, ThrustReachesItsSpeedsInLevelFlight) {
    Ball->CommandSweatPack = true;
    float after = 0;
    // The times count from the start, so each round waits only for the difference: 0.5, 0.5 and 1
    // second.
    for (auto [seconds, speed] : {std::pair(0.5f, 232.f), {1.f, 342.f}, {2.f, 451.f}}) {
        Wait(seconds - after);
        after = seconds;
        EXPECT_NEAR(Ball->SoftBody->Velocity().x, speed, 5) << seconds;
        EXPECT_NEAR(Ball->SoftBody->Velocity().y, 0, 8) << seconds;
    }
    EXPECT_NEAR(Ball->Position().y, 0, 10);
}

TEST_F(VaziTest, ThrustUpwardsSettles) {
    // Straight up, against gravity, so the speed levels off near 200 instead of growing on.
    Ball->Lunsa->SetAngle(90);
    Ball->CommandSweatPack = true;
    Wait(6);
    EXPECT_NEAR(Ball->SoftBody->Velocity().y, 200, 40);
}

// A spring can throw it sideways much faster than it can ever thrust.
TEST_F(VaziTest, ThrustNeitherBrakesNorBreaksAFastBall) {
    Physics::SetGravity({0, 0});
    Ball->CommandSweatPack = true;
    Ball->SoftBody->SetVelocityToAllBodies({10, 1500});
    Wait(0.1f);
    // The speed as a whole stays near 1500 while its x part grows from 10 to over 200: the thrust
    // turns the flight.
    EXPECT_NEAR(glm::length(Ball->SoftBody->Velocity()), 1500, 80);
    EXPECT_GT(Ball->SoftBody->Velocity().x, 200);
}

TEST_F(VaziTest, ThrustIsOnAsLongAsItIsHeld) {
    // Twice on and off, to show that a second press works like the first.
    for (bool isHeld : {true, false, true, false}) {
        Ball->CommandSweatPack = isHeld;
        Wait(0.1f);
        EXPECT_EQ(Ball->IsUsingSweatPack(), isHeld);
    }
}

// A press close to the end of the countdown is rewarded with a boost, one too early or too late is
// not. Each case starts a new run and plays it for four seconds.
TEST_F(VaziTest, ThrustAroundTheCountdownsEndGivesOneBoost) {
    struct {
        // In seconds from the countdown's end, which comes after 3: -0.2 means held from 2.8 on.
        float PressedAt;
        bool Boosts;
    } cases[] = {{-0.2f, true}, {-0.6f, false}, {0.1f, true}, {0.4f, false}};
    for (auto [pressedAt, boosts] : cases) {
        Physics::SetGravity({0, 0});
        Ball->Init(nullptr);
        Run->Countdown.StartGame();
        float fastest = 0;
        int boostCount = 0;
        for (int frame = 0; frame < 60 * 4; ++frame) {
            Ball->CommandSweatPack = float(frame) / 60 >= 3 + pressedAt;
            float before = Ball->SoftBody->Velocity().x;
            // A single frame, so the gain measured below is that of one frame.
            Wait(1 / 60.f);
            if (Run->IsPaused()) {
                EXPECT_EQ(Ball->SoftBody->Velocity(), Vector2(0, 0));
            }
            fastest = std::max(fastest, Ball->SoftBody->Velocity().x);
            // Only a boost gains over 300 in one frame. Plain thrust needs half a second for some
            // 230.
            boostCount += Ball->SoftBody->Velocity().x > before + 300;
        }
        // The bool counts as 1 or 0, so a second boost fails as well.
        EXPECT_EQ(boostCount, boosts) << pressedAt;
        EXPECT_NEAR(fastest, boosts ? 700 : 300, boosts ? 10 : 100);
    }
}

TEST_F(VaziTest, BoostGoesFarAndNotThroughGround) {
    Physics::SetGravity({0, 0});
    // Without drag 700 a second takes it 700 far in the first second.
    Ball->SoftBody->SetDragToAllBodies(0);
    Ball->SoftBody->SetVelocity({700, 0});
    Wait(1);
    EXPECT_NEAR(Ball->Position().x, 700, 10);

    // The ball covers nearly 12 in a frame, as much as this wall is thick, so it could pass
    // between two frames if only its places were tested.
    AddGround({Ball->Position().x + 400, 0}, {12, 4000});
    Wait(2);
    EXPECT_LT(Ball->Position().x, 1100);
}

TEST_F(VaziTest, CountdownHoldsDrainAndJetButNotTheRimsDrops) {
    Run->Countdown.StartGame();
    Ball->CommandSweatPack = true;
    Wait(1);
    int onRim = 0, jet = 0;
    for (WaterDrop* drop : PoolManager::Instance()->ActiveRoot->GetAllInChildren<WaterDrop>()) {
        // The rim's drops are of their own type. Of the others, those with UseVisualAngle are
        // counted as the jet's.
        bool isOnRim = dynamic_cast<VaziSweatDrop*>(drop);
        onRim += isOnRim;
        jet += !isOnRim && drop->UseVisualAngle;
    }
    EXPECT_GT(onRim, 3);
    EXPECT_EQ(jet, 0);
    // Exactly the full 30, as not even one frame may drain it.
    EXPECT_EQ(Ball->Lifetime->Current(), 30);
}

TEST_F(VaziTest, DropsAreUsedAgain) {
    Ball->CommandSweatPack = true;
    // Drops in use and drops put by together, so only newly made ones raise it.
    auto count = [] {
        return PoolManager::Instance()->ActiveRoot->ChildCount() + PoolManager::Instance()->InactiveRoot->ChildCount();
    };
    Wait(5);
    int soon = count();
    // The lifetime of 30 would run out within the minute and stop the jet.
    Ball->Lifetime->CanEnd = false;
    Wait(55);
    EXPECT_LT(count(), soon * 1.3f);
}

// Poison turns her thrust, not her.
TEST_F(VaziTest, SheFallsOffFromWhereSheIsDrawn) {
    Ball->Lunsa->SetAngle(90);
    Ball->Lunsa->AngleOffset = 30;
    // Lets the rider take up the new angles before she is thrown off.
    Loop::Frames(1);
    Ball->Kill();
    const SceneObject &rider = Ball->Lunsa->Node(), &ragdoll = Ball->LastRagdoll->Node();
    EXPECT_NEAR(ragdoll.Position().x, Ball->Position().x, 0.5f);
    EXPECT_GT(ragdoll.Position().y, rider.Position().y) << "not over the ball's face";
    EXPECT_NEAR(ragdoll.Rotation(), rider.Rotation(), 0.5f);
}

TEST_F(VaziTest, EachDeathThrowsHerOffAndEachRevivalContinuesWhereSheLies) {
    Physics::SetGravity({0, 0});
    // Two rounds, so that the second death follows a revival.
    for (float x : {2000.f, 4000.f}) {
        Loop::Frames(1);
        Ball->SoftBody->SetVelocityToAllBodies({100, 0});
        Ball->TryKill();
        ASSERT_TRUE(Ball->LastRagdoll);
        // A reference that turns empty once the ragdoll is destroyed, which is checked at the end
        // of the round.
        Ref<LunsaRagdoll> ragdoll = Ball->LastRagdoll;
        Ball->Kill();
        EXPECT_EQ(Ball->LastRagdoll, ragdoll) << "she can fall off only once";
        // At 100 a second she flies on at 300 and the ball bounces back at -100.
        EXPECT_NEAR(ragdoll->BodyTorso->Velocity().x, 300, 1);
        EXPECT_NEAR(Ball->SoftBody->Velocity().x, -100, 1);
        // Moved well away, so that reviving where she lies differs from reviving where the ball
        // died.
        ragdoll->Node().SetPosition(Vector2(x, 50));
        Ball->Recover();
        // A second call must change nothing.
        Ball->Recover();
        EXPECT_LT(glm::distance(Ball->Position(), {x, 50}), 1);
        EXPECT_TRUE(Ball->Lunsa->Node().IsActive());
        Wait(0.1f);
        EXPECT_FALSE(ragdoll);
    }
}

TEST_F(VaziTest, AnEventMayTurnGravityRound) {
    PlayEvent({Data::Event::Mutators::AntiGravity});
    // SetUp started the ball before there was an event, so it has to start again to take it in.
    Ball->Init(nullptr);
    Wait(1);
    EXPECT_GT(Ball->Position().y, 100);
    Ball->Kill();
    // She falls the same way as the ball, upwards.
    EXPECT_LT(Ball->LastRagdoll->BodyTorso->GravityScale(), 0);
}

TEST_F(VaziTest, ARunStartsCleanWhateverTheModifiersDo) {
    int errors = Log::ErrorCount();
    // The copy is made under an inactive parent, so its modifiers can be switched off before
    // anything in it wakes.
    SceneObject* sleeping = SceneObject::Create("Sleeping");
    sleeping->SetActive(false);
    Ball = Clone(Scenes::Template("vazi"), sleeping)->Get<Vazi>();
    Ball->Node().Find("Modifiers")->SetActive(false);  // they never wake
    sleeping->SetActive(true);
    Ball->Init(nullptr);
    auto material = Ball->CurrentMaterial();
    Ball->ActivateEffect(std::make_shared<FireEffect>(5.f, EffectType::Fire));
    Ball->CommandKick = Ball->CommandSweatPack = true;
    // The second start has to clear the effect and both commands that were just set.
    Ball->Init(nullptr);
    EXPECT_EQ(Log::ErrorCount(), errors);
    EXPECT_EQ(Ball->CurrentColor(), White);
    EXPECT_TRUE(Ball->EffectList().empty());
    EXPECT_FALSE(Ball->CommandKick || Ball->CommandSweatPack);
    EXPECT_EQ(Ball->Rigidbody->Node().Layer(), Layers::Find("Vazi"));
    EXPECT_NE(Ball->CurrentMaterial(), material);
    EXPECT_TRUE(Ball->CurrentMaterial()->MainTexture()) << "the skin shows on the new material";
}
