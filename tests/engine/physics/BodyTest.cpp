/*
 * Checks the movement of rigid bodies: speed, gravity, mass, sleep, freezing, drawing between
 * steps, and what happens when their nodes are moved or switched off. Each test builds a small
 * scene with the fixture's helpers, runs a number of steps and compares places or the counts of
 * contact events that Ear has collected. A place can be set through the body or through its scene
 * object, and both ways have to agree. Expected distances rest on 60 steps to a second.
 */
#include "engine/core/SceneObjectAccess.h"
#include "engine/physics/PhysicsScene.h"

using namespace engine;

namespace {
class BodyTest : public PhysicsTest {};
}  // namespace

TEST_F(BodyTest, CoversTheWayOfItsSpeed) {
    for (float speed : {500.f, 1000.f}) {
        Rigidbody& ball = Ball("ball", {0, 0});
        ball.SetGravityScale(0);
        ball.SetVelocity({speed, 0});
        Steps(60);
        // Sixty steps are one second, so the distance equals the speed, within one percent.
        EXPECT_NEAR(ball.Node().Position().x, speed, speed / 100);
    }
}

TEST_F(BodyTest, FallsRestsAndFallsAgainWhenPlacedInTheAir) {
    Rigidbody& ball = Ball("ball", {0, 50});
    Box("floor", {0, -10}, {200, 20});
    Steps(240);
    // The floor's top is at -10 + 20 / 2 = 0, so the ball rests with its centre one radius, 5,
    // above it.
    EXPECT_NEAR(ball.Position().y, 5, 0.5);
    EXPECT_EQ(Ear::Count("ball", "begin"), 1);
    // In each step of the contact both sides hear one event; the ball's begin stands against the
    // floor's, which is the 1 on the right.
    EXPECT_EQ(Ear::Count("ball", "stay") + Ear::Count("ball", "begin"), Ear::Count("floor", "stay") + 1);
    EXPECT_GT(Ear::Count("ball", "stay"), 150);  // also asleep

    // The ball has fallen asleep, so either way of placing it has to wake it. The 120 steps at the
    // end let it come to rest again before the second way is tried.
    for (bool byNode : {true, false}) {
        if (byNode)
            ball.Node().SetPosition(Vector2(0, 60));
        else
            ball.SetPosition({0, 60});
        EXPECT_EQ(ball.Position().y, 60);
        Steps(30);
        EXPECT_LT(ball.Position().y, 30);
        Steps(120);
    }
}

TEST_F(BodyTest, FallsWhenItIsLetGoHoweverLongItHasHung) {
    Rigidbody &weightless = Ball("weightless", {0, 0}), &frozen = Ball("frozen", {50, 0});
    weightless.SetGravityScale(0);
    frozen.SetFrozen(true);
    Steps(120);  // both sleep by now
    // Changing the gravity scale or the freezing has to wake a sleeping body, or it would go on
    // hanging.
    weightless.SetGravityScale(1);
    frozen.SetFrozen(false);
    Steps(30);
    EXPECT_LT(weightless.Position().y, -30);
    EXPECT_LT(frozen.Position().y, -30);
}

TEST_F(BodyTest, ImpulsesDivideByTheMass) {
    Rigidbody& ball = Ball("ball", {0, 0}, 10);
    ball.SetGravityScale(0);
    ball.SetMass(4);
    ball.AddImpulse({40, 0});
    // The impulse divided by the mass: 40 / 4 = 10.
    EXPECT_EQ(ball.Velocity().x, 10);
    ball.SetRotation(90);
    // After a turn of 90 degrees the body's own x axis points up, so the impulse adds to y.
    ball.AddLocalImpulse({40, 0});
    EXPECT_NEAR(ball.Velocity().y, 10, 1e-4);

    ball.Get<Collider>()->SetDensity(2);
    ball.SetAutoMass(true);
    // Density times area with the radius 10: 2 * Pi * 100. Half the scale below leaves a quarter
    // of the area, 50 * Pi, and the mass must not get lost while the object is inactive.
    EXPECT_NEAR(ball.Mass(), 200 * Pi, 0.1);
    ball.Node().SetLocalScale(0.5f);
    for (bool isActive : {true, false}) {
        ball.Node().SetActive(isActive);
        EXPECT_NEAR(ball.Mass(), 50 * Pi, 0.1);
    }
    ball.Get<Collider>()->SetTrigger(true);
    // A trigger adds no mass, so the body falls back to 1.
    EXPECT_EQ(ball.Mass(), 1);
}

TEST_F(BodyTest, MovesSweepOnceAndKeepTheSpeed) {
    Rigidbody& body = Ball("body", {0, 0});
    body.SetGravityScale(0);
    body.SetVelocity({0, 60});
    // The move covers the whole way in one step, during which the body's own speed adds nothing.
    // The speed is kept and acts again in the next step: 60 / 60 = 1.
    body.Move({300, 0});
    Steps(1);
    EXPECT_NEAR(body.Position().x, 300, 0.01);
    EXPECT_NEAR(body.Position().y, 0, 0.01);
    EXPECT_EQ(body.Velocity(), Vector2(0, 60));
    Steps(1);
    EXPECT_NEAR(body.Position().y, 1, 0.01);

    // Two calls between two steps add up.
    body.SetType(BodyType::Kinematic);
    body.SetVelocity({0, 0});
    body.SetPosition({0, 0});
    for (int i = 0; i < 2; ++i) body.Move(body.Position() + Vector2(0, -3));
    Steps(1);
    // Two moves of -3 have to end at -6; if the later one replaced the earlier, it would be -3.
    EXPECT_EQ(body.Node().Position(), Vector2(0, -6));
}

TEST_F(BodyTest, HoldsStillWhileFrozen) {
    Rigidbody& body = Ball("body", {0, 100}, 8);
    Box("zone", {0, 100}, {40, 40}, true);
    Rigidbody& weight = Ball("weight", {0, 80}, 5);
    weight.Node().Add<SpringJoint>([&](SpringJoint& spring) {
        // The spring hangs a moving weight on the body, which would drag it away if freezing
        // didn't hold.
        spring.SetConnectedBody(&body);
        spring.SetFrequency(5);
        spring.SetDamping(0.1f);
        spring.SetConnectedAnchor({0, -20});
    });
    Steps(1);
    Vector2 place = body.Position();
    body.SetFrozen(true);
    for (int i = 0; i < 600; ++i) {
        // Freezing again in every step must change nothing, and a speed set meanwhile must neither
        // move the body nor wait for its release.
        body.SetFrozen(true);
        body.SetVelocity({100, 100});
        Steps(1);
        ASSERT_LT(glm::distance(body.Position(), place), 0.001f);
    }
    EXPECT_EQ(body.Mass(), 1);
    EXPECT_EQ(body.GravityScale(), 1);
    // The body entered the zone in the step before it froze; freezing must not end that contact or
    // begin it anew.
    EXPECT_EQ(Ear::Count("body", "exit"), 0);
    EXPECT_EQ(Ear::Count("body", "enter"), 1);
    // The weight still swings, so only the frozen end of the spring stands still.
    EXPECT_NE(weight.Position().y, 80);
    body.SetFrozen(false);
    EXPECT_EQ(body.Velocity(), Vector2(0, 0));
    Steps(30);
    EXPECT_LT(body.Position().y, 90);
}

TEST_F(BodyTest, UnsimulatedBodiesWaitWhereverTheyArePut) {
    Rigidbody& ball = Ball("ball", {0, 0});
    Box("zone", {0, 0}, {40, 40}, true);
    Steps(1);
    ball.SetSimulated(false);
    Steps(30);
    // Leaving the simulation ends the contact with the zone, although the ball hasn't moved.
    EXPECT_EQ(Ear::Count("zone", "exit"), 1);
    EXPECT_FALSE(Physics::OverlapCircle(ball.Position(), 1, LayerMask{2}));
    ball.Node().SetPosition(Vector2(0, 100));
    Steps(30);
    // Gravity doesn't act on the waiting ball, and the place given to its node is where the fall
    // begins later.
    EXPECT_EQ(ball.Position(), Vector2(0, 100));
    ball.SetSimulated(true);
    Steps(30);
    EXPECT_LT(ball.Position().y, 80);
}

TEST_F(BodyTest, IsDrawnBetweenStepsButNotOnItsWayToANewPlace) {
    Rigidbody& ball = Ball("ball", {0, 0});
    ball.SetGravityScale(0);
    ball.SetSmooth(true);
    ball.SetVelocity({400, 0});
    // The last column of the matrix holds the translation.
    auto drawn = [&] { return ball.Node().DrawnMatrix()[3].x; };
    // At a tenth of the speed of time most frames contain no physics step. The drawn place still
    // has to advance evenly, by 400 / 60 / 10 = 0.67 a frame.
    Time::SetScale(0.1f);
    Steps(20);
    for (int i = 0; i < 60; ++i) {
        float before = drawn();
        Steps(1);
        EXPECT_NEAR(drawn() - before, 400 / 600.f, 0.05);
    }
    // A placed body is drawn at its new place at once instead of sliding over the 100 units
    // between.
    ball.Node().SetPosition(ball.Position() + Vector2(100, 0));
    Steps(1);
    EXPECT_NEAR(drawn(), ball.Position().x, 0.01);
}

TEST_F(BodyTest, BodiesBelowOthersStayWhereTheyAre) {
    Rigidbody& upper = Ball("upper", {0, 0});
    upper.SetGravityScale(0);
    upper.SetVelocity({60, 0});
    SceneObject& lower = Object(
        "lower", {0, 50},
        [](SceneObject& object) {
            object.Add<Rigidbody>([](Rigidbody& body) { body.SetGravityScale(0); });
            object.Add<CircleCollider>();
        },
        &upper.Node());
    SceneObject& picture = *SceneObject::Create("picture", &upper.Node());
    Steps(60);
    // A child without a body follows its parent, while the one with a body of its own keeps its
    // place in the world.
    EXPECT_NEAR(picture.Position().x, 60, 0.1);
    EXPECT_EQ(lower.Position(), Vector2(0, 50));

    // But what the game moves takes them along.
    upper.Node().SetPosition(Vector2(100, 100));
    Steps(1);
    // The upper body goes from about (60, 0) to (100, 100), and this difference of (40, 100) is
    // added to the lower one's (0, 50).
    EXPECT_NEAR(lower.Position().x, 40, 0.1);
    EXPECT_NEAR(lower.Position().y, 150, 0.1);
}

TEST_F(BodyTest, LeavesAndReturnsWithItsObject) {
    Rigidbody& ball = Ball("ball", {0, 0});
    ball.SetGravityScale(0);
    Box("zone", {0, 0}, {20, 20}, true);
    ball.Node().SetActive(false);
    Steps(2);
    EXPECT_FALSE(Physics::OverlapCircle({0, 0}, 1, LayerMask{2}));
    EXPECT_EQ(Ear::Count("zone", "enter"), 0);
    // A pooled object is made active at its old place and put to the new one: nothing is felt there.
    ball.Node().SetActive(true);
    // An impulse given between the activation and the placing must survive: from 500 at speed 60,
    // one second leads to 560.
    ball.AddImpulse({60, 0});
    ball.Node().SetPosition(Vector2(500, 0));
    Steps(60);
    EXPECT_EQ(Ear::Count("zone", "enter"), 0);
    EXPECT_NEAR(ball.Position().x, 560, 0.5);
}

TEST_F(BodyTest, RefusesNumbersThatAreNotFinite) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN(), infinity = std::numeric_limits<float>::infinity();
    Rigidbody& ball = Ball("ball", {0, 0});
    ball.SetGravityScale(0);
    // Each of these calls must leave the old value alone, since a single NaN would spread through
    // all later results of the body.
    ball.SetVelocity({nan, 0});
    ball.SetPosition({infinity, 0});
    ball.AddImpulse({0, nan});
    ball.SetMass(infinity);
    ball.Move({nan, nan});
    ball.Get<CircleCollider>()->SetRadius(nan);
    ball.Node().SetPosition(Vector2(nan, 0));
    Steps(2);
    EXPECT_EQ(ball.Position(), Vector2(0, 0));
    EXPECT_EQ(ball.Velocity(), Vector2(0, 0));
}

TEST_F(BodyTest, ShapesTakeTheScaleOfTheirObjects) {
    SceneObject& root = *SceneObject::Create("root");
    root.SetLocalScale(Vector3(-2, 1, 1));
    // The parent's scale of -2 mirrors and stretches the triangle to (0, 0), (0, 20), (-40, 0). At
    // x = -35 its slope is 2.5 high, so y = 1 is inside and y = 10 is not.
    SceneObject& ramp = Ground("ramp", {{0, 0}, {0, 20}, {20, 0}});
    ramp.SetParent(&root, Placement::KeepLocal);
    EXPECT_TRUE(Physics::ColliderAt({-35, 1}));
    EXPECT_TRUE(Physics::ColliderAt({-2, 18}));
    EXPECT_FALSE(Physics::ColliderAt({10, 5}));
    EXPECT_FALSE(Physics::ColliderAt({-35, 10}));
    // A scale of zero leaves no area, so there must be nothing to find.
    ramp.SetLocalScale(0);
    EXPECT_FALSE(Physics::OverlapCircle({0, 0}, 100));
}
