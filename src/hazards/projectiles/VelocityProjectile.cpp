/*
 * Keeps the body kinematic until the launch, then makes it dynamic and gives it a single impulse.
 * The throw waits for OnFrame, by which time the spawner has filled in the forces. Initialize
 * undoes all of this for the next use from the pool.
 */
#include "hazards/projectiles/VelocityProjectile.h"

COMPONENT(VelocityProjectile, Projectile, ProjectileBody, PreLaunchSprite, PostLaunchedSprite, RotationSpeed)

void VelocityProjectile::Initialize() {
    Projectile::Initialize();
    ProjectileBody->SetType(BodyType::Kinematic);
    ProjectileBody->SetVelocity({0, 0});  // of its last flight
    ProjectileBody->SetAngularVelocity(0);
    ShowThrown(false);
    PostLaunchedSprite->Node().SetLocalRotation(0);
    _wasForceApplied = false;
}

void VelocityProjectile::OnFrame() {
    constexpr float LongestFall = 3000;  // beyond it the ground was taken away with its pattern
    if (!IsLaunched()) return;
    if (!_wasForceApplied) return Throw();
    // The distance counts upwards as well as downwards from the height of the throw.
    if (std::abs(Node().Position().y - _startHeight) > LongestFall) PoolManager::Instance()->Recycle(this);
}

void VelocityProjectile::Throw() {
    _startHeight = Node().Position().y;
    ShowThrown(true);
    ProjectileBody->SetType(BodyType::Dynamic);
    ProjectileBody->AddLocalImpulse(Direction + Vector2(LateralForce, LaunchForce));
    _wasForceApplied = true;
}

void VelocityProjectile::OnPhysicsStep() {
    if (!IsLaunched() || !HasExitedSpawner) return;
    // A lateral force of 0 spins the same way as a positive one.
    float side = LateralForce < 0 ? -1.f : 1.f;
    PostLaunchedSprite->Node().Turn(RotationSpeed / 20 * side);
}

void VelocityProjectile::ShowThrown(bool isThrown) {
    PreLaunchSprite->Node().SetActive(!isThrown);
    PostLaunchedSprite->Node().SetActive(isThrown);
}
