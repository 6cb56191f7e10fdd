#pragma once
#include "level/objects/LevelObject.h"

class Projectile;
class SpriteAnimation;

// Once activated it goes round and round: makes a projectile, lifts it to its mouth, waits, launches it
// along its up, and rests. Each state has a flipbook; one that does not loop is waited for.
class ProjectileSpawner : public LevelObject {
public:
    enum class SpawnState { Idle, Spawning, Shooting };

    Ref<Projectile> ProjectileTemplate;
    int Ammo = -1;  // below 0: without end

    // ---- idle ----
    Ref<SpriteAnimation> IdleAnimation;
    float RateOfFire = 2;  // seconds of rest after a shot

    // ---- spawning ----
    Ref<SpriteAnimation> SpawnAnimation;
    Ref<ParticleSystem> SpawnParticles;
    float StartHeightOffset = 0;         // where the projectile appears
    float LaunchHeight = 0;              // and where it is lifted to
    float PrepareLaunchSpeed = 300;      // with 0 it never gets there
    float PauseTimeBeforeLaunch = 1;     // seconds after the lift
    float HideProjectileForSeconds = 0;  // after it was made
    bool LaunchOnShow = false;           // at the end of that time
    bool EnableShake = false;
    float ShakeAmplitude = 0, ShakeDuration = 0;
    Ref<SceneObject> ShakableObject;

    // ---- shooting ----
    Ref<SpriteAnimation> ShootingAnimation;
    float PauseBeforeReturnToIdle = 0.2f;

    SpawnState State() const { return _state; }
    virtual Vector2 LaunchDirection() const { return Node().Up(); }

    void InitializeSync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void Terminate() override;
    void OnFrame() override;

protected:
    // ---- the steps of a shot ----
    virtual void SpawnProjectile();
    virtual void ToggleProjectileVisibility(bool show);
    virtual bool ReadyProjectile();  // once a frame, until it answers that the projectile is ready
    virtual void LaunchProjectile();
    void LaunchProjectile(Projectile& projectile);

    // A projectile that burst while it was held is back in the pool, and may be another spawner's by now.
    bool Holds(const Projectile* projectile) const;
    Projectile* HeldProjectile() const { return Holds(_projectile) ? _projectile.Get() : nullptr; }

private:
    Task SpawnerSequence();
    SpriteAnimation* SwapAnimationSprites(SpawnState state);  // answers with the flipbook to wait for
    bool IsStateFinished(float delay, const SpriteAnimation* animation);
    void RemoveProjectile();
    void UpdateHiding();
    void StartShake();
    void UpdateShake();

    Ref<Projectile> _projectile;  // made and not yet launched
    SpawnState _state = SpawnState::Idle;
    bool _canShoot = false;
    Vector2 _liftSpeed{0, 0};
    float _stateTimer = 0;         // seconds of the present wait
    bool _flagChangeState = true;  // between two waits
    bool _isProjectileHidden = false;
    float _hideProjectileTimer = 0;
    bool _isShaking = false;
    float _shakeTime = 0, _shakeDelay = 0;
    Vector2 _basePosition{0, 0};  // of what shakes
};
