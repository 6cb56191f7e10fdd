/*
 * Gives a timed effect to a ball that touches the object. Both callbacks reach TryActivateEffect,
 * which checks the layer, the ball and CanActivateEffect in turn before the virtual ActivateEffect
 * runs.
 */
#include "simulation/powerups/PowerUpBase.h"

#include "simulation/ball/Vazi.h"

COMPONENT(PowerUpBase, ObjectBase, BaseTime, EffectType, AffectsLayers)

void PowerUpBase::Initialize() {
    ObjectBase::Initialize();
    Node().SetActive(true);
    IsCollected = false;
}

Vazi* PowerUpBase::TryActivateEffect(Collider& other) {
    if (!AffectsLayers.Contains(other.Node().Layer())) return nullptr;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball || !CanActivateEffect(*ball)) return nullptr;
    ActivateEffect(*ball);
    return ball;
}

bool PowerUpBase::CanActivateEffect(const Vazi& vazi) const {
    return !(IsCollectable() && IsCollected) && !vazi.IsDead() && !Vazi::IsRunOver();
}

void PowerUpBase::ActivateEffect(Vazi& vazi) {
    // Set for hazards as well, but CanActivateEffect heeds it only for collectables, so a hazard
    // can act again.
    IsCollected = true;
    if (IsCollectable()) vazi.OnCollectedPowerUp();
    vazi.ActivateEffect(CreateEffect(vazi));
    if (IsCollectable()) Node().SetActive(false);
}
