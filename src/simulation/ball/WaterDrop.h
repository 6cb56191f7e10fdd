#pragma once
#include "level/objects/ObjectBase.h"

class FXBase;

// A drop that flies, shrinks and fades. One that meets the ground bursts, or slides along it.
class WaterDrop : public ObjectBase {
public:
    using Sprites = std::vector<std::shared_ptr<Sprite>>;

    Ref<SpriteRenderer> Visual;
    Ref<SceneObject> Collider;
    Sprites VelocitySprites;                 // by speed, while it slides along nothing
    Sprites VelocitySpritesSide;             // by speed, while it does
    Sprites VelocitySpritesShrink;           // for the end of its life
    Sprites VelocitySpritesUnderWater;       // in place of the ones for sliding
    float LifetimeMin = 0, LifetimeMax = 0;  // seconds; a maximum of 0: for ever
    float ZOffsetOverColorValue = 0;
    float ShrinkThreshold = 0.5f;   // share of its life left
    bool CollisionEnabled = false;  // then two drops in five collide
    std::vector<Ref<WaterDrop>> RandomDropSpawnedOnHit;
    Ref<FXBase> FXOnHit;
    int NumberOfDropsSpawnedOnHitMin = 1, NumberOfDropsSpawnedOnHitMax = 4;
    bool DestroyOnHit = true;  // bursts; else slides
    std::shared_ptr<Gradient> Colors, GhostColors;
    float ColorValue = 0.5f;  // place in the gradient at full lifetime

    // ---- of one drop, set by who sends it ----
    bool IsUnderWater = false;
    float VisualAngle = 0;  // radians; with the next, instead of the direction of flight
    bool UseVisualAngle = false;
    Vector2 ReferenceVelocity{0, 0};  // of what it moves along with; its speed counts from there
    float Damping = 0;                // share of the velocity left after a second; 0: all of it

    Rigidbody& RigidBody() const { return *_rigidBody; }
    float Lifetime() const { return _originalLifetime; }
    void SetLifetime(float seconds) { _lifetimeLeft = _originalLifetime = seconds; }
    float GetLifetimeRatio() const { return _originalLifetime > 0 ? _lifetimeLeft / _originalLifetime : 1; }
    void SetIsGhostReplayWater(bool isGhost);  // paler, and never collides
    void SetCollisionEnabled(bool enabled);
    void SetColorModifier(Color color) { _colorModifier = color; }
    void SetColor(float ratio);
    void SetVelocity(Vector2 velocity);
    void UpdateLifetime();  // the steps of each frame that end it
    void UpdateDestroy();

    void OnWake() override { _rigidBody = Get<Rigidbody>(); }
    void Initialize() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnContactBegan(const Contact& contact) override;

protected:
    void UpdateSprite();
    virtual void UpdateColor();

    bool _toDestroy = false;   // at the end of the frame
    int _side = 0;             // of the surface that it slides along: -1 or 1
    Vector2 _lastSpeed{0, 0};  // at the last step

private:
    void Burst(Vector2 normal);

    Ref<Rigidbody> _rigidBody;
    float _lifetimeLeft = 0, _originalLifetime = 0;
    Vector2 _lastGroundCollisionPosition{0, 0};
    float _currentColorValue = 1;  // in steps of a third
    Color _colorModifier;
    bool _isGhostReplayWater = false;
};
