/*
 * Turns a base towards the rider or the ball within two limits, and sends the held projectile
 * along the base's up. In play, OnFrame aims except while shooting; in the editor it draws the
 * limits instead. The limits travel in the pattern's additional data, written by Save and read by
 * InitializeSync.
 */
#include "hazards/projectiles/AimingProjectileSpawner.h"

#include "hazards/projectiles/Projectile.h"
#include "level/patterns/PatternObjectData.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(AimingProjectileSpawner, ProjectileTriggerSpawner, SpawnerSprite, AimSpeed, ClockwiseClampAngle,
          CounterClockwiseClampAngle, AngleLineRenderer, RotationBase)

static const std::string ClockwiseKey = "ClockwiseClampAngle", CounterClockwiseKey = "CounterClockwiseClampAngle";

void AimingProjectileSpawner::InitializeSync(bool inPlayMode) {
    ProjectileTriggerSpawner::InitializeSync(inPlayMode);
    if (PatternObjectData) {
        const AdditionalData& data = PatternObjectData->AdditionalData;
        // A limit missing from the pattern keeps the value the object already has.
        ClockwiseClampAngle = data.Number(ClockwiseKey).value_or(ClockwiseClampAngle);
        CounterClockwiseClampAngle = data.Number(CounterClockwiseKey).value_or(CounterClockwiseClampAngle);
    }
    _isPlaying = inPlayMode;
    AngleLineRenderer->Node().SetActive(!inPlayMode);
}

Steps<> AimingProjectileSpawner::InitializeAsync(bool inPlayMode) {
    co_yield ProjectileTriggerSpawner::InitializeAsync(inPlayMode);
    co_yield Empty;
    // Without a game manager there is no ball, and the turret keeps its rotation.
    _vazi = GameManager::Instance() ? GameManager::Instance()->Vazi() : nullptr;
    SetEnabled(true);  // also while it is edited, to draw its limits
}

void AimingProjectileSpawner::Save() {
    ProjectileTriggerSpawner::Save();
    // Needs pattern data to be present. The keys must be those that InitializeSync reads.
    PatternObjectData->AdditionalData.Set(ClockwiseKey, ClockwiseClampAngle);
    PatternObjectData->AdditionalData.Set(CounterClockwiseKey, CounterClockwiseClampAngle);
}

// ---- aiming ----

void AimingProjectileSpawner::OnFrame() {
    ProjectileTriggerSpawner::OnFrame();
    if (!_isPlaying) return DrawLineRenderer();
    // The aim is frozen while shooting, so the base does not turn under a shot.
    if (_vazi && State() != SpawnState::Shooting) SetAimAngle();
}

void AimingProjectileSpawner::SetAimAngle() {
    // The rider is the target if the ball has a ragdoll; otherwise the ball itself.
    Vector2 aim = _vazi->LastRagdoll ? _vazi->LastRagdoll->Node().Position() : _vazi->Position();
    // Measured from straight up, the zero of the node's rotation.
    float wanted = SignedAngle({0, 1}, aim - RotationBase->Position());
    float turned = BlendedAngle(RotationBase->Rotation(), wanted, Time::Delta() * AimSpeed);
    // Clamped after blending, so the base stops at its limit even while the target moves on.
    RotationBase->SetRotation(Clamped(turned));
    // The held projectile must learn of each turn, as it keeps its own Direction.
    if (Projectile* held = HeldProjectile()) held->Direction = LaunchDirection();
}

// At rest it aims along the spawner's up. Beyond its limits it takes the one on the same side of that.
float AimingProjectileSpawner::Clamped(float angle) const {
    float rest = Node().Rotation();
    // Brings the difference into -180 to 180, so that the limits work across the full turn. With a
    // rest of 170, an angle of -170 is -340 away, which becomes 20 and lies within a limit of 45.
    float fromRest = std::remainder(angle - rest, 360.f);
    // Both limits are given as positive numbers. With a rest of 0 and limits of 45, an angle of
    // 100 becomes 45 and one of -100 becomes -45.
    return rest + std::max(std::min(fromRest, ClockwiseClampAngle), -CounterClockwiseClampAngle);
}

void AimingProjectileSpawner::DrawLineRenderer() {
    constexpr Vector2 Ray(0, 100);
    // A V of two rays from the middle, with the same signs as in Clamped: the clockwise limit is
    // added, the other taken off.
    AngleLineRenderer->Points = {Rotated(Ray, ClockwiseClampAngle), {0, 0}, Rotated(Ray, -CounterClockwiseClampAngle)};
}

// ---- shooting ----

void AimingProjectileSpawner::SpawnProjectile() {
    ProjectileTriggerSpawner::SpawnProjectile();
    // Relies on the base class having just made the held projectile.
    SceneObject& held = HeldProjectile()->Node();
    // Below the base it turns along with every change of aim.
    held.SetParent(RotationBase);
    // Its node points against the launch direction; flight follows Direction, not the node's up.
    held.SetUp(-RotationBase->Up());
}

void AimingProjectileSpawner::LaunchProjectile() {
    // Set before the base class launches it, so the shot leaves along the base's present up even
    // if no aiming took place.
    if (Projectile* held = HeldProjectile()) held->Direction = LaunchDirection();
    ProjectileTriggerSpawner::LaunchProjectile();
}
