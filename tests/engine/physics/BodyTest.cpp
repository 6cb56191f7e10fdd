#include "engine/physics/PhysicsScene.h"

using namespace engine;

TEST_F(PhysicsTest, CoversTheWayOfItsSpeed) {
    for (float speed : {500.f, 1000.f}) {
        Rigidbody& ball = Ball("ball", {0, 0});
        ball.SetGravityScale(0);
        ball.SetVelocity({speed, 0});
        Steps(60);
        EXPECT_NEAR(ball.Node().Position().x, speed, speed / 100);
    }
}

TEST_F(PhysicsTest, FallsAndComesToRestOnTheFloor) {
    Rigidbody& ball = Ball("ball", {0, 50});
    Box("floor", {0, -10}, {200, 20});
    Steps(120);
    EXPECT_NEAR(ball.Position().y, 5, 0.5);
    EXPECT_EQ(Ear::Count("ball", "begin"), 1);
    EXPECT_EQ(Ear::Count("floor", "begin"), 1);
}
