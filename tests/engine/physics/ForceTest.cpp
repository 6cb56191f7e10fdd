/*
 * Drives joints and effectors through simulated steps and compares where the bodies end up with
 * values worked out by hand. Each test builds its bodies with the helpers of PhysicsTest, moves
 * time on with Steps, then reads position, rotation or velocity back. Sixty steps make one second,
 * and several of the expected numbers rest on that. A test that runs a second round in the same
 * scene destroys the body of the first round before it.
 */
#include "engine/physics/Effectors.h"
#include "engine/physics/PhysicsScene.h"

using namespace engine;

namespace {
class ForceTest : public PhysicsTest {
protected:
    // A board that hangs on a hinge of its own, at one end.
    static HingeJoint& Board(float angle, float swing) {
        SceneObject& board = Object("board", {0, 0}, [&](SceneObject& object) {
            object.SetRotation(angle);
            object.Add<Rigidbody>([](Rigidbody& body) { body.SetGravityScale(0); });
            object.Add<BoxCollider>([](BoxCollider& box) { box.SetSize({10, 60}), box.SetOffset({0, 30}); });
            object.Add<HingeJoint>([&](HingeJoint& hinge) {
                // Limits run against the node's rotation and count from rotation zero. A board at
                // 30 with a swing of 90 may turn from -60 to 120, which as limits is -120 to 60.
                hinge.SetLowerLimit(-angle - swing);
                hinge.SetUpperLimit(-angle + swing);
            });
        });
        return *board.Get<HingeJoint>();
    }
};
}  // namespace

TEST_F(ForceTest, HingesSwingEitherWayWithinTheirLimits) {
    for (float speed : {300.f, -300.f}) {
        HingeJoint& hinge = Board(30, 90);
        EXPECT_EQ(hinge.LowerLimit(), -120);
        EXPECT_EQ(hinge.UpperLimit(), 60);
        float farthest = 0;
        for (int i = 0; i < 60; ++i) {
            // Set anew before each step, so the board keeps pressing against its limit instead of
            // coming to rest short of it.
            hinge.Body()->SetAngularVelocity(speed);
            Steps(1);
            // The remainder brings the turn into -180 to 180, so a rotation given as 330 or as -30
            // both count as -60 from the start. Keeping the largest also catches a board that
            // passes its limit and comes back.
            farthest = std::max(farthest, std::abs(std::remainder(hinge.Node().Rotation() - 30, 360.f)));
        }
        EXPECT_NEAR(farthest, 90, 8);
        EXPECT_NEAR(std::remainder(hinge.Node().Rotation() - 30, 360.f), speed > 0 ? 90 : -90, 8);
        EXPECT_LT(glm::length(hinge.Node().Position()), 1);
        Destroy(&hinge.Node());
    }
}

TEST_F(ForceTest, JointsRestWithTheirOtherBodyAndGoWithIt) {
    Rigidbody& anchor = Ball("anchor", {0, 100});
    anchor.SetType(BodyType::Kinematic);
    Rigidbody& weight = Ball("weight", {0, 80});
    DistanceLimit& rope = *weight.Node().Add<DistanceLimit>();
    rope.SetConnectedBody(&anchor);
    rope.SetDistance(40);
    Steps(180);
    EXPECT_NEAR(weight.Position().y, 60, 1);
    // With the anchor inactive the rope must let go. Half a second of free fall at 300 is about 37
    // units, well past the 50 checked below.
    anchor.Node().SetActive(false);
    Steps(30);
    EXPECT_LT(weight.Position().y, 50);
    anchor.Node().SetActive(true);
    Steps(240);
    EXPECT_NEAR(weight.Position().y, 60, 1);
    Destroy(&anchor.Node());
    Steps(30);
    EXPECT_LT(weight.Position().y, 50);
}

TEST_F(ForceTest, ASpringWithoutLengthComesToRestOnItsPoint) {
    Rigidbody& center = Ball("center", {0, 0});
    center.SetType(BodyType::Kinematic);
    // At 200 the spring would swing more than three times within one step of 1/60 s, so this round
    // checks that a spring far too stiff for the step still settles.
    for (float frequency : {5.f, 200.f}) {
        Rigidbody& ball = Ball("ball", {3, 0});
        ball.SetGravityScale(0);
        ball.SetVelocity({0, 100});  // enough to circle for ever when only the stretch is damped
        SpringJoint& spring = *ball.Node().Add<SpringJoint>();
        spring.SetConnectedBody(&center);
        spring.SetFrequency(frequency);
        spring.SetDamping(0.5f);
        Steps(120);
        EXPECT_LT(glm::length(ball.Position()), 0.01f);
        EXPECT_EQ(Ear::Count("ball", "begin"), 0);  // tied bodies don't collide
        Destroy(&ball.Node());
    }
}

TEST_F(ForceTest, FixedJointsHoldPlaceAndAngle) {
    Rigidbody& wall = Ball("wall", {0, 0});
    wall.SetType(BodyType::Kinematic);
    Rigidbody& shelf = Ball("shelf", {50, 0}, 10);
    shelf.SetRotation(20);
    shelf.Node().Add<FixedJoint>()->SetConnectedBody(&wall);
    Steps(120);
    EXPECT_LT(glm::distance(shelf.Position(), {50, 0}), 1);
    EXPECT_NEAR(shelf.Rotation(), 20, 1);
}

TEST_F(ForceTest, ABallHalfAsDenseAsTheWaterFloatsHalfIn) {
    SceneObject& pool = Box("pool", {0, -100}, {1000, 200}, true);
    BuoyancyEffector& water = *pool.Add<BuoyancyEffector>();
    water.Density = 2;
    water.LinearDrag = water.AngularDrag = 0;
    // Counted from the pool's centre at -100, so the surface lies at y = 0, the top of the box.
    water.SurfaceLevel = 100;
    Rigidbody& ball = Ball("ball", {0, 8}, 10);
    ball.SetAutoMass(true);
    ball.SetCanSleep(false);
    float highest = 0;
    for (int i = 0; i < 1200; ++i) {
        Steps(1);
        if (i > 600) highest = std::max(highest, ball.Position().y);
    }
    // Without drag the ball bobs on, but it must not gain height over its start at 8.
    EXPECT_LE(highest, 8.1f);
    water.LinearDrag = 5;
    Steps(600);
    EXPECT_NEAR(ball.Position().y, 0, 0.1);

    // At rest, it still rises with the water.
    ball.SetCanSleep(true);
    Steps(120);
    water.Density = 4;
    Steps(240);
    // At a quarter of the water's density a quarter of the circle stays under, which puts the
    // centre about 4 above the surface.
    EXPECT_GT(ball.Position().y, 3);
}

TEST_F(ForceTest, WindPushesEachBodyOnceAndByItsMass) {
    SceneObject& zone = Box("zone", {0, 0}, {200, 200}, true);
    zone.Add<CircleCollider>([](CircleCollider& circle) { circle.SetRadius(100), circle.SetTrigger(true); });
    zone.SetRotation(90);
    AreaEffector& wind = *zone.Add<AreaEffector>();
    // Direction 90 on a zone turned by 90 points left, and the negative force turns that to the
    // right, hence the positive x below.
    wind.Force = -60;
    wind.Direction = 90;
    Rigidbody &heavy = Ball("heavy", {0, 0}), &light = Ball("light", {0, 50});
    heavy.SetMass(60);
    light.SetMass(0.5f);
    for (Rigidbody* ball : {&heavy, &light}) ball->SetGravityScale(0);
    Steps(1);
    EXPECT_EQ(heavy.Velocity(), Vector2(0, 0));  // it is felt from the next step on
    Steps(1);
    for (Rigidbody* ball : {&heavy, &light}) {
        // One step at 60 adds 60 / 60 = 1 whatever the mass. A push for each of the zone's two
        // colliders would give 2.
        EXPECT_NEAR(ball->Velocity().x, 1, 1e-3);
        EXPECT_NEAR(ball->Velocity().y, 0, 1e-3);
    }
}
