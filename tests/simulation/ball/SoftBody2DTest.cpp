#include "simulation/ball/SoftBody2D.h"

#include "simulation/PlayedBall.h"

namespace {
class SoftBody2DTest : public PlayedBall {
protected:
    std::vector<Rigidbody*> Ring() const { return Ball->SoftBody->CollidersRoot->GetAllInChildren<Rigidbody>(); }
    const std::vector<Vector3>& Vertices() const { return Ball->Mesh->Mesh->Vertices; }
};
}  // namespace

TEST_F(SoftBody2DTest, MeshFollowsTheRing) {
    Physics::SetGravity({0, 0});
    SoftBody2D& body = *Ball->SoftBody;
    Wait(0.5f);
    std::vector<Vector3> atRest = Vertices();
    auto shift = [&](float radius) {
        for (size_t i = 0; i < atRest.size(); ++i)
            if (std::abs(glm::length(Vector2(atRest[i])) - radius) < 0.5f) return Vector2(Vertices()[i] - atRest[i]);
        return Vector2(-99, -99);
    };
    body.VolumeConservation.Active = false;
    for (Rigidbody* part : Ring()) part->Node().MoveInWorld({3, 1});
    body.OnPhysicsStep();
    EXPECT_LT(glm::distance(shift(23), {3, 1}), 0.05f);
    EXPECT_LT(glm::distance(body.EvaluatePoint({23, 0}) - body.Position(), {26, 1}), 0.05f);
    EXPECT_LT(glm::distance(body.EvaluatePoint({11.5f, 0}) - body.Position(), {13, 0.5f}), 0.05f);
}

TEST_F(SoftBody2DTest, FallFlattensItAndItRecovers) {
    AddGround({0, -273}, {2000, 100});
    float area = Ball->SoftBody->Area(), flattest = 1;
    for (int frame = 0; frame < 120; ++frame) {
        Loop::Frames(1);
        Vector2 low(1e9f), high(-1e9f);
        for (Rigidbody* part : Ring()) low = glm::min(low, part->Position()), high = glm::max(high, part->Position());
        flattest = std::min(flattest, (high.y - low.y) / (high.x - low.x));
    }
    EXPECT_LT(flattest, 0.93f);
    Wait(1);
    EXPECT_NEAR(Ball->SoftBody->Area() / area, 1, 0.1f);
}

TEST_F(SoftBody2DTest, NoBumpPushesItThroughGround) {
    AddGround({0, -73}, {4000, 100});
    for (float x : {-600.f, 600.f}) AddGround({x, 0}, {40, 4000});
    Ball->Lifetime->CanEnd = false;
    SeededRandom random(7);
    for (int bump = 0; bump < 1200; ++bump) {
        Wait(0.5f);
        Ball->SoftBody->SetVelocity({random.Range(-700, 700), random.Range(-700, 300)});
        for (Rigidbody* part : Ring()) ASSERT_GT(part->Position().y, -23) << bump;
    }
}
