/*
 * Checks which living component a Singleton hands out while managers are added, switched off and
 * destroyed, and how Lazy treats a failed and a null result. The two scene tests share the static
 * Loop, so the fixture clears it after them; both expect null before a manager of their own has
 * woken.
 */
#include "foundation/Singleton.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneObjectAccess.h"
#include "foundation/Lazy.h"

namespace {
class TestManager : public Singleton<TestManager> {};

// Stands before the manager and asks for it while the scene wakes.
class EarlyReader : public Component {
public:
    Ref<TestManager> Found;
    void OnWake() override { Found = TestManager::Instance(); }
};

struct SingletonTest : testing::Test {
    void TearDown() override { Loop::Clear(); }
};
}  // namespace

COMPONENT(TestManager, Component)
COMPONENT(EarlyReader, Component)

TEST_F(SingletonTest, IsTheLivingManagerThatWokeLast) {
    EXPECT_EQ(TestManager::Instance(), nullptr);
    auto* first = SceneObject::Create("first")->Add<TestManager>();
    EXPECT_EQ(TestManager::Instance(), first);
    auto* second = SceneObject::Create("second")->Add<TestManager>();
    EXPECT_EQ(TestManager::Instance(), second);
    // Switching the newer manager off does not hand the role back to the first one.
    second->Node().SetActive(false);
    EXPECT_EQ(TestManager::Instance(), second);
    Destroy(&second->Node());
    Destroy(&first->Node());
    EXPECT_EQ(TestManager::Instance(), nullptr);
}

TEST_F(SingletonTest, IsFoundBeforeItsTurnToWake) {
    // The null expected before waking holds on the second pass only if destroying the scene let go
    // of the first manager.
    for (int load = 0; load < 2; ++load) {
        SceneObject* scene = SceneObject::Create("scene");
        scene->SetActive(false);
        auto* reader = scene->Add<EarlyReader>();
        auto* manager = SceneObject::Create("manager", scene)->Add<TestManager>();
        EXPECT_EQ(TestManager::Instance(), nullptr);
        scene->SetActive(true);
        EXPECT_EQ(reader->Found, manager);
        Destroy(scene);
    }
}

TEST(LazyTest, AsksAgainOnlyAfterAFailure) {
    int calls = 0;
    Lazy<int*> lazy([&]() -> int* {
        // The throw is not cached, but the null of the second call is, so the third Value() leaves
        // the count at 2.
        if (++calls == 1) throw std::runtime_error("not yet");
        return nullptr;
    });
    EXPECT_THROW(lazy.Value(), std::runtime_error);
    EXPECT_FALSE(lazy.IsCached());
    EXPECT_EQ(lazy.Value(), nullptr);
    EXPECT_EQ(lazy.Value(), nullptr);
    EXPECT_EQ(calls, 2);
}
