#pragma once
#include "level/objects/ObjectBase.h"

class FXBase;
class SoundPlayer;

// What a spawner takes from the pool, holds ready and launches. It throws back the ball that it touches
// and bursts; the damage is its explosion's.
class Projectile : public ObjectBase {
public:
    // ---- set by the template ----
    LayerMask CollisionLayersToIgnore{0};
    LayerMask AffectsLayers{0};
    LayerMask SpawnerLayer{0};  // when a contact with it ends, it is out of its spawner
    LayerMask DisableLayer{0};  // zones in which it bursts
    Ref<FXBase> Explosion;
    bool FXOnOtherCollider = false;  // a hit ball has the explosion on its collider, not where they met
    float ExplosionZPosition = -30;
    int ExplosionsMin = 1, ExplosionsMax = 1;
    bool WaitForSpawnerExit = false;
    Ref<::SoundPlayer> SoundPlayer;
    float BounceVaziSpeed = 250, BounceLunsaSpeed = 150;
    float MaxSpeed = 250;
    float Acceleration = 1000;  // below three times MaxSpeed it never gets there
    bool IsHoming = false;
    float StartingRotation = -180;          // added to the angle of its flight: -90 for a picture that points up
    float MaxLifetime = 5;                  // seconds of flight
    float ExpirationExplosionDelay = 0.6f;  // and so many more until it bursts
    Ref<SpriteRenderer> Image;

    // ---- set by the spawner ----
    Vector2 Direction{0, 0};
    Vector2 LaunchDirection{0, 0};

    bool HasExitedSpawner = false;

    void Launch();
    void SetAngle(Vector2 direction);
    bool IsLaunched() const { return _launched; }
    bool HasImpacted() const { return _hasImpacted; }
    bool IsLifetimeExpired() const { return _lifetime >= MaxLifetime; }
    float ExpirationTime() const { return _lifetime - MaxLifetime; }  // seconds since then

    void Initialize() override;
    void Terminate() override;
    void OnFrame() override;
    void OnContactBegan(const Contact& contact) override { HandleCollision(contact); }
    void OnContactStaying(const Contact& contact) override;
    void OnContactEnded(const Contact& contact) override { OnTriggerExited(*contact.Other); }
    void OnTriggerStaying(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

protected:
    virtual void SetLaunched(bool launched) { _launched = launched; }
    virtual SceneObject* Target();  // that it homes on
    virtual void Move();
    virtual void OnImpact(Vector2 center, Vector2 normal, bool isVaziCollision);

private:
    void HandleCollision(const Contact& contact);
    bool TryBounce(const Contact& contact, Vector2 normal) const;  // false: it was not the ball
    Vector2 ImpactPoint(const Contact& contact, bool isVaziCollision) const;
    void Explode(Vector2 center, Vector2 up, bool isVaziCollision) const;
    static void InitializeExplosionHurt(FXBase& effect);

    bool _launched = false;
    bool _hasImpacted = false;
    Vector2 _speed{0, 0};
    Ref<SceneObject> _target;
    float _lifetime = 0;  // seconds since the launch
};
