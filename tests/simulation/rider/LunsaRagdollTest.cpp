/*
 * Tests what becomes of the rider once the ball is killed: her kicks, the end of the ride, a
 * shock, her collision layers and the way out of the ground. The tests get their ragdoll from
 * Fall() and then set or read its state directly. Where a test lets her fall again,
 * Ball->Recover() comes first, so that the next kill meets a living ball.
 */
#include "simulation/rider/LunsaRagdoll.h"

#include "presentation/animation/SpriteAnimation.h"
#include "simulation/PlayedBall.h"

namespace {
class LunsaRagdollTest : public PlayedBall {
protected:
    LunsaRagdoll* Fall() {
        Ball->Kill();
        Loop::Frames(1);
        return Ball->LastRagdoll;
    }
    static bool IsWhollyOn(const LunsaRagdoll& ragdoll, std::string_view layer) {
        // One collider left on another layer makes this false, while a ragdoll without colliders
        // would pass.
        return std::ranges::all_of(ragdoll.Node().GetAllInChildren<Collider>(),
                                   [&](Collider* collider) { return collider->Node().Layer() == Layers::Find(layer); });
    }
};
}  // namespace

TEST_F(LunsaRagdollTest, KicksGoWhereSheAimsAndRunOut) {
    Physics::SetGravity({0, 0});
    for (int allowed : {3, 6}) {
        if (allowed == 6) PlayEvent({Data::Event::Mutators::ReBoot});
        Ball->CommandDirection = {0, 1};
        Ball->CommandKick = true;
        LunsaRagdoll* ragdoll = Fall();
        for (int left = allowed; left > 0; --left) {
            // Kicks come half a second apart. Without gravity, kicks that added up would give
            // twice KickForce the second time, so the check also says that a kick replaces the
            // velocity.
            EXPECT_NEAR(WaitUntil([&] { return ragdoll->KickCountLeft() < left; }, 2), 0.5f, 0.04f);
            EXPECT_LT(glm::distance(ragdoll->BodyTorso->Velocity(), {0, ragdoll->KickForce}), 1);
        }
        // Time enough for two more kicks, which would take the count below zero.
        Wait(1);
        EXPECT_EQ(ragdoll->KickCountLeft(), 0);
        Ball->Recover();
    }
}

TEST_F(LunsaRagdollTest, TheRideEndsWhenSheRestsOrComesNoFurther) {
    Physics::SetGravity({0, 0});
    struct {
        float Speed;
        bool HasKicks;
        // The 12 in the last row is also the limit of the wait below: flying forwards, she is
        // still on her way when the test stops looking.
        float Seconds;
    } cases[] = {{0, true, 5}, {0, false, 1}, {-200, true, 8}, {-200, false, 5}, {200, false, 12}};
    for (auto [speed, hasKicks, seconds] : cases) {
        BaseMode* mode = ChooseMode();
        Ball->SetStartingPosition({0, 0});
        LunsaRagdoll* ragdoll = Fall();
        // The bool becomes a count of 1 or 0, and Init() runs again because the ragdoll already
        // exists by now.
        ragdoll->KickCount = hasKicks;
        ragdoll->Init();
        ragdoll->SetVelocity({speed, 0});
        EXPECT_NEAR(WaitUntil([&] { return mode->HasFailed(); }, 12), seconds, 0.1f) << speed << " " << hasKicks;
        Ball->Recover();
    }
}

TEST_F(LunsaRagdollTest, AShockHoldsHerAndThrowsHerOn) {
    LunsaRagdoll* ragdoll = Fall();
    // A kick has to be possible first, or its refusal below would say nothing about the shock.
    WaitUntil([&] { return ragdoll->CanKick(); }, 1);
    ragdoll->StartElectrifiedEffect({-300, 0});
    ragdoll->ApplyKickEffect(0);
    EXPECT_EQ(ragdoll->KickCountLeft(), ragdoll->KickCount) << "it would be lost";
    Loop::Frames(1);
    Vector2 place = ragdoll->Node().Position();
    EXPECT_TRUE(ragdoll->ElectricReaction->Node().IsActive());
    EXPECT_NEAR(WaitUntil([&] { return !ragdoll->BodyTorso->IsFrozen(); }, 1), 0.5f, 0.04f);
    EXPECT_EQ(ragdoll->Node().Position(), place);
    EXPECT_EQ(ragdoll->BodyTorso->Velocity(), Vector2(-300, 0));
    EXPECT_FALSE(ragdoll->ElectricReaction->Node().IsActive());
}

TEST_F(LunsaRagdollTest, BornInABarrierShePassesItAndAGhostsNeverCounts) {
    Physics::SetGravity({0, 0});
    auto* barrier = Add<BoxCollider>();
    barrier->SetSize({100, 100});
    barrier->Node().SetLayer(26);
    Ball->SetLayers(Layers::Find("VaziGhostPowerup"), Layers::Find("SoftColliderGhostPowerup"));
    LunsaRagdoll* ragdoll = Fall();
    EXPECT_TRUE(IsWhollyOn(*ragdoll, "LunsaRagdollGhostReplay"));
    // Half a second is enough to bring her from the ghost's layer to her own; in a replay the same
    // wait must change nothing.
    Wait(0.5f);
    EXPECT_TRUE(IsWhollyOn(*ragdoll, "LunsaRagdoll"));

    Ball->Recover();
    Ball->IsGhostReplay = true;
    ragdoll = Fall();
    Wait(0.5f);
    EXPECT_TRUE(IsWhollyOn(*ragdoll, "LunsaRagdollGhostReplay"));
}

// Her seat is in the ground when she rides below, and the ball is larger than she is.
TEST_F(LunsaRagdollTest, NeitherSheNorTheBallStaysInTheGround) {
    auto* ground = Add<PolygonCollider>();
    ground->SetPoints({{-4000, -23}, {-4000, -300}, {4000, -300}, {4000, -23}});
    ground->Node().SetLayer(Layers::Find("Terrain"));
    auto lowest = [](const SceneObject& object) {
        // Starting at 0 means that only bodies below the origin count. The ground's top is at -23,
        // so -25 lets her sink by 2, while -20 keeps the ball's bodies 3 above it.
        float y = 0;
        for (Rigidbody* body : object.GetAllInChildren<Rigidbody>()) y = std::min(y, body->Position().y);
        return y;
    };
    for (float angle : {-90.f, -60.f, -135.f, 0.f}) {
        Ball->Lunsa->SetAngle(angle);
        Loop::Frames(1);
        LunsaRagdoll* ragdoll = Fall();
        Wait(2);
        EXPECT_GT(lowest(ragdoll->Node()), -25) << angle;
        Ball->Recover();
        Wait(1);
        EXPECT_GT(lowest(Ball->Node()), -20) << angle;
        // Getting out of the ground must not throw the ball up.
        EXPECT_LT(Ball->Position().y, 60) << angle;
        Wait(1);
    }
}
