/*
 * Tests single drops from the pool: how they burst on the ground, when they pass through it and
 * which picture they show. Send fires one from the origin, and All finds what is active under the
 * pool's root afterwards, be it drops or burst effects.
 */
#include "simulation/ball/WaterDrop.h"

#include "hazards/effects/FXBase.h"
#include "simulation/PlayedBall.h"

namespace {
class WaterDropTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        // The ball sheds drops of its own, which All would find too. Ball must not be used in
        // these tests.
        Destroy(&Ball->Node());
        Physics::SetGravity({0, 0});
    }
    static WaterDrop* Send(std::string_view name, Vector2 velocity) {
        WaterDrop* drop = PoolManager::Instance()->Create(Scenes::Template(name)->Get<WaterDrop>(), Vector2(0, 0));
        drop->SetCollisionEnabled(true);
        drop->SetVelocity(velocity);
        drop->SetLifetime(5);
        return drop;
    }
    template <class T>
    static std::vector<T*> All() {
        // Drops that went back to the pool are not among them.
        return PoolManager::Instance()->ActiveRoot->GetAllInChildren<T>();
    }
};
}  // namespace

TEST_F(WaterDropTest, BurstsBackFromTheGround) {
    AddGround({0, -60}, {400, 40});
    WaterDrop* drop = Send("drops/Jet", {0, -500});
    // At 500 a second the ground is reached in about five frames. The loop stops as soon as the
    // drop is gone, while the burst is still fresh.
    for (int frame = 0; frame < 20 && drop->Node().IsActive(); ++frame) Loop::Frames(1);
    EXPECT_FALSE(drop->Node().IsActive());
    ASSERT_EQ(All<FXBase>().size(), 1u);
    EXPECT_NEAR(All<FXBase>()[0]->Node().Position().y, -40, 12);
    ASSERT_FALSE(All<WaterDrop>().empty());
    for (WaterDrop* small : All<WaterDrop>()) {
        EXPECT_GT(small->RigidBody().Velocity().y, 80);
        EXPECT_FALSE(small->CollisionEnabled) << "it would burst again, and so on";
    }
}

TEST_F(WaterDropTest, ThoseOfAGhostMeetNothing) {
    AddGround({0, -60}, {400, 40});
    WaterDrop* drop = Send("drops/Jet", {0, -500});
    // Set after Send, which has switched collisions on, and it must win over that.
    drop->SetIsGhostReplayWater(true);
    Wait(0.3f);
    // In 0.3 seconds it falls about 150, well past the ground's lower edge at -80.
    EXPECT_LT(drop->Node().Position().y, -100);
}

TEST_F(WaterDropTest, PictureFollowsSpeedAndAge) {
    auto frames = [](int count) {
        WaterDrop::Sprites sprites;
        // Each sprite is an object of its own, so the one shown can be found by its pointer.
        for (int i = 0; i < count; ++i) sprites.push_back(std::make_shared<Sprite>());
        return sprites;
    };
    struct {
        float Speed, Age;
        bool IsShrinking;
        size_t Frame;
    } cases[] = {
        {66, 0.25f, false, 2}, {600, 0.02f, false, 7}, {0, 0.1f, false, 0}, {600, 0.8f, true, 2}, {0, 0.6f, true, 0}};
    for (auto [speed, age, isShrinking, frame] : cases) {
        WaterDrop* drop = Send("drops/Sweat", {speed, 0});
        // With a lifetime of 1 the ages in the cases are also shares of the whole life.
        drop->SetLifetime(1);
        drop->VelocitySprites = frames(8);
        drop->VelocitySpritesShrink = frames(4);
        Wait(age);
        const auto& sprites = isShrinking ? drop->VelocitySpritesShrink : drop->VelocitySprites;
        // A sprite from the wrong list is not found and gives the list's size, which no case
        // expects.
        EXPECT_EQ(std::ranges::find(sprites, drop->Visual->Sprite) - sprites.begin(), frame) << speed << " " << age;
    }
}
