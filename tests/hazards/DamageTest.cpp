/*
 * Checks how hazards push and hurt, from the bare velocity rule up to collisions with a ball or
 * ragdoll. Make builds a minimal hazard with a box collider, TestBall supplies something to hit
 * and counts the hits, and a few frames let the two meet. Push and damage are separate settings,
 * so tests read velocity and hits independently. Scenes are cleared between cases, or an earlier
 * hazard would still be in the way.
 */
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "hazards/damage/CollisionHelper.h"
#include "hazards/damage/HurtZone.h"
#include "hazards/damage/HurtableObject.h"
#include "hazards/damage/MoverHelper.h"
#include "hazards/damage/Spikes.h"
#include "hazards/TestBall.h"

namespace {
class DamageTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }

    template <class T>
    static T& Make(Vector2 position, float BounceSpeed, float share) {
        SceneObject* object = SceneObject::Create("hazard");
        // Built while inactive and switched on last, so the hazard takes part only once its fields
        // and layers are filled in.
        object->SetActive(false);
        object->SetPosition(position);
        object->SetLayer(Layers::Find("Hazard"));
        auto* box = object->Add<BoxCollider>();
        // The overload of Set is chosen by T. A new kind of hazard needs its own overload here, or
        // Make does not compile for it.
        T& made = *object->Add<T>([&](T& hazard) { Set(hazard, *box, BounceSpeed, share); });
        made.AffectsLayers = LayerMask::Of({"Vazi", "SoftCollider", "LunsaRagdoll"});
        object->SetActive(true);
        return made;
    }

private:
    static void Set(Spikes& spikes, BoxCollider& box, float bounceSpeed, float share) {
        spikes.SpikeSprite = spikes.Node().Add<SpriteRenderer>();
        spikes.BaseSprite = SceneObject::Create("base", &spikes.Node())->Add<SpriteRenderer>();
        spikes.SpikeSprite->Size = {1, 20};
        spikes.HurtCollider = &box;
        spikes.BounceSpeed = bounceSpeed;
        spikes.LifetimeToRemove = share;
    }
    static void Set(HurtableObject& object, BoxCollider&, float bounceSpeed, float share) {
        // Takes the share first and the speed second, the reverse of this function's parameters.
        object.Hurtable = {share, bounceSpeed};
    }
};
}  // namespace

// The speed along the normal is raised to at least the bounce speed, and sideways motion survives.
// A fall of 300 becomes a rise of 200, {500, 0} becomes {500, 200}, and something already rising
// at 500 keeps its 500.
TEST(CollisionHelper, NeverSlowsWhatAlreadyMovesThatWay) {
    struct {
        Vector2 Velocity, Normal, Thrown;
    } cases[] = {
        {{0, -300}, {0, 1}, {0, 200}}, {{500, 0}, {0, 1}, {500, 200}}, {{-50, 10}, {1, 0}, {199.03f, 10}},
        {{0, 500}, {0, 1}, {0, 500}},  {{0, 0}, {0, -1}, {0, -200}},
    };
    for (auto& [velocity, normal, thrown] : cases)
        EXPECT_LT(glm::distance(CollisionHelper::GetVelocity(velocity, normal, 200), thrown), 0.01f);
    // With a bounce speed of 0 the velocity must come back exactly as it was, even for a slanted
    // normal.
    EXPECT_EQ(CollisionHelper::GetVelocity({-50, 10}, {0.6f, 0.8f}, 0), Vector2(-50, 10));
}

TEST_F(DamageTest, SpikesThrowTheBallAwayFromEverySide) {
    for (Vector2 side : {Vector2(0, 1), Vector2(0, -1), Vector2(1, 0), Vector2(-1, 0)}) {
        Make<Spikes>({0, 0}, 200, 0.05f);
        TestBall ball(side * 70.f);
        ball.Body->SetVelocity(-side * 300.f);
        // Stops at the first hit, so the velocity is read fresh from the bounce. After 30 frames
        // without one, the check below fails.
        for (int frames = 0; frames < 30 && !ball.Hits(); ++frames) Loop::Frames(1);
        EXPECT_EQ(ball.Hits(), 1);
        Vector2 thrown = ball.Body->Velocity();
        EXPECT_GT(glm::dot(thrown, side), 195);
        // For these four sides the sum picks the part across the push: x for the upper and lower
        // side, y for the left and right one.
        EXPECT_LT(std::abs(thrown.x * side.y + thrown.y * side.x), 45) << "only a little to the side";
        Loop::Clear();
    }
}

TEST_F(DamageTest, PushAndDamageAreWantedSeparately) {
    struct {
        float BounceSpeed, Share;
        // A bounce speed of 0 hurts without a throw, and a share of 0 throws without hurting. An
        // unthrown ball is still moving down, so its y cannot pass 150.
        bool IsThrown, IsHurt;
    } cases[] = {{200, 0.1f, true, true}, {0, 0.1f, false, true}, {200, 0, true, false}};
    for (auto& [bounceSpeed, share, isThrown, isHurt] : cases) {
        HurtableObject& hazard = Make<HurtableObject>({0, 0}, bounceSpeed, share);
        TestBall ball({0, 30});
        ball.Body->SetVelocity({0, -300});
        Loop::Frames(8);
        EXPECT_EQ(ball.Body->Velocity().y > 150, isThrown);
        EXPECT_EQ(ball.Hits(), int(isHurt));
        hazard.AffectsLayers = {0};
        Loop::Clear();
    }
}

TEST_F(DamageTest, TheRagdollIsThrownAndItsBallHurt) {
    // The ball lies 900 units away. The hazard touches only the ragdoll, yet the hit is booked on
    // the ball, whose own body stays still.
    TestBall ball({900, 0});
    LunsaRagdoll* ragdoll = ball.ThrowRider({0, 30});
    ragdoll->SetVelocity({0, -300});
    Make<HurtableObject>({0, 0}, 200, 0.1f);
    Loop::Frames(8);
    EXPECT_GT(ragdoll->BodyTorso->Velocity().y, 150);
    EXPECT_GT(ragdoll->Node().Child(0)->Get<Rigidbody>()->Velocity().y, 150);
    EXPECT_EQ(ball.Body->Velocity(), Vector2(0, 0));
    EXPECT_EQ(ball.Hits(), 1);

    ragdoll->SetVelocity({0, 0});
    // The collider that is passed decides who moves: the ragdoll's moves the ragdoll, the ball's
    // own moves the ball. Both start without speed along x, so the results are exact.
    CollisionHelper::TryBounceVazi(*ball.Ball, *ragdoll->Node().Get<CircleCollider>(), {1, 0}, 70);
    EXPECT_EQ(ragdoll->BodyTorso->Velocity(), Vector2(70, 0));
    Collider& circle = *ball.Ball->Node().GetInChildren<Collider>();
    CollisionHelper::TryBounceVazi(*ball.Ball, circle, {1, 0}, 50);
    EXPECT_EQ(ball.Body->Velocity(), Vector2(50, 0));
    // The ball is at {900, 0}, below the given point, so the push goes down.
    Hurtable().OnTriggerEntered(circle, {900, 80}, LevelObjectType::Other, true);
    EXPECT_LT(ball.Body->Velocity().y, -190);
}

TEST_F(DamageTest, AHurtZoneStretchesWithItsEnds) {
    HurtZone& zone = *SceneObject::Create("zone")->Add<HurtZone>();
    // Neither the sprite nor the end is set yet, and the call has to cope with both being null.
    zone.SetSize({50, 10});  // with nothing to stretch
    zone.Sprite = zone.Node().Add<SpriteRenderer>();
    zone.RightEnd = SceneObject::Create("end", &zone.Node());
    zone.RightEnd->SetLocalPosition(Vector3(0, 3, 1));
    zone.SetSize({80, 10});
    EXPECT_EQ(zone.Sprite->Size, Vector2(80, 10));
    // The end goes to half the width, 80 / 2 = 40, and keeps its height of 3.
    EXPECT_EQ(zone.RightEnd->LocalPosition(), Vector2(40, 3));
}

TEST(MoverHelper, LosesNearlyAllSpeedInASecond) {
    Vector2 free{100, 0}, driven{0, 0};
    for (int i = 0; i < 60; ++i) {
        Loop::Frames(1);
        // No acceleration: 100 fades to 5 within 60 frames, a factor of 0.05 per second. The other
        // velocity is driven by 900 and is held at its limit of 250.
        free = MoverHelper::AccelerateTowards(free, {0, 0}, 1000);
        driven = MoverHelper::AccelerateTowards(driven, {0, 900}, 250);
    }
    EXPECT_NEAR(free.x, 5, 0.05);
    EXPECT_NEAR(driven.y, 250, 0.01);
}
