/*
 * Hands its two forces to each projectile that it launches, and can mirror the sideways one
 * between shots. The forces come from the pattern's saved data where it has them, else from the
 * template.
 */
#include "hazards/projectiles/VelocityProjectileSpawner.h"

#include "hazards/projectiles/VelocityProjectile.h"
#include "level/patterns/PatternObjectData.h"

COMPONENT(VelocityProjectileSpawner, ProjectileSpawner, LaunchForce, LateralForce, AlternateLateralDirection)

static const std::string LaunchKey = "LaunchForce", LateralKey = "LateralForce",
                         AlternateKey = "AlternateLateralDirection";

void VelocityProjectileSpawner::InitializeSync(bool inPlayMode) {
    ProjectileSpawner::InitializeSync(inPlayMode);
    if (!PatternObjectData) return;
    const AdditionalData& data = PatternObjectData->AdditionalData;
    LaunchForce = data.Number(LaunchKey).value_or(LaunchForce);
    LateralForce = data.Number(LateralKey).value_or(LateralForce);
    AlternateLateralDirection = data.Flag(AlternateKey).value_or(AlternateLateralDirection);
}

void VelocityProjectileSpawner::Save() {
    ProjectileSpawner::Save();
    AdditionalData& data = PatternObjectData->AdditionalData;
    data.Set(LaunchKey, LaunchForce);
    data.Set(LateralKey, LateralForce);
    data.Set(AlternateKey, AlternateLateralDirection);
}

void VelocityProjectileSpawner::LaunchProjectile() {
    // Fetched first, because the base launch lets go of the projectile and HeldProjectile would
    // then answer null.
    auto* thrown = dynamic_cast<VelocityProjectile*>(HeldProjectile());
    ProjectileSpawner::LaunchProjectile();
    if (!thrown) return;
    // Setting these after the launch is in time, since the projectile reads them only in its own
    // OnFrame.
    thrown->LaunchForce = LaunchForce;
    thrown->LateralForce = LateralForce;
    // A force of 50 goes 50, -50, 50 from shot to shot.
    if (AlternateLateralDirection) LateralForce = -LateralForce;
}
