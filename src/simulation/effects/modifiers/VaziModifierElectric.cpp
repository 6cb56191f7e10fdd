/*
 * Plays a skin animation and two flashes on a stunned ball while its mesh shakes. The start notes
 * where the mesh sits, each update shifts it from there, and the end puts it back.
 */
#include "simulation/effects/modifiers/VaziModifierElectric.h"

#include "simulation/rider/VaziSkin.h"

COMPONENT(VaziModifierElectric, VaziModifierSkin, Star, Reaction, FirstFrameTint, ShakeOffset)

void VaziModifierElectric::StartModifier() {
    StartWithPresentSkin();
    VaziModifierSkin::StartModifier();
    SceneObject& mesh = Vazi->Mesh->Node();
    for (SpriteAnimation* flash : {Star.Get(), Reaction.Get()}) flash->Node().SetPosition(mesh.Position());
    Animation->Node().SetActive(true);
    Star->Node().SetActive(true);
    Reaction->Node().SetActive(false);
    Star->ResetAnimation(true);
    Vazi->VaziSkin->SetTintFactor(FirstFrameTint);
    _startPosition = mesh.LocalPosition();
}

void VaziModifierElectric::UpdateModifier() {
    // The skin animation is taken off as soon as its node is inactive, though the stun may go on.
    if (!Animation->Node().IsActive())
        Vazi->VaziSkin->RemoveAnimation(Animation);
    else if (Animation->CurrentIndex() != 0)
        Vazi->VaziSkin->ResetTintFactor();
    // Reaction follows once Star is inactive, and starts again whenever it has gone inactive
    // itself.
    if (!Star->Node().IsActive() && !Reaction->Node().IsActive()) {
        Reaction->Node().SetActive(true);
        Reaction->ResetAnimation(true);
    }
    Vector2 shake(Random::Range(0.f, ShakeOffset), Random::Range(0.f, ShakeOffset));
    // Measured from the start position, so shifts never add up: 300 over a frame of 1/60 s gives
    // at most 5 units per axis.
    Vazi->Mesh->Node().SetLocalPosition(*_startPosition + shake * Time::Delta());
}

void VaziModifierElectric::EndModifier() {
    VaziModifierSkin::EndModifier();
    Reaction->Node().SetActive(false);
    Vazi->VaziSkin->ResetTintFactor();
    // Empty when the end comes without a start; then the mesh stays where it is.
    if (_startPosition) Vazi->Mesh->Node().SetLocalPosition(*_startPosition);
    _startPosition.reset();
}
