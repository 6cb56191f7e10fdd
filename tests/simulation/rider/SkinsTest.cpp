/*
 * Tests that a chosen skin reaches what is drawn: the ball's material, the rider's animations and
 * the parts of her ragdoll. Skins are set by name on the living ball and rider, and the tests then
 * look at textures, sprites and tint after a new Init(), an effect or a death.
 */
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/animation/TextureAnimation.h"
#include "simulation/PlayedBall.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/rider/VaziSkin.h"

namespace {
class SkinsTest : public PlayedBall {
protected:
    bool Shows(const std::string& skin) const {
        // The flipbook changes the texture, so being any one of the skin's textures is enough.
        return std::ranges::count(VaziSkin::GetVaziTextures(skin), Ball->CurrentMaterial()->MainTexture());
    }
};
}  // namespace

TEST_F(SkinsTest, TheFlipbookDrivesTheMaterialOfTheSecondRun) {
    Ball->VaziSkin->SetSkin("Tangerine", Ball);
    Ball->Init(nullptr);
    auto first = Ball->CurrentMaterial()->MainTexture();
    // WaitUntil gives back its limit when nothing happens, so less than 5 means that the texture
    // did change.
    EXPECT_LT(WaitUntil([&] { return Ball->CurrentMaterial()->MainTexture() != first; }, 5), 5);
    EXPECT_TRUE(Shows("Tangerine"));
}

TEST_F(SkinsTest, ANewSkinEndsWhatLayOverTheOldOneAndKeepsTheLevelsTint) {
    CharacterFiltersData filters{.TintFactor = 0.25f};
    Ball->Init(&filters);
    Ball->ActivateEffect(std::make_shared<FireEffect>(5.f, EffectType::Fire));
    Wait(0.3f);
    Ball->VaziSkin->SetTintFactor(0.8f);
    Ball->VaziSkin->SetSkin("Melon", Ball);
    // Here the full limit is the wanted result: Melon stayed on for the whole second. The fire was
    // meant to last 5 seconds and had used 0.3, so it would still cover the skin had SetSkin not
    // ended it.
    EXPECT_EQ(WaitUntil([&] { return !Shows("Melon"); }, 1), 1);
    // The reset must lead back to the 0.25 from the level's filters, and not to 0.8 or a general
    // default.
    Ball->VaziSkin->ResetTintFactor();
    EXPECT_EQ(Ball->CurrentMaterial()->Float("_Tint"), 0.25f);
    EXPECT_EQ(Ball->Lunsa->CurrentMaterial()->Float("_Tint"), 0.25f);
}

TEST_F(SkinsTest, TheRidersSkinGoesWithHerOffTheBall) {
    LunsaSkin& skin = *Ball->Lunsa->LunsaSkin;
    skin.SetSkin("Clover");
    EXPECT_EQ(skin.AnimationTurnBack->Sprites.front(),
              Resources::Load<Sprite>("Lunsa/Clover/Lunsa_Clover_TurnBack_01"));
    EXPECT_EQ(skin.AnimationTurnBackReversed->Sprites.back(), skin.AnimationTurnBack->Sprites.front());
    Ball->Kill();
    const LunsaRagdollSkin& parts = *Ball->LastRagdoll->RagdollSkin;
    EXPECT_EQ(parts.SpriteHead->Sprite, Resources::Load<Sprite>("Lunsa/Clover/Ragdoll/Lunsa_Clover_Head"));
    ASSERT_TRUE(parts.SpriteRightFoot->Sprite);
    // The right foot is mirrored exactly when it borrows the left foot's sprite; with a sprite of
    // its own it is not.
    EXPECT_EQ(parts.SpriteRightFoot->FlipX, parts.SpriteRightFoot->Sprite == parts.SpriteLeftFoot->Sprite);
}

TEST_F(SkinsTest, UnknownNamesChangeNothing) {
    Ball->VaziSkin->SetSkin("Melon", Ball);
    Ball->Lunsa->LunsaSkin->SetSkin("Clover");
    for (const char* name : {"", "Unheard", "x/../../world/star"}) {
        Ball->VaziSkin->SetSkin(name, Ball);
        Ball->Lunsa->LunsaSkin->SetSkin(name);
        // A new Init() would bring out a wrong name that had been stored without showing at once.
        Ball->Init(nullptr);
        EXPECT_TRUE(Shows("Melon")) << name;
        EXPECT_EQ(Ball->Lunsa->LunsaSkin->AnimationIdle->Sprite, LunsaSkin::GetLunsaPreviewSprite("Clover")) << name;
    }
}
