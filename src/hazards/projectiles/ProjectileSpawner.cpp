/*
 * Runs the shots as a task that waits frame by frame, while OnFrame advances the timers on which
 * those waits depend. The sequence swaps the flipbook, makes the projectile, lifts it, pauses,
 * launches it and rests. A projectile counts as held only while it is below this node, so
 * launching it or losing it to the pool ends the hold, and the steps ask again before they touch
 * it. The virtual steps let derived spawners change what is made and how it leaves.
 */
#include "hazards/projectiles/ProjectileSpawner.h"

#include "hazards/damage/MoverHelper.h"
#include "hazards/projectiles/Projectile.h"
#include "presentation/animation/SpriteAnimation.h"

COMPONENT(ProjectileSpawner, LevelObject, ProjectileTemplate, Ammo, (IdleAnimation, OptionalReference), RateOfFire,
          (SpawnAnimation, OptionalReference), (SpawnParticles, OptionalReference), StartHeightOffset, LaunchHeight,
          PrepareLaunchSpeed, PauseTimeBeforeLaunch, HideProjectileForSeconds, LaunchOnShow, EnableShake,
          ShakeAmplitude, ShakeDuration, (ShakableObject, OptionalReference), (ShootingAnimation, OptionalReference),
          PauseBeforeReturnToIdle)

// ---- in and out of a level ----

void ProjectileSpawner::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    if (ShakableObject) _basePosition = ShakableObject->LocalPosition();
    // Makes the first wait start its timer from zero.
    _flagChangeState = true;
    _canShoot = inPlayMode;
    SwapAnimationSprites(SpawnState::Idle);
}

void ProjectileSpawner::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    LevelObject::PostInitObjectLinking(inPlayMode, objects);
    // Only play starts the sequence, and it still idles until the object is activated.
    if (inPlayMode) StartTask(SpawnerSequence());
}

void ProjectileSpawner::Terminate() {
    LevelObject::Terminate();
    // Only a projectile that is still held goes back; a launched one has another parent and flies
    // on.
    if (Projectile* held = HeldProjectile()) PoolManager::Instance()->Recycle(held);
    _projectile = nullptr;
}

// ---- shot after shot ----

Task ProjectileSpawner::SpawnerSequence() {
    while (!IsActivated) co_await NextFrame();
    // The count stops at exactly 0: Ammo 3 gives three shots, while -1 goes on to -2 and so never
    // meets it.
    for (int shotsLeft = Ammo; _canShoot && shotsLeft != 0; --shotsLeft) {
        Ref<SpriteAnimation> animation = SwapAnimationSprites(SpawnState::Spawning);
        SpawnProjectile();
        StartShake();
        while (!ReadyProjectile()) co_await NextFrame();
        while (!IsStateFinished(PauseTimeBeforeLaunch, animation)) co_await NextFrame();

        bool isHeld = HeldProjectile() != nullptr;  // else it left when it was shown, or it burst
        animation = SwapAnimationSprites(isHeld ? SpawnState::Shooting : SpawnState::Idle);
        if (isHeld) LaunchProjectile();
        while (!IsStateFinished(PauseBeforeReturnToIdle, animation)) co_await NextFrame();

        SwapAnimationSprites(SpawnState::Idle);
        while (!IsStateFinished(RateOfFire, nullptr)) co_await NextFrame();
    }
}

// Each wait counts from the first time that it asks.
bool ProjectileSpawner::IsStateFinished(float delay, const SpriteAnimation* animation) {
    // The flag is set when a wait ends, so the first question of the next wait resets the timer.
    // That answer clears the flag, and OnFrame counts from then on. As the comparison is strict,
    // even a delay of 0 has to wait for time to pass.
    if (_flagChangeState) _stateTimer = 0;
    // A looping flipbook never ends by itself, so it must not hold up the sequence; without one
    // the delay alone decides.
    bool hasPlayed = !animation || animation->Loop || !animation->Playing;
    _flagChangeState = hasPlayed && _stateTimer > delay;
    return _flagChangeState;
}

void ProjectileSpawner::OnFrame() {
    if (!_flagChangeState) _stateTimer += Time::Delta();
    UpdateHiding();
    // Catches a projectile that burst while held; a normal launch has already cleared the pointer.
    if (_projectile && !HeldProjectile()) RemoveProjectile();
    UpdateShake();
}

// ---- the projectile ----

void ProjectileSpawner::SpawnProjectile() {
    Vector2 direction = LaunchDirection();
    _projectile =
        PoolManager::Instance()->Create(ProjectileTemplate, Node().Position() + direction * StartHeightOffset);
    _projectile->LaunchDirection = _projectile->Direction = direction;
    _projectile->SetAngle(direction);
    _projectile->Node().SetParent(&Node());
    // The lift builds up its speed over several frames, so each projectile has to start from rest.
    _liftSpeed = {0, 0};
    ToggleProjectileVisibility(false);
}

bool ProjectileSpawner::Holds(const Projectile* projectile) const {
    return projectile && projectile->Node().IsBelow(&Node());
}

bool ProjectileSpawner::ReadyProjectile() {
    Projectile* held = HeldProjectile();
    // The height is measured in the spawner's own space, which is why the projectile is parented
    // to it first. A lost projectile counts as ready, or the sequence would wait forever.
    if (!held || held->Node().LocalPosition().y >= LaunchHeight) return true;
    _liftSpeed = MoverHelper::AccelerateTowards(_liftSpeed, LaunchDirection() * PrepareLaunchSpeed, PrepareLaunchSpeed);
    held->Node().MoveInWorld(_liftSpeed * Time::Delta());
    return false;
}

void ProjectileSpawner::ToggleProjectileVisibility(bool show) {
    if (HideProjectileForSeconds == 0) return;
    _isProjectileHidden = !show;
    _hideProjectileTimer = 0;
    if (Projectile* held = HeldProjectile()) held->Node().SetActive(show);
    // The call is virtual, so a derived spawner launches in its own way here too.
    if (show && LaunchOnShow) LaunchProjectile();
}

void ProjectileSpawner::UpdateHiding() {
    if (!_isProjectileHidden) return;
    if (_hideProjectileTimer < HideProjectileForSeconds)
        _hideProjectileTimer += Time::Delta();
    else
        ToggleProjectileVisibility(true);
}

void ProjectileSpawner::LaunchProjectile() {
    Projectile* held = HeldProjectile();
    if (!held) return;
    LaunchProjectile(*held);
    RemoveProjectile();
}

void ProjectileSpawner::LaunchProjectile(Projectile& projectile) {
    if (projectile.HasImpacted()) return;
    // The pause can end before the hiding time does, so the projectile may still be inactive.
    projectile.Node().SetActive(true);
    projectile.Launch();
    // Leaving this node also makes Holds answer false from here on.
    projectile.Node().SetParent(PoolManager::Instance()->ActiveRoot);  // it outlives the pattern
}

void ProjectileSpawner::RemoveProjectile() {
    _projectile = nullptr;
    // With its time used up, a running shake puts the object back at its base position in the next
    // UpdateShake.
    _shakeTime = ShakeDuration;
    if (SpawnParticles) SpawnParticles->Stop();
}

// ---- how it looks ----

SpriteAnimation* ProjectileSpawner::SwapAnimationSprites(SpawnState state) {
    _state = state;
    SpriteAnimation* own = nullptr;
    if (state == SpawnState::Spawning) own = SpawnAnimation;
    if (state == SpawnState::Shooting) own = ShootingAnimation;

    // A state without a flipbook shows the idle one but returns null, so the sequence waits for
    // its delay alone.
    SpriteAnimation* shown = own ? own : IdleAnimation.Get();
    for (SpriteAnimation* animation : {IdleAnimation.Get(), ShootingAnimation.Get(), SpawnAnimation.Get()})
        if (animation) animation->Node().SetActive(animation == shown);

    // One that also served the state before plays on.
    SpriteAnimation* before = state == SpawnState::Shooting ? SpawnAnimation : IdleAnimation;
    if (own && own != before) own->ResetAnimation(true);
    if (state == SpawnState::Spawning && SpawnParticles) SpawnParticles->Play();
    return own;
}

void ProjectileSpawner::StartShake() {
    _isShaking = EnableShake && ShakableObject;
    _shakeTime = 0;
    _shakeDelay = PauseTimeBeforeLaunch - ShakeDuration;
}

void ProjectileSpawner::UpdateShake() {
    if (!_isShaking || Time::Delta() == 0) return;
    // This also catches a duration of 0 before the division below.
    if (_shakeTime >= ShakeDuration) {
        ShakableObject->SetLocalPosition(_basePosition);
        _isShaking = false;
        return;
    }
    _shakeTime += Time::Delta();
    if (_shakeTime < _shakeDelay) return;
    // The shake swells with time: with amplitude 4 and duration 2, it reaches 2 to either side
    // after one second.
    float amplitude = ShakeAmplitude * _shakeTime / ShakeDuration;
    Vector2 offset(Random::Range(-amplitude, amplitude), Random::Range(-amplitude, amplitude));
    ShakableObject->SetLocalPosition(_basePosition + offset);
}
