/*
 * Tests hazards that act on whatever is in or on them: clouds, belts, chains, glue and water.
 * Ball, rider or a loose stone is sent in, and the tests check both the effect inside and that
 * nothing of it stays behind afterwards. For glue and water this includes removal while they still
 * hold the ball, when strings and splashes must return to the pool.
 */
#include "hazards/PlacedHazard.h"
#include "hazards/zones/Chain.h"
#include "hazards/zones/SpringJointSprite.h"
#include "hazards/zones/StickyString.h"
#include "hazards/zones/StickyStuff.h"
#include "hazards/zones/WaterPool.h"

using Zones = PlacedHazard;

TEST_F(Zones, ACloudSlowsBallAndRiderOnlyWhileTheyAreInside) {
    Physics::SetGravity({0, 0});
    Place("cloud", {200, 0});
    Throw({0, 0}, {600, 0});
    WaitUntil([&] { return Ball->Position().x > 340; }, 3);
    EXPECT_NEAR(Speed().x, 300, 80);
    // Compared exactly: leaving must restore the drag itself, not something near it.
    EXPECT_EQ(Ball->Rigidbody->Drag(), Ball->SoftBody->BaseDrag());
    // One pass counts once in the statistics.
    EXPECT_EQ(Counted(Data::Statistic::Stat::SlowCloudHit), 1);

    LunsaRagdoll* rider = ThrowRider({0, -20}, {900, 0});
    ASSERT_LT(WaitUntil([&] { return rider->Node().Position().x > 360; }, 3), 3);
    EXPECT_LT(rider->BodyTorso->Velocity().x, 450);
    EXPECT_EQ(rider->BodyTorso->Drag(), Ball->SoftBody->BaseDrag());
}

TEST_F(Zones, ABeltSetsTheSidewaysSpeedOfWhatLandsOnIt) {
    LevelObject* belt = Place("belt", {1000, 0});
    // The belt reverses with each Activate at the end of the loop, so the signs alternate.
    for (float speed : {-100.f, 100.f, -100.f}) {
        SceneObject* stone = SceneObject::Create("Stone");
        stone->SetPosition(Vector2(1000, 40));
        stone->Add<CircleCollider>();
        auto* body = stone->Add<Rigidbody>();
        // The stone falls straight down, so the first sideways speed it has is the belt's.
        WaitUntil([&] { return std::abs(body->Velocity().x) > 1; }, 1);
        EXPECT_EQ(body->Velocity().x, speed);
        Destroy(stone);
        belt->Activate();
    }
}

TEST_F(Zones, AChainSwingsFromItsTopAlsoWhenItIsSizedLate) {
    auto* chain = Place<Chain>("chain", {100, 50});
    chain->SpaceBetweenChainNodes = 30;
    chain->SetSize({20, 160});  // as its selector does
    std::vector<Rigidbody*> nodes = chain->Node().GetAllInChildren<Rigidbody>();
    // The chain reaches from 50 + 80 = 130 down to -30. At 30 apart, 160 units hold five nodes, at
    // 130, 100, 70, 40 and 10.
    ASSERT_EQ(nodes.size(), 5u);
    EXPECT_EQ(nodes[4]->Position(), Vector2(100, 10));

    Throw({0, 30}, {400, 0});
    Wait(0.4f);
    // The top node is the fixed point and must not move, while the lowest is carried along by the
    // ball.
    EXPECT_EQ(nodes[0]->Position(), Vector2(100, 130));
    EXPECT_GT(nodes[4]->Position().x, 130);
    EXPECT_NEAR(Speed().x, 330, 60);

    // A spacing of zero has to give no nodes, not an endless number, and the old ones must go.
    chain->SpaceBetweenChainNodes = 0;
    chain->SetSize({20, 100});
    EXPECT_TRUE(chain->Node().GetAllInChildren<Rigidbody>().empty());
}

TEST_F(Zones, GlueHoldsTheBallWithAFewStringsAndLeavesNothingBehind) {
    AddGround({0, -73}, {2000, 100});
    LevelObject* glue = Place("glue", {0, -23});
    Loop::Frames(3);
    EXPECT_EQ(InUse<StickyString>(), 1);
    // Strings come and go, so the peak over two seconds is what counts.
    int most = 0;
    for (int frame = 0; frame < 120; ++frame) {
        Loop::Frames(1);
        most = std::max(most, InUse<StickyString>());
    }
    EXPECT_TRUE(most == 2 || most == 3) << most;
    EXPECT_FALSE(Ball->Node().GetAllInChildren<StickyStuff>().empty());

    Ball->SoftBody->SetVelocity({0, 300});
    Wait(0.25f);
    EXPECT_LT(Ball->Position().y, 57) << "free, it would be at 65";

    Remove(glue);
    Loop::Frames(1);
    EXPECT_EQ(InUse<StickyString>(), 0);
    // The glue on the ball itself may last a little longer than the strings.
    Wait(1);
    EXPECT_TRUE(Ball->Node().GetAllInChildren<StickyStuff>().empty());

    // The strings that were cut off serve again.
    Place("glue", {500, -23});
    Throw({500, 0}, {0, 0});
    Wait(0.2f);
    auto* string = PoolManager::Instance()->ActiveRoot->GetInChildren<StickyString>();
    ASSERT_TRUE(string);
    EXPECT_NEAR(string->Node().Position().x, 500, 25);
    // A string used again must not still be stretched from its old place.
    EXPECT_LT(string->SpringJointSprite->GetDistance(), 15);
}

TEST_F(Zones, GlueHoldsTheRiderUntilSheIsKicked) {
    Place("glue", {0, 0});
    LunsaRagdoll* rider = ThrowRider({0, 60}, {0, -200});
    Wait(1);
    Vector2 stuck = rider->Node().Position();
    Wait(0.5f);
    EXPECT_LT(glm::distance(rider->Node().Position(), stuck), 5);

    // The command is held for a single frame, like a short press.
    Ball->CommandKick = true;
    Loop::Frames(1);
    Ball->CommandKick = false;
    Wait(0.5f);
    EXPECT_GT(glm::distance(rider->Node().Position(), stuck), 100);
}

TEST_F(Zones, TheBallFloatsAfterOneSplash) {
    auto* pool = Place<WaterPool>("pool", {0, -250}, {{"Width", 2000}, {"Height", 400}, {"AngularDrag", 2}});
    // The level counts from the pool's middle: half of 400. The surface therefore lies at -250 +
    // 200 = -50.
    EXPECT_EQ(pool->Buoyancy->SurfaceLevel, 200);
    EXPECT_EQ(pool->Buoyancy->AngularDrag, 2);
    Throw({0, 0}, {0, -350});
    ASSERT_LT(WaitUntil([&] { return Ball->IsUnderwater; }, 1), 1);
    // The ball counts as under water only when its middle is over 10 below the surface, not at
    // first touch.
    EXPECT_LT(Ball->Position().y, -50 - 10);
    EXPECT_EQ(pool->Node().GetAllInChildren<FXBase>().size(), 1u);

    Wait(12);
    EXPECT_FALSE(Ball->IsUnderwater);
    // At rest it floats with its middle about level with the surface.
    EXPECT_NEAR(Ball->Position().y, -50, 8);
    EXPECT_LT(glm::length(Speed()), 5);
}

TEST_F(Zones, TheBallIsNotUnderWaterThatHasGone) {
    LevelObject* pool = Place("pool", {0, 0});
    Loop::Frames(3);
    ASSERT_TRUE(Ball->IsUnderwater);
    Throw({0, 500}, {0, 0});
    Loop::Frames(2);
    EXPECT_FALSE(Ball->IsUnderwater);

    Throw({0, 0}, {0, 0});
    Loop::Frames(3);
    // The splash is a child of the pool here. The Ref would turn empty if it were destroyed along
    // with it, so it shows that the splash was handed back first.
    Ref<FXBase> splash = pool->Node().GetInChildren<FXBase>();
    Remove(pool);
    // Checked without a frame in between, so the removal itself has to release the ball.
    EXPECT_FALSE(Ball->IsUnderwater);
    EXPECT_TRUE(splash && !splash->IsOn()) << "back in its pool";
}
