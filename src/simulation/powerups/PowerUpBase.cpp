#include "simulation/powerups/PowerUpBase.h"

#include "simulation/ball/Vazi.h"

COMPONENT(PowerUpBase, ObjectBase, BaseTime, EffectType, AffectsLayers)

void PowerUpBase::Initialize() {
    ObjectBase::Initialize();
    Node().SetActive(true);
    IsCollected = false;
}

bool PowerUpBase::TryActivateEffect(Collider& other) {
    if (!AffectsLayers.Contains(other.Node().Layer())) return false;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball || !CanActivateEffect(*ball)) return false;
    ActivateEffect(*ball);
    return true;
}

bool PowerUpBase::CanActivateEffect(const Vazi& vazi) const {
    return !(IsCollectable() && IsCollected) && !vazi.IsDead() && !Vazi::IsRunOver();
}

void PowerUpBase::ActivateEffect(Vazi& vazi) {
    IsCollected = true;
    if (IsCollectable()) vazi.OnCollectedPowerUp();
    vazi.ActivateEffect(CreateEffect(vazi));
    if (IsCollectable()) Node().SetActive(false);
}
