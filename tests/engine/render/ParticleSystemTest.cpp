/*
 * Runs particle effects frame by frame and checks how many particles live, where they are and when
 * an effect counts as over. Make creates an effect that emits nothing by itself, and each test
 * adds the bursts or the rate that it needs. Sixty frames make one second, so the counts follow
 * from lifetimes and burst times. Several tests switch the node off and on, which starts the
 * effect afresh as a pool would.
 */
#include "engine/core/Time.h"
#include "engine/render/ParticleSystem.h"
#include "PictureTest.h"

using namespace engine;

class Particles : public PictureTest {
protected:
    template <class F>
    static ParticleSystem* Make(F prepare, SceneObject* parent = nullptr) {
        return SceneObject::Create("effect", parent)->Add<ParticleSystem>([&](ParticleSystem& system) {
            // Set before prepare runs, so a test can still override them.
            system.Rate = 0;
            system.StartSpeed = 0;
            prepare(system);
        });
    }
};

TEST_F(Particles, PlayUntilTheLastOneIsGoneSeenOrNot) {
    // The second place is far outside the view, where the effect must run just the same.
    for (Vector2 place : {Vector2(0, 0), Vector2(5000, 0)}) {
        ParticleSystem* effect = Make([&](ParticleSystem& system) {
            system.Node().SetPosition(place);
            system.Duration = 0.5f;
            system.Bursts = {{0, 3}, {0.25f, 4}};
            system.StartLifetime = 0.5f;
        });
        Loop::Frames(2);
        EXPECT_EQ(effect->ParticleCount(), 3);
        Loop::Frames(20);
        EXPECT_EQ(effect->ParticleCount(), 7);
        Loop::Frames(20);  // 0.7 s: the first burst is gone, the second lives until 0.75 s
        EXPECT_EQ(effect->ParticleCount(), 4);
        EXPECT_TRUE(effect->IsPlaying());
        // Now at 47 frames, about 0.78 s, past the end of the second burst.
        Loop::Frames(5);
        EXPECT_FALSE(effect->IsPlaying());
        // Used again from a pool.
        effect->Bursts[0].Count = 1;
        effect->Node().SetActive(false);
        effect->Node().SetActive(true);
        // Counted without a frame in between: waking alone starts the effect again, with the
        // changed burst and none of its old particles.
        EXPECT_EQ(effect->ParticleCount(), 1);
    }
}

TEST_F(Particles, BurstWhereTheyArePutAfterPlay) {
    ParticleSystem* effect = Make([](ParticleSystem& system) { system.Bursts = {{0, 3}}; });
    effect->Play();
    effect->Node().SetPosition(Vector2(5000, 0));
    Loop::Frames(1);
    EXPECT_EQ(effect->ParticleCount(), 3);
    // The burst waits for the next frame, so it takes the place set after Play.
    EXPECT_GT(effect->Bounds().Min.x, 4000);
}

TEST_F(Particles, FinishTheirLivesAfterStopWithChildren) {
    auto steady = [](ParticleSystem& system) {
        system.Looping = true;
        system.Rate = 60;
        system.StartLifetime = 0.5f;
    };
    ParticleSystem* parent = Make(steady);
    ParticleSystem* child = Make(steady, &parent->Node());
    Loop::Frames(120);
    // Sixty a second that live half a second each keep about 30 alive.
    EXPECT_NEAR(parent->ParticleCount(), 30, 1);
    parent->Stop();
    Loop::Frames(10);
    // The parent's Stop ends the child's emission too, and a third of its particles have died
    // after 10 of 30 frames.
    EXPECT_NEAR(child->ParticleCount(), 20, 2);
    EXPECT_TRUE(child->IsPlaying());
    // That makes 31 frames, one more than a lifetime.
    Loop::Frames(21);
    EXPECT_FALSE(child->IsPlaying());
    parent->EmissionFactor = 0.5f;
    // Without children this time, so the child must stay over. Half the emission gives half the
    // particles, about 15.
    parent->Play(false);
    Loop::Frames(60);
    EXPECT_NEAR(parent->ParticleCount(), 15, 1);
    EXPECT_FALSE(child->IsPlaying());
}

TEST_F(Particles, StandStillWithTheGameUnlessOnRealTime) {
    ParticleSystem* effects[2];
    for (bool real : {false, true})
        effects[real] = Make([&](ParticleSystem& system) {
            system.RealTime = real;
            system.Bursts = {{0, 1}};
            system.Duration = 0.1f;
        });
    Loop::Frames(1);
    Time::SetScale(0);
    // One and a half seconds of real time, while game time stands still.
    Loop::Frames(90);
    EXPECT_TRUE(effects[0]->IsPlaying());
    EXPECT_FALSE(effects[1]->IsPlaying());
    // The scale is shared by the whole program.
    Time::SetScale(1);
}

// A pool switches an effect on, and only then is it told where and how.
TEST_F(Particles, BeginWhereAndWhenTheyAreToldAfterWaking) {
    ParticleSystem* effect = Make([](ParticleSystem& system) { system.Bursts = {{0, 1}}; });
    effect->Node().SetPosition({100, 0});
    effect->StartDelay = 0.5f;
    // About 0.42 s, still within the delay although it was set after the effect woke.
    Loop::Frames(25);
    EXPECT_EQ(effect->ParticleCount(), 0);
    Loop::Frames(10);
    effect->StartDelay = 0;
    effect->Node().SetActive(false);
    effect->Node().SetActive(true);
    effect->Node().SetPosition({-100, 0});
    Draw();
    EXPECT_EQ(At(-100, 0), 0xFFFFFFu);
    // Switching off has removed the particle at the old place, and the new one must not start
    // there.
    EXPECT_EQ(At(100, 0), 0u);
}

TEST_F(Particles, FlyWhereTheShapeSaysAndAreMirroredWithTheNode) {
    ParticleSystem* effect = Make([](ParticleSystem& system) {
        system.EmitFrom = ParticleSystem::Shape::Edge;
        system.StartSpeed = 60;
        system.StartLifetime = 2;
        system.StartSize = 10;
        system.Bursts = {{0, 1}};
        system.Sprite = Sprite::Of(Plain({2, 1}, Red));
        system.Node().SetRotation(-90);  // upwards is now to the right
    });
    Loop::Frames(60);
    Draw();
    EXPECT_EQ(At(60, 0), 0xFF0000u);
    // After one second the particle is at 60 with a size of 10, so it reaches to 65 at most.
    EXPECT_EQ(At(66, 0), 0u);
    effect->Node().SetActive(false);
    effect->Node().SetRotation(90);
    // Turned by 90, upwards points left, and the mirrored y axis flips that to the right again.
    effect->Node().SetLocalScale(Vector3(1, -1, 1));
    effect->Node().SetActive(true);
    Loop::Frames(60);
    Draw();
    EXPECT_EQ(At(60, 0), 0xFF0000u);
}
