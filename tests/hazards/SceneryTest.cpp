/*
 * Sends the ball past plants and hangings that yield to it, and checks how far they turn and that
 * the ball or picture does not suffer.
 */
#include "hazards/PlacedHazard.h"
#include "hazards/scenery/Deformable.h"
#include "hazards/scenery/OmniDeformable.h"

using Scenery = PlacedHazard;

TEST_F(Scenery, AReedGivesWayWithoutHoldingTheBallUpAndStandsUpAgain) {
    auto* reed = Place("reed", {100, 0}, {}, 10)->Get<Deformable>();
    Throw({0, 55}, {400, 0});
    EXPECT_LT(WaitUntil([&] { return SignedAngle({0, 1}, reed->Stem->Up()) < -40; }, 1), 1);
    // The limit counts from the placed angle: 10 - 100 = -90, so the stem can lie flat.
    EXPECT_NEAR(reed->Joint->LowerLimit(), -100, 0.1f);
    Wait(3);
    EXPECT_GT(Speed().x, 360);
    EXPECT_NEAR(SignedAngle({0, 1}, reed->Stem->Up()), 0, 3);
}

TEST_F(Scenery, ATasselTurnsToTheBallWithoutDistortingItsPicture) {
    Physics::SetGravity({0, 0});
    auto* tassel = Place("tassel", {100, 120}, {}, 180)->Get<OmniDeformable>();
    Throw({0, 60}, {400, 0});
    Wait(0.2f);
    SceneObject& strip = tassel->Filter->Node();
    EXPECT_NEAR(strip.Rotation(), 180 - 47, 6);
    // Dividing the strip's scale by the texture's rescale gives the size at which the picture
    // appears; it must stay 48 by 156 while the strip stretches.
    Vector2 picture = Vector2(strip.LocalScale()) / Vector2(tassel->Renderer->Material->Vector("_TextureRescale"));
    EXPECT_LT(glm::distance(picture, Vector2(48, 156)), 0.01f);
}
