/*
 * Checks whom a collision relay tells, and in which order, while its targets are destroyed or
 * cleared during the telling. Each listener appends its name and the parameter to one shared
 * string, which is never emptied, so every expectation holds the whole history so far.
 */
#include "simulation/ball/OnCollision.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"

namespace {
std::string Told;

class RelayListener : public Component, public ICollisionTarget {
public:
    // Runs in the middle of the relay's round, after the note is taken.
    std::function<void()> Answer;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override {
        Told += Node().Name() + ":" + parameter + " ";
        if (Answer) Answer();
    }
};
}  // namespace

COMPONENT(RelayListener, Component)

TEST(OnCollision, TellsEachLivingTargetOnceInTheirOrder) {
    RelayListener *first = SceneObject::Create("a")->Add<RelayListener>(),
                  *second = SceneObject::Create("b")->Add<RelayListener>(),
                  *third = SceneObject::Create("c")->Add<RelayListener>();
    auto* relay = SceneObject::Create("relay")->Add<OnCollision>([&](OnCollision& relay) {
        relay.Target = first;
        relay.StringParameter = "awake";
    });
    // The first is already the relay's Target, so it is given twice, and a null follows. Neither
    // may add a call.
    for (ICollisionTarget* target : {second, first, third}) relay->AddTarget(target);
    relay->AddTarget(nullptr);
    auto& circle = *SceneObject::Create("circle")->Add<CircleCollider>();

    // The second dies before its turn, and the round must still reach the third.
    first->Answer = [&] { Destroy(&second->Node()); };
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake ");
    // Clearing ends the round under way, so "c" is missing, and the next trigger tells nobody.
    first->Answer = [&] { relay->ClearTargets(); };
    relay->OnTriggerEntered(circle);
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake a:awake ");
    // Brings back Target alone, not those that were added.
    relay->Initialize();
    relay->OnTriggerEntered(circle);
    EXPECT_EQ(Told, "a:awake c:awake a:awake a:awake ");
    Loop::Clear();
}
