/*
 * Runs a ball or rider into breakable hazards and checks what breaking costs, pays and leaves
 * behind. A disabled collider node is the sign of breaking on which the helpers and waits are
 * built. Impact effects and orbs are counted among pooled objects in use, so leftovers of an
 * earlier hit have to be recycled before a count. Some tests call InitializeSync again to make a
 * hazard new or to apply changed values.
 */
#include "hazards/PlacedHazard.h"
#include "hazards/breakables/BreakableBarrier.h"
#include "hazards/breakables/BreakablePeople.h"
#include "hazards/breakables/BreakablePerson.h"
#include "hazards/effects/FXBase.h"
#include "presentation/animation/SpriteAnimation.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/powerups/UICollectedTimeOrb.h"

namespace {
struct Breakables : PlacedHazard {
    void SetUp() override {
        PlacedHazard::SetUp();
        Physics::SetGravity({0, 0});
    }
    static bool IsWhole(const Breakable* breakable) { return breakable->Collider->Node().IsActive(); }
    // Matches pooled effects by the template they were made from, so effects of other kinds do not
    // count. One that has ended and gone back to the pool is no longer seen.
    static int EffectsOf(const Breakable* breakable) {
        std::vector<FXBase*> effects = PoolManager::Instance()->ActiveRoot->GetAllInChildren<FXBase>();
        return int(std::ranges::count_if(effects, [&](FXBase* fx) { return fx->Template == breakable->FXImpact; }));
    }
    void RunInto(const Breakable* breakable) const {
        Throw({0, 40}, {300, 0});
        // Gives up after a second without failing, so callers check IsWhole themselves when
        // breaking is in question.
        WaitUntil([&] { return !IsWhole(breakable); }, 1);
    }
};
}  // namespace

TEST_F(Breakables, BreakOnceAndSlowWhoeverHitsThem) {
    for (bool isRider : {false, true})
        for (const char* kind : {"barrier", "stack", "bubbles", "crowd"}) {
            SCOPED_TRACE(fmt::format("{}, rider: {}", kind, isRider));
            Ball->Init(nullptr);
            // Without this, impact effects of the previous case could still be active and spoil
            // the count of exactly one.
            PoolManager::Instance()->RecycleAll();
            auto* breakable = Place<Breakable>(kind, {160, 0});
            breakable->SlowPercentage = 0.25f;
            Rigidbody* body = Ball->Rigidbody;
            if (isRider) body = ThrowRider({-100, 20}, {300, 0})->BodyTorso;
            if (!isRider) Throw({0, 40}, {300, 0});

            ASSERT_LT(WaitUntil([&] { return !IsWhole(breakable); }, 2), 2);
            Loop::Frames(5);
            // A slow-down of 0.25 leaves 300 * 0.75 = 225. The range around 220 allows for small
            // losses on the way, and a wider one for the rider's jointed body.
            EXPECT_NEAR(body->Velocity().x, 220, isRider ? 30 : 6);
            EXPECT_EQ(EffectsOf(breakable), 1);
            Remove(breakable);
        }
    // The crowd is the one kind with fans: 8 people, broken once by the ball and once by the
    // rider, make 16.
    EXPECT_EQ(Counted(Data::Statistic::Stat::FansHit), 2 * 8);
}

TEST_F(Breakables, GhostsPassAndTheNovaBreaksFromAfar) {
    auto* barrier = Place<Breakable>("barrier", {100, 0});
    for (std::string ghost : {"GhostPowerup", "GhostReplay"}) {
        Ball->SetLayers(Layers::Find("Vazi" + ghost), Layers::Find("SoftCollider" + ghost));
        // The barrier stays whole, so this runs the full second and carries the ghost about 300
        // units, well past x = 100.
        RunInto(barrier);
        EXPECT_TRUE(IsWhole(barrier)) << ghost;
    }

    Ball->SetLayers(Layers::Find("Vazi"), Layers::Find("SoftCollider"));
    // The ball now rests 100 units short of the barrier, so only the nova can reach it.
    Throw({0, 40}, {0, 0});
    Ball->ActivateEffect(std::make_shared<SweatNovaEffect>(5.f, EffectType::SweatNova));
    Wait(1.5f);
    EXPECT_FALSE(IsWhole(barrier));
    EXPECT_EQ(EffectsOf(barrier), 0);
}

TEST_F(Breakables, ABarrierFliesApartFlickersAndCanBeMadeNew) {
    auto* barrier = Place<BreakableBarrier>("barrier", {100, 0});
    // Pieces, drawing order and place are noted while the barrier is whole, to compare with after
    // it is made new.
    std::vector<Rigidbody*> pieces = barrier->Node().GetAllInChildren<Rigidbody>();
    auto* picture = pieces[0]->Get<SpriteRenderer>();
    int order = picture->Order;
    Vector2 place = pieces[0]->Position();

    for (int round = 0; round < 2; ++round) {
        int orbs = InUse<UICollectedTimeOrb>();
        RunInto(barrier);
        EXPECT_GT(InUse<UICollectedTimeOrb>(), orbs);
        // The second round expects the same + 20, so renewal must also put the order back;
        // otherwise it would be + 40 by then.
        EXPECT_EQ(picture->Order, order + 20);
        for (Rigidbody* piece : pieces) EXPECT_NEAR(glm::length(piece->Velocity()), barrier->ImpulseForce, 30);
        // Fading starts one second before FragmentsFallTime is over, and the picture is switched
        // off when that second ends. The second wait is measured from the end of the first.
        EXPECT_NEAR(WaitUntil([&] { return picture->Tint.A < 1; }, 5), barrier->FragmentsFallTime - 1, 0.06f);
        EXPECT_NEAR(WaitUntil([&] { return !picture->IsOn(); }, 5), 1, 0.06f);

        barrier->InitializeSync(true);
        Loop::Frames(2);
        EXPECT_TRUE(IsWhole(barrier) && picture->IsOn());
        EXPECT_EQ(pieces[0]->Node().Position(), place);
        EXPECT_EQ(picture->Tint.A, 1);
    }
}

TEST_F(Breakables, PayMoreOrbsByExactlyWhatTheGearSays) {
    Game->CurrentGameplayValues.SetTimeOrbBreakableFactor(1.5f);
    auto orbsOf = [&](auto* breakable) {
        breakable->GiveOrbs.MinTimeOrbs = 8;
        // The upper limit is exclusive: 8 to 9 can only give 8, and 8 * 1.5 = 12 leaves no chance
        // in the result.
        breakable->GiveOrbs.MaxTimeOrbs = 9;
        breakable->InitializeSync(true);
        // Clears orbs of the earlier call. Those of this one outlive the breakable, so they can be
        // counted after its removal.
        PoolManager::Instance()->RecycleAll();
        RunInto(breakable);
        Remove(breakable);
        return InUse<UICollectedTimeOrb>();
    };
    EXPECT_EQ(orbsOf(Place<BreakableBarrier>("barrier", {100, 0})), 12);
    EXPECT_EQ(orbsOf(Place<BreakablePeople>("crowd", {160, 0})), 12);
}

TEST_F(Breakables, BubblesPopInBurstsFromTheNearSide) {
    auto* cluster = Place<Breakable>("bubbles", {160, 40});
    std::vector<SpriteAnimation*> bubbles = cluster->Node().GetAllInChildren<SpriteAnimation>();
    // Sorted from left to right. The ball comes from the left, so the front bubble has to start
    // first while the last one still waits.
    std::ranges::sort(bubbles, {}, [](SpriteAnimation* bubble) { return bubble->Node().Position().x; });
    RunInto(cluster);
    EXPECT_TRUE(bubbles.front()->IsEnabled());
    EXPECT_FALSE(bubbles.back()->IsEnabled());
    Wait(1);
    EXPECT_TRUE(cluster->Node().GetAllInChildren<SpriteAnimation>().empty());
}

TEST_F(Breakables, ACrowdFallsOneInEachFrameEvenIfTheHitterIsGone) {
    auto* crowd = Place<BreakablePeople>("crowd", {200, 0});
    for (BreakablePerson* person : crowd->People) person->BeginFlickerAfterSeconds = -1;
    auto falling = [&] {
        return std::ranges::count_if(crowd->People, [](auto& p) { return p->FallingSprite->IsOn(); });
    };
    LunsaRagdoll* rider = ThrowRider({0, 0}, {400, 0});
    WaitUntil([&] { return !IsWhole(crowd); }, 1);
    // The rest of the crowd must go on falling without the body that hit it.
    Destroy(&rider->Node());

    EXPECT_EQ(crowd->People[0]->Node().Name(), "Fan1");
    // Starts from however many fell during the wait and demands exactly one more in each frame
    // until all 8 are down.
    for (auto count = falling(); count < 8; ++count) {
        EXPECT_EQ(falling(), count);
        Loop::Frames(1);
    }
    WaitUntil([&] { return falling() < 8; }, 4);
    // The first has just vanished; the other 7 follow at one in a frame, so the seconds times 60
    // come to about 7.
    EXPECT_NEAR(WaitUntil([&] { return falling() == 0; }, 1) * 60, 7, 1.1f);
}

TEST_F(Breakables, ACrowdKeepsItsStacksInItsRecord) {
    auto* crowd = Place<BreakablePeople>(
        "crowd", {0, 0},
        {{"Stack0PositionX", 7}, {"Stack0Rotation", 10}, {"Stack1PositionX", 3}, {"Stack1PositionY", 4}});
    // Stack0 has an X but no Y, so its place is ignored, while its rotation still applies. Stack1
    // has both and is moved.
    EXPECT_NE(crowd->Stacks[0]->LocalPosition().x, 7) << "half a place is none";
    EXPECT_EQ(crowd->Stacks[0]->LocalRotation(), 10);
    EXPECT_EQ(crowd->Stacks[1]->LocalPosition(), Vector2(3, 4));

    crowd->Stacks[2]->SetLocalPosition(Vector2(5, 6));
    crowd->Save();
    EXPECT_EQ(crowd->PatternObjectData->AdditionalData.Number("Stack2PositionY"), 6);
}
