/*
 * Plays pooled visual effects and checks that they end by themselves, come back clean for the next
 * use, and in the case of explosions push and hurt the right ball. Play takes an instance from the
 * pool, and WaitForTheEnd runs frames until the active root is empty, which is how an effect's end
 * is detected. Values set on the returned effect apply before its first frame here. Several tests
 * play the same effect twice, because state left over in a reused instance would only show then.
 */
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "hazards/TestBall.h"
#include "hazards/effects/FXExplosion.h"
#include "hazards/effects/FXFlash.h"
#include "hazards/effects/FXLootboxTaken.h"
#include "hazards/effects/FXParticleExplosion.h"
#include "presentation/animation/SpriteAnimation.h"
#include "support/GameContent.h"

namespace {
class EffectsTest : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        Pools = SceneObject::Create("pools")->Add<PoolManager>([](PoolManager& manager) {
            manager.ActiveRoot = SceneObject::Create("active", &manager.Node());
            manager.InactiveRoot = SceneObject::Create("inactive", &manager.Node());
        });
    }
    void TearDown() override {
        SceneFile::Clear();
        Loop::Clear();
    }

    template <class T>
    T* Play(std::string_view name, Vector2 position = {0, 0}) {
        // The instance may have been used before, so a caller should set what it needs after this
        // call.
        return Pools->Create(Scenes::Template("effects/" + std::string(name))->Get<T>(), position);
    }
    // Frames until none is left; 600 at most.
    int WaitForTheEnd() {
        int frames = 0;
        // The cap keeps an effect that does not end from hanging the test; a result of 600 means
        // it was still active.
        for (; Pools->ActiveRoot->ChildCount() && frames < 600; ++frames) Loop::Frames(1);
        return frames;
    }

    PoolManager* Pools = nullptr;
};

// A snapshot of what exists below a root, inactive pooled objects included, together with the
// loaded assets. Nodes counts components of any type, so a component added to an existing object
// is noticed too.
struct Counts {
    size_t Nodes = 0, Bodies = 0, Colliders = 0;
    AssetCounts Assets = CountAssets();
    explicit Counts(SceneObject& root)
        : Nodes(root.GetAllInChildren<Component>(Inactive::Include).size()),
          Bodies(root.GetAllInChildren<Rigidbody>(Inactive::Include).size()),
          Colliders(root.GetAllInChildren<Collider>(Inactive::Include).size()) {}
    bool operator==(const Counts&) const = default;
};
}  // namespace

TEST_F(EffectsTest, AThousandLeaveNothingBehind) {
    auto playAll = [&] {
        for (std::string_view name :
             {"hurt", "recover", "vanish/Vanish", "explosion", "break", "pickup", "chest_taken"})
            Play<FXBase>(name);
        EXPECT_LT(WaitForTheEnd(), 120) << "every effect ends by itself";
    };
    // The first pass fills the pools. Counting only after it means that later passes must manage
    // with the instances already there.
    playAll();
    Counts before(Pools->Node());
    for (int round = 0; round < 100; ++round) playAll();
    EXPECT_TRUE(Counts(Pools->Node()) == before);
}

TEST_F(EffectsTest, FollowsItsTargetForThisUseOnly) {
    SceneObject* target = SceneObject::Create("target");
    auto* effect = Play<FXBase>("hurt");
    effect->Target = target;
    target->SetPosition(Vector2(70, 30));
    Loop::Frames(1);
    EXPECT_EQ(effect->Node().Position(), Vector2(70, 30));
    WaitForTheEnd();
    // The pool hands out the same instance. The old target still stands at {70, 30}, so staying
    // near 0 proves that the link was dropped.
    EXPECT_EQ(Play<FXBase>("hurt"), effect);
    Loop::Frames(1);
    EXPECT_LT(effect->Node().Position().x, 1);
}

TEST_F(EffectsTest, AFlashLastsForItsFrames) {
    for (int use = 0; use < 2; ++use) {
        Play<FXFlash>("pickup")->DurationFrames = 3;
        // Three frames shown and one more until it has left the active root.
        EXPECT_EQ(WaitForTheEnd(), 4);
    }
}

TEST_F(EffectsTest, ATakenChestFadesAfterAWhile) {
    auto* chest = Play<FXLootboxTaken>("chest_taken");
    Loop::Frames(28);
    // Opaque for about 30 frames, then fading over 60: at frame 60 half is left, and 30 more
    // finish it.
    EXPECT_EQ(chest->SpriteAnimation->SpriteRenderer()->Tint.A, 1);
    Loop::Frames(32);
    EXPECT_NEAR(chest->SpriteAnimation->SpriteRenderer()->Tint.A, 0.5, 0.05);
    EXPECT_NEAR(WaitForTheEnd(), 30, 2);
}

TEST_F(EffectsTest, RubbleIsPushedForAMomentInEveryUse) {
    for (int use = 0; use < 2; ++use) {
        auto* burst = Play<FXParticleExplosion>("break");
        int steps = 0;
        for (; burst->Collider->IsEnabled() && steps < 100; ++steps) Loop::Frames(1);
        // The collider that pushes the rubble is on for 0.1 s, about 6 frames, and must be
        // switched on again in the second use.
        EXPECT_NEAR(steps, 0.1 * 60, 2);
        WaitForTheEnd();
    }
}

TEST_F(EffectsTest, AnExplosionThrowsTheBallOnceByItsNearestCircle) {
    TestBall ball({60, 0}, {{0, 0}, {0, 60}});  // the second one a little farther away
    Play<FXExplosion>("explosion");
    Loop::Frames(2);
    EXPECT_EQ(ball.Hits(), 0);
    // The push is 500000 / (distance² - 25): at 60 that is 500000 / 3575, or about 139.9. The
    // second circle is about 85 away and off the axis, so a y speed of 0 shows that only the
    // nearest one counted.
    EXPECT_NEAR(ball.Body->Velocity().x, 500'000 / (60 * 60 - 25.f), 0.1);
    EXPECT_EQ(ball.Body->Velocity().y, 0);
    // Stopped by hand while the explosion is still there; any new speed would be a second push.
    ball.Body->SetVelocity({0, 0});
    Loop::Frames(3);
    EXPECT_EQ(ball.Body->Velocity(), Vector2(0, 0));
}

TEST_F(EffectsTest, AnExplosionHurtsOnADirectHitOrWhenItMust) {
    struct {
        float Distance;
        bool Must;
        float Speed;
        // The formula would give 45454 at distance 6, but a hurting hit throws at 400. Being told
        // to hurt also gives 400 at 60, in place of 139.9. At 70 it is the plain 500000 / 4875 =
        // 102.6 without a hit.
        int Hits;
    } cases[] = {{6, false, 400, 1}, {60, true, 400, 1}, {70, false, 102.6f, 0}};
    for (auto& [distance, must, speed, hits] : cases) {
        TestBall ball({distance, 0});
        Play<FXExplosion>("explosion")->GuaranteeHurt = must;
        Loop::Frames(2);
        EXPECT_NEAR(ball.Body->Velocity().x, speed, 0.1);
        EXPECT_EQ(ball.Hits(), hits);
        // Takes the ball away before the next case, so that one ball at a time is in reach.
        Destroy(&ball.Ball->Node());
        WaitForTheEnd();
    }
}

TEST_F(EffectsTest, AnExplosionSparesWhomItMust) {
    TestBall protectedBall({0, 40});
    protectedBall.Ball->ActivateEffect(std::make_shared<BaseEffect>(5.f, EffectType::SweatNova));
    TestBall late({500, 0});
    Play<FXExplosion>("explosion");
    Loop::Frames(20);
    // After 20 frames the effect can still be seen but must no longer push. The protected ball was
    // in reach from the start and is spared by its active effect alone.
    late.Body->SetPosition({40, 0});  // into the smoke
    Loop::Frames(3);
    EXPECT_EQ(protectedBall.Body->Velocity(), Vector2(0, 0));
    EXPECT_EQ(late.Body->Velocity(), Vector2(0, 0));
}
