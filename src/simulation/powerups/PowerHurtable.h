#pragma once
#include "hazards/damage/Hurtable.h"
#include "simulation/powerups/PowerUpBase.h"

// A hazard with a lasting effect. It strikes again while the ball stays, as soon as the ball can be hurt.
class PowerHurtable : public PowerUpBase {
public:
    ::LevelObjectType LevelObjectType = ::LevelObjectType::DamagingSurface;
    ::Hurtable Hurtable;  // dealt with each effect

    void OnTriggerEntered(Collider& other) override;
    void OnTriggerStaying(Collider& other) override { OnTriggerEntered(other); }
    void OnContactBegan(const Contact& contact) override;
    void OnContactStaying(const Contact& contact) override { OnContactBegan(contact); }

protected:
    bool CanActivateEffect(const Vazi& vazi) const override;
    virtual void OnStruck(Vazi& vazi) {}  // after the effect and the damage, which may have made a sound already
};

class PowerFire : public PowerHurtable {
protected:
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
    bool CanActivateEffect(const Vazi& vazi) const override;  // not while it burns
};

class PowerFrozen : public PowerHurtable {
protected:
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
    void OnStruck(Vazi& vazi) override;
};

// Poison: thrust fails now and then and goes astray.
class PowerupSweatSputtering : public PowerHurtable {
public:
    // Seconds.
    float MinSputteringOffTime = 0.15f, MaxSputteringOffTime = 0.4f;
    float MinSputteringOnTime = 0.3f, MaxSputteringOnTime = 0.8f;
    float MaxAngleOffset = 30;  // degrees

protected:
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
    void OnStruck(Vazi& vazi) override;
};

// Electricity: the ball hangs where it is. Its DamageType is DamageElectricity, the one damage that does
// not end the stun.
class PowerStunLock : public PowerHurtable {
protected:
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
    bool CanActivateEffect(const Vazi& vazi) const override;  // not while it is stunned
    void OnStruck(Vazi& vazi) override;
};
