/*
 * Lets the ball cross three stretches, 1920 units apart, and checks on each that contacts are
 * found from nothing: the sensor counts up to 17 and back to 0, and the four TouchBreaks are gone
 * by the end.
 */
#include "devtools/testbench/ContactBench.h"

#include <gtest/gtest.h>

#include "app/PhysicsPicture.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "simulation/ball/SoftBody2D.h"
#include "support/GameContent.h"

TEST(ContactBench, TheBallFindsEverythingAnewOnEachStretch) {
    UseGameContent();
    const int errors = Log::ErrorCount();
    Scenes::Load("contacts");
    Loop::Frames(1);
    PhysicsPicture::Show();
    SoftBody2D& ball = *Scenes::FindFirst<SoftBody2D>();
    for (float start : {0.f, 1920.f, 3840.f}) {
        const Ref<TouchSensor> sensor = Scenes::FindAll<TouchSensor>().back();
        const SceneObject& stretch = *sensor->Node().Parent();
        EXPECT_EQ(stretch.Position().x, start);
        EXPECT_EQ(stretch.GetAllInChildren<TouchBreaks>().size(), 4u);
        int mostInside = 0;
        // The limit of 600 frames ends the loop if the ball gets stuck; otherwise it stops 70
        // units before the next stretch.
        for (int i = 0; i < 600 && ball.Position().x < start + 1850; ++i) {
            Loop::Frames(1);
            mostInside = std::max(mostInside, sensor->Inside());
        }
        EXPECT_EQ(mostInside, 17);
        EXPECT_EQ(sensor->Inside(), 0);
        EXPECT_TRUE(stretch.GetAllInChildren<TouchBreaks>().empty());
        EXPECT_EQ(Scenes::FindAll<StretchExit>().size(), 2u);
    }
    EXPECT_EQ(Log::ErrorCount(), errors);
    SceneFile::Clear();  // the templates that the scene uses
    Loop::Clear();
}
