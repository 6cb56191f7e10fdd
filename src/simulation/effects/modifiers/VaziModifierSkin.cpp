/*
 * Adds an animation to the ball's skin at the start and removes it at the end. Fire first puts the
 * present skin into that animation, and toxic sets a colour on the ball besides.
 */
#include "simulation/effects/modifiers/VaziModifierSkin.h"

#include "simulation/rider/VaziSkin.h"

COMPONENT(VaziModifierSkin, VaziModifierBase, Animation)
COMPONENT(VaziModifierFire, VaziModifierSkin)
COMPONENT(VaziModifierToxic, VaziModifierSkin, ToxicColor)

void VaziModifierSkin::StartModifier() {
    VaziModifierBase::StartModifier();
    Vazi->VaziSkin->AddNewAnimation(Animation);
}

void VaziModifierSkin::EndModifier() {
    Vazi->VaziSkin->RemoveAnimation(Animation);
    VaziModifierBase::EndModifier();
}

void VaziModifierSkin::StartWithPresentSkin() {
    const auto& skin = Vazi->VaziSkin->VaziTextureAnimation->Textures;
    // Overwrites the first frame, so the animation sets out from what the ball wears; if either
    // list is empty it stays as it is.
    if (!skin.empty() && !Animation->Textures.empty()) Animation->Textures.front() = skin.front();
}

void VaziModifierFire::StartModifier() {
    // Comes before the base class hands the animation to the skin, so the frame is already right
    // when it is added.
    StartWithPresentSkin();
    VaziModifierSkin::StartModifier();
}

void VaziModifierToxic::StartModifier() {
    VaziModifierSkin::StartModifier();
    Vazi->ToxicColor = ToxicColor;
}

void VaziModifierToxic::EndModifier() {
    VaziModifierSkin::EndModifier();
    Vazi->ToxicColor = White;
}
