#pragma once
#include "level/objects/LevelObject.h"

class LunsaRagdollSkin;
class SpriteAnimation;
class Vazi;

// The rider once she has fallen off. She may be kicked on a few times, until she lies still or comes no
// further. Sits on her torso, so that she is where her torso is.
class LunsaRagdoll : public LevelObject {
public:
    Ref<Rigidbody> BodyTorso;
    Ref<LunsaRagdollSkin> RagdollSkin;
    float StoppedWaitTime = 1, StoppedWaitTimeWithKicks = 5;
    float GoingBackwardWaitTime = 5, GoingBackwardWaitTimeWithKicks = 8;
    float KickForce = 700;  // units per second
    int KickCount = 3, EventKickCount = 6;
    float WaitTimeBetweenKicks = 0.5f;
    float HurtFXDistance = 20;
    Ref<ParticleSystem> StarParticles;
    Ref<SpriteAnimation> ElectricReaction;
    Ref<::Vazi> Vazi;  // that she fell from
    bool HasStoppedMoving = false;

    void Init();
    bool HasKickLeft() const { return _kickCount < _maxKickCount; }
    bool CanKick() const { return HasKickLeft() && _waitTimeBetweenKicks <= 0 && _electifiedTime <= 0; }
    int KickCountLeft() const { return _maxKickCount - _kickCount; }
    float KickAngle() const { return _kickAngle; }
    void ApplyKickEffect(float angle);
    void StartElectrifiedEffect(Vector2 newVelocity);

    // Of all her bodies.
    void SetVelocity(Vector2 velocity);
    void SetDrag(float drag);
    void SetLayer(int layer);
    void SetColor(Color color);
    void SetVisibility(bool visible);
    void SetAngularVelocity(float degreesPerSecond);
    void SetGravityScale(float scale);
    void MoveTowards(Vector2 position);  // in the next step

    void OnWake() override;
    void OnFrame() override;

private:
    bool LiesInBarrier() const;
    void CheckRest();
    void CheckProgress();
    void CheckShock();

    std::vector<Ref<Rigidbody>> _rigidBodies;
    std::vector<Ref<SpriteRenderer>> _renderers;
    float _zeroVelocityTime = 0, _goingBackwardTime = 0;
    float _lastDistanceDone = 0;
    int _kickCount = 0, _maxKickCount = 0;
    float _kickAngle = 0;
    float _waitTimeBetweenKicks = 0;
    Vector2 _velocityAfterElectrified{0, 0};
    float _electifiedTime = 0;
};
