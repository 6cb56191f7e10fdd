/*
 * Checks that a visual begins at the place of its body and glides on between physics steps.
 */
#include "simulation/ball/VisualInterpolation.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"

TEST(VisualInterpolation, StartsAtItsBodyAndMovesOnBetweenSteps) {
    SceneObject* object = SceneObject::Create("Body");
    object->SetPosition(Vector2(500, 0));
    auto* body = object->Add<Rigidbody>();
    body->SetGravityScale(0);
    body->SetVelocity({60, 0});
    SceneObject* visual = SceneObject::Create("Visual");
    visual->Add<VisualInterpolation>([&](VisualInterpolation& follower) { follower.Source = body; });
    // One and a half steps: the body has moved on, the visual still shows where it began.
    Loop::Frame(Loop::FixedFrame * 3 / 2);
    EXPECT_NEAR(visual->Position().x, 500, 0.01f);
    Loop::Frame(Loop::FixedFrame / 2 + 1);
    float atStep = visual->Position().x;
    Loop::Frame(Loop::FixedFrame / 2);
    // A step moves the body by 1, so half a step gives 0.5.
    EXPECT_NEAR(visual->Position().x, atStep + 0.5f, 0.01f);
    Loop::Clear();
}
