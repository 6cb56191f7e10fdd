/*
 * Sends a ball or a fallen rider into helpful hazards and checks the speed, animation, gravity and
 * sweat pack state that come out. The fixture places the hazard, Throw or ThrowRider sets
 * something moving, and frames run until a condition holds or a time has passed. Results are then
 * read from the bodies and from the hazard's own fields. Statistics add up over a whole test, so a
 * count checked at the end covers the rounds before it.
 */
#include "hazards/PlacedHazard.h"
#include "hazards/aids/Bumper.h"
#include "hazards/aids/Spring.h"
#include "hazards/aids/WindForceZone.h"
#include "presentation/animation/SpriteAnimation.h"

using Aids = PlacedHazard;

TEST_F(Aids, ThrowBallAndRiderAndGiveTheThrustBack) {
    Physics::SetGravity({0, 0});
    struct Case {
        const char* Kind;
        float Angle;
        Vector2 Way;
        float Speed;
    };
    const Case cases[] = {{"bumper", 0, {-1, 0}, 420}, {"spring", 90, {-1, 0}, 500}, {"cannon", 0, {0, 1}, 700}};
    for (bool isRider : {false, true})
        for (const Case& with : cases) {
            SCOPED_TRACE(fmt::format("{}, rider: {}", with.Kind, isRider));
            Ball->Init(nullptr);
            LevelObject* aid = Place(with.Kind, {200, 0}, {}, with.Angle);
            Rigidbody* body = Ball->Rigidbody;
            if (isRider) body = ThrowRider({0, -20}, {200, 0})->BodyTorso;
            if (!isRider) Throw({0, 0}, {200, 0});

            // A throw counts from 60% of the listed speed along Way. The bumper needs more than
            // 0.6 * 420 = 252 to the left, and the incoming 200 to the right gives -200, so merely
            // arriving is not enough.
            auto isThrown = [&] { return glm::dot(body->Velocity(), with.Way) > 0.6f * with.Speed; };
            EXPECT_LT(WaitUntil(isThrown, 2), 2);
            Loop::Frames(1);
            EXPECT_FALSE(Ball->CanUseSweatPack);
            Wait(1);
            EXPECT_TRUE(Ball->CanUseSweatPack);
            Remove(aid);
        }
    EXPECT_EQ(Counted(Data::Statistic::Stat::BoostPadUsed), 2);
}

TEST_F(Aids, BumperAndSpringAnswerAHitAndComeToRest) {
    auto* bumper = Place<Bumper>("bumper", {0, -70}, {{"BounceSpeed", 900}});
    // Gravity is left on in this test and the ball is not thrown; upward speed is the sign that
    // the bumper has answered.
    WaitUntil([&] { return Speed().y > 0; }, 2);
    EXPECT_GT(bumper->SpriteTransform->LocalScale().x, 1.1f);
    Wait(0.15f);
    EXPECT_GT(Speed().y, 700);
    EXPECT_TRUE(bumper->AnimHit->IsOn() && !bumper->AnimIdle->IsOn());
    Wait(0.5f);
    EXPECT_TRUE(bumper->AnimIdle->IsOn() && !bumper->AnimHit->IsOn());
    EXPECT_EQ(bumper->SpriteTransform->LocalScale().x, 1);

    auto* spring = Place<Spring>("spring", {1000, 0});
    Throw({1000, 100}, {0, -100});
    WaitUntil([&] { return Speed().y > 0; }, 2);
    EXPECT_TRUE(spring->AnimationBounce->IsActive() && !spring->AnimationIdle->IsActive());
    Wait(0.6f);
    EXPECT_TRUE(spring->AnimationIdle->IsActive() && !spring->AnimationBounce->IsActive());
}

TEST_F(Aids, ACannonLetsGoWhenItOrItsLoadIsRemoved) {
    LevelObject* cannon = Place("cannon", {0, 50});
    Loop::Frames(2);
    ASSERT_FALSE(Ball->CanUseSweatPack);
    // Removal itself must free the ball, so no frame runs before the check. When the load is
    // destroyed instead, the cannon gets one frame to notice.
    Remove(cannon);
    EXPECT_TRUE(Ball->CanUseSweatPack);

    LunsaRagdoll* rider = ThrowRider({1000, 0}, {0, 0});
    Place("cannon", {1000, 50});
    Loop::Frames(2);
    ASSERT_FALSE(Ball->CanUseSweatPack);
    Destroy(&rider->Node());
    Loop::Frames(1);
    EXPECT_TRUE(Ball->CanUseSweatPack);
}

TEST_F(Aids, WindBlowsAwayFromItsBlowerAndCountsEachEntry) {
    Physics::SetGravity({0, 0});
    auto* wind = Place<WindForceZone>("wind", {0, 1000});
    for (bool isFlipped : {false, true}) {
        float side = isFlipped ? -1 : 1;
        wind->Node().SetLocalScale({side, 1, 1});  // as its selector does
        wind->SetXAxis(isFlipped);
        Throw({0, 1000}, {0, 0});
        Wait(0.5f);
        EXPECT_NEAR(Speed().x, side * 135, 15);
        EXPECT_EQ(wind->WindBaseSprite->Node().Position().x, side * -240);
        // Leaves the zone, 1000 below it, for two frames, so that the next round is a new entry.
        // Two rounds then make the count of 2.
        Throw({0, 0}, {0, 0});
        Loop::Frames(2);
    }
    EXPECT_EQ(Counted(Data::Statistic::Stat::WindZoneHit), 2);
}

TEST_F(Aids, WindLeavesTheFallenRiderHerKicks) {
    Physics::SetGravity({0, 0});
    Place<WindForceZone>("wind", {0, 1000})->SetXAxis(true);
    LunsaRagdoll* rider = ThrowRider({-400, 1000}, {0, 0});
    WaitUntil([&] { return rider->CanKick(); }, 1);
    // The flipped wind blows to the left. Starting at x = -400, she passes 240 only if the kick to
    // the right outweighs it.
    rider->ApplyKickEffect(0);
    Wait(1.5f);
    EXPECT_GT(rider->Node().Position().x, 240) << "against the wind";
}

TEST_F(Aids, WindLaysOutItsClouds) {
    auto* wind = Place<WindForceZone>("wind", {0, 0});
    wind->MinSize = {1, 1};
    wind->WindSprite->Size.x = 10;
    struct Case {
        float Length, Overlap, Overflow;
        std::vector<float> Places;
    };
    // Clouds are 10 wide and start flush with the right end. Length 42 takes five at steps of 10 -
    // 2 = 8, since 4 * 8 + 10 = 42; length 28 spreads three at steps of 9. With an overflow of 5,
    // length 30 keeps steps of 8 and lets the fourth cloud stick out by 4. An overlap as wide as a
    // cloud leaves no step at all, so a single one stays at 25 - 5 = 20.
    const Case cases[] = {{42, 2, 0, {16, 8, 0, -8, -16}},
                          {28, 2, 0, {9, 0, -9}},
                          {30, 2, 5, {10, 2, -6, -14}},
                          {10, 2, 0, {0}},
                          {50, 10, 0, {20}}};
    for (const Case& with : cases) {
        wind->MaxOverlap = with.Overlap;
        wind->MaxOverflowFromCollision = with.Overflow;
        wind->SetSize({with.Length, 10});
        std::vector<float> places;
        for (SceneObject* cloud : wind->CloudsContainer->Children()) places.push_back(cloud->LocalPosition().x);
        EXPECT_EQ(places, with.Places) << with.Length;
        EXPECT_EQ(wind->Particles->StartLifetime.To, with.Length / wind->DefaultSize.x);
    }
}

TEST_F(Aids, ALiftGivesBackTheGravityOfTheRun) {
    for (bool isUpsideDown : {false, true}) {
        // The event comes before Init, so the ball starts its run with gravity reversed and -1 is
        // the value to restore. The lift must carry it up in both rounds.
        if (isUpsideDown) PlayEvent({Data::Event::Mutators::AntiGravity});
        Ball->Init(nullptr);
        float usual = isUpsideDown ? -1 : 1;
        LevelObject* lift = Place("lift", {0, 0});
        Throw({0, 0}, {0, 0});
        Wait(0.5f);
        EXPECT_GT(Speed().y, 130);
        Wait(1.2f);
        EXPECT_EQ(Ball->Rigidbody->GravityScale(), usual) << "out at the top";

        // Second way out: the lift vanishes while the ball is still inside. The scale is checked
        // on the soft body's single bodies too, as one left behind would pull against the others.
        Throw({0, 0}, {0, 0});
        Loop::Frames(2);
        Remove(lift);
        for (Rigidbody* body : Ball->SoftBody->CollidersRoot->GetAllInChildren<Rigidbody>())
            EXPECT_EQ(body->GravityScale(), usual) << "the lift has gone";
    }
}
