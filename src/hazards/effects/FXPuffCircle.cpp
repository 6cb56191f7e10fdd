/*
 * Puts the puffs back in the middle when enabled and moves them outwards each frame until FXBase
 * ends the effect.
 */
#include "hazards/effects/FXPuffCircle.h"

COMPONENT(FXPuffCircle, FXBase, Puffs, Speed)

void FXPuffCircle::OnEnabled() {
    for (SceneObject* puff : Puffs) puff->SetLocalPosition(Vector2(0, 0));
}

void FXPuffCircle::OnFrame() {
    // The same vector serves all puffs, since Move takes it in each puff's own axes.
    for (SceneObject* puff : Puffs) puff->Move(Node().Up() * Speed * Time::Delta());
    FXBase::OnFrame();
}
