#pragma once
#include "hazards/projectiles/ProjectileSpawner.h"

// Throws its projectiles in an arc.
class VelocityProjectileSpawner : public ProjectileSpawner {
public:
    float LaunchForce = 0, LateralForce = 0;  // the impulse along its up and its right
    bool AlternateLateralDirection = false;   // to either side in turn

    void InitializeSync(bool inPlayMode) override;
    void Save() override;

protected:
    void LaunchProjectile() override;
};
