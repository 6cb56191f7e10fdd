/*
 * Checks the plain Pool first and then the PoolManager that keeps scene objects in such pools.
 * Things and Drops write one mark per event into the shared Order, so a single string shows which
 * callbacks ran and in which sequence. The manager moves a Drop between two roots: under the
 * active one while it is in use, under the inactive one while it waits.
 */
#include "foundation/PoolManager.h"

#include <gtest/gtest.h>

#include "engine/physics/PhysicsScene.h"
#include "engine/render/Renderers.h"

namespace {
std::string Order;

// Things that last as long as the test.
struct Thing {
    char Name;
};
std::vector<std::unique_ptr<Thing>> Things;
Thing* Make() {
    // Names follow the count: a, b, c. The vector owns the things, so a pointer stays good even
    // when a pool has let go of it.
    Things.push_back(std::make_unique<Thing>(char('a' + Things.size())));
    return Things.back().get();
}
Pool<Thing*> MakePool(int capacity = -1) {
    // Writes + when a thing is handed out and - when it is taken back; a capacity of -1 sets no
    // limit.
    return Pool<Thing*>(
        Make, [](Thing* t) { Order += std::string("+") + t->Name; },
        [](Thing* t) { Order += std::string("-") + t->Name; }, capacity);
}

class Drop : public Component, public IPoolable {
public:
    Vector2 PlaceAtStart{0, 0};
    bool IsShort = false;  // over as soon as it begins
    void Initialize() override {
        Order += 'i';
        PlaceAtStart = Node().Position();
        // Gives itself back while Create is still at work on it.
        if (IsShort) PoolManager::Instance()->Recycle(this);
    }
    void Terminate() override { Order += 't'; }
};

class PoolTest : public testing::Test {
protected:
    void SetUp() override {
        Order.clear();
        Things.clear();
    }
};

class PoolManagerTest : public PoolTest {
protected:
    void SetUp() override {
        PoolTest::SetUp();
        Manager = SceneObject::Create("pools")->Add<PoolManager>([](PoolManager& manager) {
            manager.ActiveRoot = SceneObject::Create("active", &manager.Node());
            manager.InactiveRoot = SceneObject::Create("inactive", &manager.Node());
        });
        SceneObject* original = SceneObject::Create("drop");
        // The template itself stays switched off; Create switches its copies on.
        original->SetActive(false);
        Original = original->Add<Drop>();
    }
    void TearDown() override { Loop::Clear(); }

    PoolManager* Manager = nullptr;
    Ref<Drop> Original;
};
}  // namespace

// IsShort is listed so that the copies take it over from the template.
COMPONENT(Drop, Component, IsShort)

TEST_F(PoolTest, HandsOutTheLastOneIn) {
    Pool<Thing*> pool = MakePool(2);
    Thing *a = pool.Create(), *b = pool.Create(), *c = pool.Create();
    EXPECT_TRUE(pool.Recycle(a) && pool.Recycle(b));
    // c finds both places taken, b is already inside, and null is refused. None of them leaves a
    // mark in Order.
    EXPECT_FALSE(pool.Recycle(c) || pool.Recycle(b) || pool.Recycle(nullptr));
    EXPECT_EQ(pool.Create(), b);
    EXPECT_EQ(Order, "+a+b+c-a-b+b");
}

TEST_F(PoolTest, FillsAndTrims) {
    Pool<Thing*> pool = MakePool(3);
    pool.Fill(5);
    EXPECT_EQ(pool.Count(), 3);
    // A fourth thing was made before the full pool turned it away, and filling stopped there.
    EXPECT_EQ(Things.size(), 4);
    pool.SetCapacity(0);
    EXPECT_EQ(pool.Count(), 0);
    // As long as OnDrop is not set, things leaving the pool get the + callback, the last one in
    // first.
    EXPECT_EQ(Order, "-a-b-c+c+b+a");
    pool.OnDrop = [](Thing* t) { Order += std::string("x") + t->Name; };
    Order.clear();
    pool.Fill(1);
    pool.SetCapacity(-1);
    pool.Fill(1);
    pool.Trim(0);
    // At capacity 0 the new e is dropped at once without a -. Then f goes in and is trimmed, and
    // with OnDrop set it gets an x in place of the +.
    EXPECT_EQ(Order, "xe-fxf");
}

TEST_F(PoolManagerTest, ReusesObjects) {
    Drop* drop = Manager->Create(Original, {5, 5}, 90);
    EXPECT_EQ(drop->Template, Original);
    // Initialize runs before the object is moved to {5, 5}, so code in it must not rely on the
    // place given to Create.
    EXPECT_EQ(drop->PlaceAtStart, Vector2(0, 0));
    EXPECT_TRUE(drop->Node().IsActive() && drop->Node().Parent() == Manager->ActiveRoot);
    EXPECT_TRUE(Manager->Recycle(drop));
    EXPECT_FALSE(Manager->Recycle(drop));
    EXPECT_TRUE(!drop->Node().IsActiveSelf() && drop->Node().Parent() == Manager->InactiveRoot);
    EXPECT_EQ(Manager->Create(Original), drop);
    EXPECT_EQ(Order, "iti");

    // The first drop is in use, so this makes a second one, and RecycleAll has two to bring back.
    Manager->Create(Original);
    Manager->RecycleAll();
    EXPECT_EQ(Manager->InactiveRoot->ChildCount(), 2);
    EXPECT_EQ(Manager->ActiveRoot->ChildCount(), 0);
}

TEST_F(PoolManagerTest, DestroysWhatNoPoolKeeps) {
    Ref<Drop> stranger = SceneObject::Create("stranger")->Add<Drop>();
    // An object that came from no pool is destroyed, and the answer is false; its Ref turns empty.
    EXPECT_FALSE(Manager->Recycle(stranger));
    EXPECT_FALSE(stranger);
    EXPECT_FALSE(Manager->Recycle(nullptr));

    Manager->GetPool(Original).Fill(2);
    // Objects made in advance are terminated without ever being initialized.
    EXPECT_EQ(Order, "tt");
    Manager->GetPool(Original).SetCapacity(0);
    EXPECT_EQ(Manager->InactiveRoot->ChildCount(), 0);
    Ref<Drop> single = Manager->Create(Original);
    EXPECT_FALSE(Manager->Recycle(single));
    EXPECT_FALSE(single);
    // The refused drop adds its i but no t: it is destroyed without Terminate.
    EXPECT_EQ(Order, "tti");
}

TEST_F(PoolManagerTest, ForgetsDestroyedInstances) {
    Drop *idle = Manager->Create(Original), *used = Manager->Create(Original);
    Manager->Recycle(idle);
    // One is destroyed while it waits in the pool and one while in use; neither may be touched or
    // handed out afterwards.
    Destroy(&idle->Node());
    Destroy(&used->Node());
    Manager->RecycleAll();
    Drop* fresh = Manager->Create(Original);
    EXPECT_TRUE(fresh != idle && fresh != used && fresh->Node().IsActive());
}

TEST_F(PoolManagerTest, TakesBackDuringInitialize) {
    Original->IsShort = true;
    Drop* drop = Manager->Create(Original, {1, 1});
    // Create still returns the drop, though it is already back in the pool and switched off.
    EXPECT_EQ(Order, "it");
    EXPECT_FALSE(drop->IsDestroyed() || drop->Node().IsActive());
}

TEST_F(PoolManagerTest, MakesOneTemplateReadyPerFrame) {
    Ref<Drop> second = Clone(Original);
    // Original is listed twice and ends with 5 objects, not 7; the entry without a template is
    // skipped. The second template follows a frame later and brings the total to 5 + 3 = 8.
    Manager->Definitions = {{Original, 2}, {second, 3}, {nullptr, 4}, {Original, 5}};
    Manager->Initialize();
    EXPECT_EQ(Manager->InactiveRoot->ChildCount(), 5);
    Loop::Frames(1);
    EXPECT_EQ(Manager->InactiveRoot->ChildCount(), 8);
    Manager->Initialize();
    Loop::Frames(3);
    EXPECT_EQ(Manager->InactiveRoot->ChildCount(), 8);
}

// What was left at its last place must not show at the next one.
TEST_F(PoolManagerTest, ReusedObjectsForgetTheirPast) {
    Original->Node().Add<Rigidbody>()->SetGravityScale(0);
    Original->Node().Add<CircleCollider>()->SetRadius(5);
    Original->Node().Add<TrailRenderer>();
    SceneObject* trap = SceneObject::Create("trap");
    trap->Add<Ear>();
    trap->Add<CircleCollider>()->SetTrigger(true);

    Ear::All().clear();
    for (int i = 0; i < 1000; ++i) {
        bool intoTheTrap = i % 10 == 0;
        // Every tenth round starts on the trap and the others 500 away, so the reused drop keeps
        // jumping between the two. A trail or contact kept from the last place would show at once.
        Drop* drop = Manager->Create(Original, {intoTheTrap ? 0 : 500, 0});
        EXPECT_EQ(drop->Get<Rigidbody>()->Velocity(), Vector2(0, 0));
        drop->Get<Rigidbody>()->SetVelocity({60, 0});
        Loop::Frames(2);
        EXPECT_LT(drop->Get<TrailRenderer>()->Bounds().Width(), 30);
        Manager->Recycle(drop);
    }
    // One contact for each of the 100 rounds at the trap, and none from a jump.
    EXPECT_EQ(Ear::Count("trap", "enter"), 100);
}
