#pragma once
#include "level/objects/ObjectBase.h"
#include "simulation/effects/EffectType.h"

class BaseEffect;
class Vazi;

// Gives the ball that touches it a timed effect: bonuses, burning and frozen things.
class PowerUpBase : public ObjectBase {
public:
    float BaseTime = 10;  // seconds of the effect
    ::EffectType EffectType{};
    LayerMask AffectsLayers{0};

    bool IsCollected = false;

    void Initialize() override;
    void OnTriggerEntered(Collider& other) override { TryActivateEffect(other); }
    void OnContactBegan(const Contact& contact) override { TryActivateEffect(*contact.Other); }

protected:
    virtual bool IsCollectable() const { return false; }  // acts once and disappears
    virtual std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const = 0;
    virtual bool CanActivateEffect(const Vazi& vazi) const;
    virtual void ActivateEffect(Vazi& vazi);

    Vazi* TryActivateEffect(Collider& other);  // the ball that got it; none: it is not for this collider now
};
