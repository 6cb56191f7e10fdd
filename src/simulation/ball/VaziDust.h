#pragma once
#include "simulation/ball/OnCollision.h"

class SoftBody2D;

// Kicks up dust where the ball lands, the more the harder, and a little where it rolls fast.
class VaziDust : public Component, public ICollisionTarget {
public:
    Ref<SoftBody2D> SoftBody;
    Ref<ParticleSystem> Dust;  // flies along its node's y
    float SpeedPerPuff = 150;  // towards the ground
    float RollingSpeed = 250;  // along it
    float RollingChance = 0.3f;

    void OnStart() override;
    void OnPhysicsStep() override;
    void CustomOnContactBegan(const Contact& contact, const std::string& parameter) override;

private:
    Vector2 _velocity{0, 0};  // before the step, of which a contact has nothing left
};
