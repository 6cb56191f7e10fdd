/*
 * Tests the soft ball through the ring of bodies that carries its shape. One test moves the ring
 * by hand and compares the mesh and the evaluated points with their places at rest. The others let
 * the ball fall or throw it about and look at the ring's extent, its area and its height over the
 * ground.
 */
#include "simulation/ball/SoftBody2D.h"

#include "simulation/PlayedBall.h"

namespace {
class SoftBody2DTest : public PlayedBall {
protected:
    std::vector<Rigidbody*> Ring() const { return Ball->SoftBody->CollidersRoot->GetAllInChildren<Rigidbody>(); }
    const std::vector<Vector3>& Vertices() const { return Ball->Mesh->Mesh->Vertices; }
};
}  // namespace

TEST_F(SoftBody2DTest, MeshAndRimFollowTheRing) {
    Physics::SetGravity({0, 0});
    SoftBody2D& body = *Ball->SoftBody;
    // A copy, because Vertices() refers to the live mesh that changes below.
    const std::vector<Vector3> atRest = Vertices();
    auto vertexShift = [&](float x) {
        auto vertex =
            std::ranges::find_if(atRest, [&](Vector3 place) { return glm::distance(Vector2(place), {x, 0}) < 0.01f; });
        return Vector2(Vertices().at(size_t(vertex - atRest.begin())) - *vertex);
    };
    // How far a point of the rim has moved against the ball itself: the ball's position and the
    // point's own place are taken off.
    auto pointShift = [&](float x) { return body.EvaluatePoint({x, 0}) - body.Position() - Vector2(x, 0); };
    Wait(0.5f);
    for (size_t i = 0; i < atRest.size(); ++i) ASSERT_LT(glm::distance(Vertices()[i], atRest[i]), 0.01f);

    // Otherwise it could act on the ring as well and blur the numbers.
    body.VolumeConservation.Active = false;
    for (Rigidbody* part : Ring()) part->Node().MoveInWorld({3, 1});
    // Called directly, so that the mesh follows the moved ring without time passing.
    body.OnPhysicsStep();
    // The rim at 23 takes the whole shift of (3, 1), a point halfway in takes (1.5, 0.5) and the
    // centre stays.
    for (float share : {1.f, 0.5f, 0.f}) {
        EXPECT_LT(glm::distance(vertexShift(23 * share), Vector2(3, 1) * share), 0.02f) << share;
        EXPECT_LT(glm::distance(pointShift(23 * share), Vector2(3, 1) * share), 0.02f) << share;
    }

    // A single dent shows in the mesh, but hardly moves what sits on the rim.
    for (Rigidbody* part : Ring()) part->Node().MoveInWorld({-3, -1});
    // One body goes in by 4. The vertex there follows by half of it, 2, the evaluated point by a
    // sixteenth, 0.25.
    Ring()[0]->Node().MoveInWorld({-4, 0});
    body.OnPhysicsStep();
    EXPECT_NEAR(vertexShift(23).x, -2, 0.02f);
    EXPECT_NEAR(pointShift(23).x, -0.25f, 0.02f);
}

TEST_F(SoftBody2DTest, FallFlattensItAndItRecovers) {
    // The surface is at -223, so a ball with its rim at 23 falls 200 before it lands.
    AddGround({0, -273}, {2000, 100});
    float area = Ball->SoftBody->Area(), flattest = 1;
    for (int frame = 0; frame < 120; ++frame) {
        Loop::Frames(1);
        Vector2 low(1e9f), high(-1e9f);
        for (Rigidbody* part : Ring()) low = glm::min(low, part->Position()), high = glm::max(high, part->Position());
        // Height over width of the ring: 1 when round, less when pressed flat. The smallest of two
        // seconds is kept.
        flattest = std::min(flattest, (high.y - low.y) / (high.x - low.x));
    }
    EXPECT_LT(flattest, 0.93f);
    Wait(1);
    EXPECT_NEAR(Ball->SoftBody->Area() / area, 1, 0.1f);
}

TEST_F(SoftBody2DTest, NoBumpPushesItThroughGround) {
    AddGround({0, -73}, {4000, 100});
    // Walls that keep the ball over the ground between -580 and 580.
    for (float x : {-600.f, 600.f}) AddGround({x, 0}, {40, 4000});
    // 1200 bumps of half a second take ten minutes, far more than a lifetime lasts.
    Ball->Lifetime->CanEnd = false;
    SeededRandom random(7);
    for (int bump = 0; bump < 1200; ++bump) {
        Wait(0.5f);
        Ball->SoftBody->SetVelocity({random.Range(-700, 700), random.Range(-700, 300)});
        // -23 is the ground's surface, which no body's middle may reach.
        for (Rigidbody* part : Ring()) ASSERT_GT(part->Position().y, -23) << bump;
    }
}
