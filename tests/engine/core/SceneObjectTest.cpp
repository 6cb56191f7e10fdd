#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"

using namespace engine;

namespace {
std::vector<std::string> Heard;

class Speaker : public Component {
public:
    void OnWake() override { Say("wake"); }
    void OnEnabled() override { Say("enabled"); }
    void OnDisabled() override { Say("disabled"); }
    void OnStart() override { Say("start"); }
    void OnFrame() override { Say("frame"); }
    void OnDestroyed() override { Say("destroyed"); }

private:
    void Say(const char* what) { Heard.push_back(Node().Name() + " " + what); }
};

class SceneObjectTest : public testing::Test {
protected:
    void SetUp() override { Heard.clear(); }
    void TearDown() override { Loop::Clear(); }
};
}  // namespace

COMPONENT(Speaker, Component)

TEST_F(SceneObjectTest, TellsTheHooksInOrder) {
    SceneObject* parent = SceneObject::Create("parent");
    parent->SetActive(false);
    parent->Add<Speaker>();
    SceneObject::Create("child", parent)->Add<Speaker>();
    EXPECT_TRUE(Heard.empty());

    parent->SetActive(true);
    Loop::Frames(1);
    Ref<SceneObject> child = parent->Child(0);
    Destroy(parent);
    EXPECT_FALSE(child);
    EXPECT_EQ(Heard, (std::vector<std::string>{"parent wake", "child wake", "parent enabled", "child enabled",
                                               "parent start", "child start", "parent frame", "child frame",
                                               "parent disabled", "child disabled", "parent destroyed",
                                               "child destroyed"}));
}

TEST_F(SceneObjectTest, KeepsItsWorldPoseBelowANewParent) {
    SceneObject* parent = SceneObject::Create("parent");
    parent->SetPosition({10, 0});
    parent->SetRotation(90);
    parent->SetLocalScale(2);
    SceneObject* child = SceneObject::Create("child");
    child->SetPosition({10, 4});
    child->SetParent(parent);
    EXPECT_TRUE(Same(child->LocalPosition(), {2, 0}));
    EXPECT_FLOAT_EQ(child->LocalRotation(), 270);
    EXPECT_TRUE(Same(child->Position(), {10, 4}));
}
