/*
 * Lays a sprite over the frozen ball and tints its skin. The end sets fixed values and remembers
 * nothing, so it also works as a reset without a start.
 */
#include "simulation/effects/modifiers/VaziModifierFrozen.h"

#include "simulation/rider/VaziSkin.h"

COMPONENT(VaziModifierFrozen, VaziModifierBase, FrozenSprite)

void VaziModifierFrozen::StartModifier() {
    FrozenSprite->Node().SetActive(true);
    Vazi->FrozenColor = Color::FromHex(0x64ffffff);
    Vazi->VaziSkin->SetFrozenFactor();
    VaziModifierBase::StartModifier();
}

void VaziModifierFrozen::UpdateModifier() {
    // The position follows the mesh, which can be shifted apart from the body, but the rotation
    // comes from the body.
    FrozenSprite->Node().SetPosition(Vazi->Mesh->Node().Position());
    FrozenSprite->Node().SetLocalRotation(Vazi->Rigidbody->Rotation());
}

void VaziModifierFrozen::EndModifier() {
    Vazi->FrozenColor = White;
    FrozenSprite->Node().SetActive(false);
    Vazi->VaziSkin->ResetFrozenFactor();
    VaziModifierBase::EndModifier();
}
