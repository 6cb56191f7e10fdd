/*
 * Reads values out of the scene as text by a path. A watch may be made before its object exists,
 * and reads as empty until then and again after the object is destroyed.
 */
#include "app/Watch.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/physics/Rigidbody.h"

using namespace engine;

TEST(Watch, FollowsAValueFromTheObjectsFirstFrameOn) {
    Watch height("Vazi/Body:Position.y"), mass("Body:Rigidbody.Mass"), active("Vazi:active"),
        wrong("Vazi/Body:Rigidbody.Taste");
    EXPECT_EQ(height.Read(), "");

    SceneObject* vazi = SceneObject::Create("Vazi");
    vazi->SetPosition({1, 2});
    SceneObject* body = SceneObject::Create("Body", vazi);
    body->Add<Rigidbody>()->SetMass(2.5f);
    EXPECT_EQ(height.Read(), "2.0");
    EXPECT_EQ(mass.Read(), "2.5");
    EXPECT_EQ(active.Read(), "true");
    // An unknown field only shows on reading, but a path without a colon already fails in the
    // constructor.
    EXPECT_THROW(wrong.Read(), std::runtime_error);
    EXPECT_THROW(Watch("Vazi.Position"), std::runtime_error);

    Destroy(vazi);
    EXPECT_EQ(height.Read(), "");
    Loop::Clear();
}
