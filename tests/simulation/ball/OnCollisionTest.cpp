#include "simulation/ball/OnCollision.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"

namespace {
std::string Told;

class Listener : public Component, public ICollisionTarget {
public:
    std::function<void()> Answer;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override {
        Told += Node().Name() + ":" + parameter + " ";
        if (Answer) Answer();
    }
};
}  // namespace

COMPONENT(Listener, Component)

TEST(OnCollision, TellsEachLivingTargetOnceInTheirOrder) {
    Listener *first = SceneObject::Create("a")->Add<Listener>(), *second = SceneObject::Create("b")->Add<Listener>(),
             *third = SceneObject::Create("c")->Add<Listener>();
    auto* relay = SceneObject::Create("relay")->Add<OnCollision>([&](OnCollision& relay) {
        relay.Target = first;
        relay.StringParameter = "awake";
    });
    for (ICollisionTarget* target : {second, first, third}) relay->AddTarget(target);
    relay->AddTarget(nullptr);
    auto& circle = *SceneObject::Create("circle")->Add<CircleCollider>();

    first->Answer = [&] { Destroy(&second->Node()); };
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake ");
    first->Answer = [&] { relay->ClearTargets(); };
    relay->OnTriggerEntered(circle);
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake a:awake ");
    relay->Initialize();
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake a:awake a:awake ");
    Loop::Clear();
}
