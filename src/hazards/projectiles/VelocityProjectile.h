#pragma once
#include "hazards/projectiles/Projectile.h"

// A projectile that is thrown once and then left to gravity. It flies until it hits something.
class VelocityProjectile : public Projectile {
public:
    Ref<Rigidbody> ProjectileBody;
    Ref<SpriteRenderer> PreLaunchSprite;
    Ref<SpriteRenderer> PostLaunchedSprite;  // spins
    float RotationSpeed = 100;               // a twentieth of it in degrees per step

    // The impulse along its own up and right, given by the spawner.
    float LaunchForce = 0, LateralForce = 0;

    void Initialize() override;
    void OnFrame() override;
    void OnPhysicsStep() override;

protected:
    SceneObject* Target() override { return nullptr; }

private:
    void Throw();
    void ShowThrown(bool isThrown);

    float _startHeight = 0;
    bool _wasForceApplied = false;
};
