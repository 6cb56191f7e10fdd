/*
 * Checks the camera's arithmetic between screen and world, and a single drawing into a target of
 * its own. The first test needs no picture: it turns points one way and back. The second places
 * two squares at different depths and compares pixels with the places that perspective gives them.
 */
#include "PictureTest.h"

using namespace engine;

class Cameras : public PictureTest {};

TEST_F(Cameras, TurnScreenPointsIntoTheWorldAndBack) {
    Eye->Node().SetPosition({1000, -40});
    Eye->Size = 45;
    Eye->Node().SetRotation(30);
    Loop::Frames(2);
    for (bool perspective : {false, true}) {
        Eye->Perspective = perspective;
        Eye->Node().SetDepth(-200);
        // The middle of the screen must give the camera's own position, with or without
        // perspective and however it is turned.
        EXPECT_TRUE(Same(Eye->ToWorld({Width / 2, Height / 2}), {1000, -40}));
        Vector2 back = Eye->ToScreen(Eye->ToWorld({10, 170}));
        EXPECT_NEAR(back.x, 10, 0.01f);
        EXPECT_NEAR(back.y, 170, 0.01f);
    }
    Eye->Node().SetRotation(0);
    Loop::Frames(2);
    // Perspective is still on from the last round. At distance 200 and half an angle of 30 degrees
    // the view is about 231 high.
    EXPECT_NEAR(Eye->WorldSize().y, 2 * 200 * std::tan(30 * DegreesToRadians), 0.01f);
    // Holds with the rotation back at zero, where the corner of the screen is also the corner of
    // the view's bounds.
    EXPECT_NEAR(Eye->ToWorld({Width, Height}).x, Eye->WorldView().Max().x, 0.01f);
}

TEST_F(Cameras, DrawOnceIntoATargetInPerspective) {
    Place(Plain({10, 10}), {0, 0}, Red);
    Place(Plain({10, 10}), {60, 0}, Green)->Node().SetDepth(100);  // twice as far away: half as large
    auto camera = SceneObject::Create("photographer")->Add<Camera>([](Camera& c) { c.Node().SetActive(false); });
    camera->Perspective = true;
    camera->FieldOfView = 90;
    camera->Node().SetPosition(Vector3(0, 0, -100));
    // At 90 degrees and distance 100 the view is 200 wide. Red covers pixels 95 to 105. Green, at
    // distance 200, is halved to 5 wide and centred at 130, so it covers 127.5 to 132.5.
    auto target = RenderTarget::Create(200, 200);  // one pixel for each unit at depth 0
    camera->DrawOnce(target);
    std::vector<uint8_t> rgb = target->ReadRgb();
    auto at = [&](int x, int y) {
        return glm::ivec3(rgb[size_t(y * 200 + x) * 3], rgb[size_t(y * 200 + x) * 3 + 1], 0);
    };
    EXPECT_EQ(at(96, 100), glm::ivec3(255, 0, 0));
    EXPECT_EQ(at(93, 100), glm::ivec3(0, 0, 0));
    EXPECT_EQ(at(131, 100), glm::ivec3(0, 255, 0));
    EXPECT_EQ(at(126, 100), glm::ivec3(0, 0, 0));
    // Drawing once with an inactive camera must leave the main camera as it was and no current one
    // behind.
    EXPECT_EQ(Camera::Main(), Eye);
    EXPECT_FALSE(Camera::Current());
}
