#pragma once
#include "level/objects/LevelObject.h"

// Hangs above the way. When the ball comes it trembles, sinks a little and drops; on the ball or on the
// ground it shatters.
class FallingSpikes : public LevelObject {
public:
    Ref<SceneObject> Sprite;           // below the body's object
    Ref<SceneObject> FallAnchorPoint;  // where the picture has sunk to when it drops
    std::vector<Ref<engine::Rigidbody>> Shards;
    Ref<engine::Rigidbody> Rigidbody;
    Ref<Collider> FallTrigger;      // relays "awake"
    Ref<Collider> DamageCollider;   // relays "break"
    float FallDelay = 0.5f;         // seconds of trembling
    float UnbreakableDelay = 0.1f;  // seconds after the drop in which only the ball shatters it
    float BounceSpeed = 200;
    float LifetimeToRemove = 0.1f;  // share of the full bar
    float ZAfterFall = 0;
    LayerMask HurtableLayers{0};  // shatter it at any time

    bool IsBreakable() const { return IsActivated && _isBreakable && _fallDelay <= 0; }

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void OnActivated() override;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override;
    void CustomOnContactBegan(const Contact& contact, const std::string& parameter) override;

private:
    void ResetRigidbody();
    void StopRigidbody();
    Task ActivateFall();
    void Shatter();
    void ShowBrokenShards(bool show);
    Task DisableShards();
    void PlayFallSound() const;
    void PlayBreakSound() const;

    float _fallDelay = 0;  // seconds left
    bool _isBreakable = false;
    bool _isShattered = false;
    std::vector<Vector2> _shardPlaces;  // from the picture
};
