/*
 * Clones a component together with its node and checks what the copy holds. References into the
 * cloned tree must lead to the matching part of the copy, references out of it stay, and members
 * that are not registered keep their defaults. Cart records its hooks in Log, which shows their
 * order.
 */
#include <gtest/gtest.h>

#include "engine/core/Binding.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"

using namespace engine;

namespace {
struct CartWheel {
    Ref<SceneObject> Hub;
    int Size = 1;
};

class Cart : public Component {
public:
    Ref<Cart> Self;
    Ref<SceneObject> Outside;
    std::vector<CartWheel> Wheels;
    std::shared_ptr<CartWheel> Shared;
    Binding Pull;
    int NotListed = 0;
    std::string Log;

    int Load() const { return _load; }
    void SetLoad(int load) { _load = load; }
    void OnLoaded() override { Log += "loaded "; }
    // Self must already name the copy when the object wakes, so references have to be redirected
    // before this hook.
    void OnWake() override { Log += Self == this ? "wake " : "wake too early "; }

private:
    // Reaches the copy through the registered pair Load and SetLoad.
    int _load = 0;
};

class CloneTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }
};
}  // namespace

RECORD(CartWheel, void, Hub, Size)
COMPONENT(Cart, Component, Self, Outside, Wheels, Shared, Pull, Load, SetLoad)

TEST_F(CloneTest, PointsIntoTheCopyAndKeepsTheRest) {
    SceneObject* outside = SceneObject::Create("outside");
    SceneObject* original = SceneObject::Create("cart", outside);
    original->SetLocalPosition(Vector3(3, 4, 5));
    original->SetLayer(7);
    SceneObject* hub = SceneObject::Create("hub", original);
    hub->SetActive(false);
    Cart* cart = original->Add<Cart>([&](Cart& c) {
        c.Self = &c;
        c.Outside = outside;
        c.Wheels = {{hub, 2}};
        c.Shared = std::make_shared<CartWheel>(CartWheel{hub, 3});
        c.Pull.Calls.push_back({hub, "Turn", false, Ref<Object>(&c)});
        c.SetLoad(9);
        c.NotListed = 1;
    });

    Cart* copy = Clone(cart, outside);
    SceneObject& node = copy->Node();
    ASSERT_NE(copy, cart);
    EXPECT_EQ(node.Parent(), outside);
    EXPECT_EQ(node.LocalPosition(), Vector2(3, 4));
    EXPECT_EQ(node.Layer(), 7);
    EXPECT_FALSE(node.Child(0)->IsActiveSelf());

    EXPECT_EQ(copy->Self, copy);
    EXPECT_EQ(copy->Outside, outside);
    EXPECT_EQ(copy->Wheels.at(0).Hub, node.Child(0));
    // What a shared pointer holds is not cloned: original and copy use the same CartWheel, whose
    // Hub remains the original's.
    EXPECT_EQ(copy->Shared, cart->Shared);
    EXPECT_EQ(copy->Pull.Calls.at(0).Target, node.Child(0));
    EXPECT_EQ(std::get<Ref<Object>>(copy->Pull.Calls.at(0).With), copy);
    EXPECT_EQ(copy->Load(), 9);
    EXPECT_EQ(copy->NotListed, 0);
    EXPECT_EQ(copy->Log, "loaded wake ");
    EXPECT_EQ(cart->Wheels.at(0).Hub, hub);
}

TEST_F(CloneTest, ACopyMayLieInsideItsOriginal) {
    SceneObject* original = SceneObject::Create("cart");
    SceneObject::Create("wheel", original);
    SceneObject* copy = Clone(original, original);
    // The original now has the wheel and the copy below it, but the copy has just a wheel: it must
    // not take itself in while the children are being cloned.
    EXPECT_EQ(original->ChildCount(), 2);
    EXPECT_EQ(copy->ChildCount(), 1);
}
