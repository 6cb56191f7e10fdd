/*
 * Tests what effects do to the ball's looks, layers and parts, and that all of it is taken back.
 * Effects are activated on the ball and the matching objects under its Modifiers node show them,
 * for instance by putting their textures on the ball's material. The tests overlap effects, hold
 * one beyond its time or switch the ball off in the middle, and then compare with the state
 * before.
 */
#include "presentation/animation/TextureAnimation.h"
#include "simulation/PlayedBall.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/effects/SweatSputteringEffect.h"

namespace {
class ModifiersTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Ball->Lifetime->CanEnd = false;
    }
    bool Shows(std::string_view modifier) const {
        const auto& textures =
            Ball->Node().Find("Modifiers/" + std::string(modifier))->GetInChildren<TextureAnimation>()->Textures;
        // The first texture is left out, so having that one on the ball does not count as showing
        // the modifier. The list must hold at least one texture, as the search starts one past its
        // beginning.
        return std::ranges::find(textures.begin() + 1, textures.end(), Ball->CurrentMaterial()->MainTexture()) !=
               textures.end();
    }
};
}  // namespace

TEST_F(ModifiersTest, TheNewestSkinStaysWhenAnOlderOneEnds) {
    Ball->ActivateEffect(std::make_shared<FireEffect>(0.5f, EffectType::Fire));
    Wait(0.3f);
    EXPECT_TRUE(Shows("Fire"));
    Ball->ActivateEffect(
        std::make_shared<SweatSputteringEffect>(Ball, 1.f, 1.f, 1.f, 1.f, 0.f, 3.f, EffectType::Toxic));
    // Fire ends at 0.5 seconds, 0.2 after the toxic skin came over it. Its end must not take the
    // newer skin away.
    Wait(0.5f);
    EXPECT_FALSE(Ball->HasEffect(EffectType::Fire));
    EXPECT_TRUE(Shows("Toxic"));
    EXPECT_NE(Ball->ToxicColor, White);
    // Resistance cuts the 3 seconds of the toxic effect to half, so by now it is over as well.
    Wait(1.5f);
    EXPECT_FALSE(Shows("Fire") || Shows("Toxic"));
    EXPECT_EQ(Ball->ToxicColor, White);
}

TEST_F(ModifiersTest, GhostStaysUntilTheBallIsClear) {
    SceneObject* barrier = SceneObject::Create("Barrier");
    // The barrier reaches from 30 to 90, just clear of the ball at the origin.
    barrier->SetPosition(Vector2(60, 0));
    barrier->SetLayer(26);
    barrier->Add<BoxCollider>()->SetSize({60, 60});
    Ball->ActivateEffect(std::make_shared<GhostEffect>(Ball, 0.5f, 0.3f, EffectType::GhostPowerup));
    Wait(0.1f);
    EXPECT_EQ(Ball->GhostPowerupSpeedMultiplier, 1.5f);
    EXPECT_EQ(Ball->SoftBody->CollidersRoot->Child(0)->Layer(), Layers::Find("SoftColliderGhostPowerup"));
    Ball->SoftBody->SetVelocityToAllBodies({100, 0});
    // At 0.8 seconds the effect is past its time, but the ball is inside the barrier at about 70
    // and would be caught there if it turned solid.
    Wait(0.7f);
    EXPECT_TRUE(Ball->HasEffect(EffectType::GhostPowerup));
    EXPECT_GT(Ball->Position().x, 50);
    // By now the ball has left the far side at 90, and speed and layer return to normal.
    Wait(1);
    EXPECT_FALSE(Ball->HasEffect(EffectType::GhostPowerup));
    EXPECT_EQ(Ball->GhostPowerupSpeedMultiplier, 1);
    EXPECT_EQ(Ball->SoftBody->CollidersRoot->Child(0)->Layer(), Layers::Find("SoftCollider"));
}

TEST_F(ModifiersTest, SwitchedOffInTheMiddleTheyLeaveNothing) {
    int errors = Log::ErrorCount();
    // The mesh's place at rest. The effects below move it, and it has to come back to exactly
    // this.
    Vector2 mesh = Ball->Mesh->Node().LocalPosition();
    Ball->ActivateEffect(std::make_shared<StunLockEffect>(Ball, 5.f, EffectType::Stun));
    Ball->ActivateEffect(std::make_shared<RuvizazMagnetEffect>(5.f, EffectType::Magnet));
    Ball->ActivateEffect(std::make_shared<SweatNovaEffect>(5.f, EffectType::SweatNova));
    Wait(0.3f);
    EXPECT_NE(Ball->Mesh->Node().LocalPosition(), mesh);
    EXPECT_TRUE(Ball->Node().Find("Modifiers/Magnet/MagnetObject")->IsActive());
    // Cuts the effects off in the middle, before their time has run out.
    Ball->Node().SetActive(false);
    Ball->Node().SetActive(true);
    Ball->Init(nullptr);
    Wait(0.1f);
    EXPECT_EQ(Ball->Mesh->Node().LocalPosition(), mesh);
    EXPECT_FALSE(Ball->Node().Find("Modifiers/Magnet/MagnetObject")->IsActive());
    // The magnet must neither leave anything behind here nor lose the one child that belongs here.
    EXPECT_EQ(Ball->Node().Find("Modifiers/Magnet/MagnetObject/TransformCollider")->ChildCount(), 1);
    EXPECT_EQ(Log::ErrorCount(), errors);
}
