#pragma once
#include <optional>

#include "level/objects/ObjectBase.h"

// A collected time orb on its way to the lifetime gauge.
class UICollectedTimeOrb : public ObjectBase {
public:
    Ref<SpriteRenderer> Sprite;
    Ref<TrailRenderer> Trail;
    float MoveSpeed = 600;
    float MinExplosionDuration = 0.15f, MaxExplosionDuration = 0.35f;  // seconds
    Vector2 StartOrbScale{1, 1}, ExplosionOrbScale{1, 1}, HudOrbScale{1, 1}, DeathOrbScale{0, 0};
    float DeathSquaredDistanceFromDestination = 1600;
    float TrailWidth = 10;             // at scale 1
    int SortingOrderScaledTime = 199;  // behind the HUD
    int SortingOrderUnscaledTime = 201;
    int SortingOrderBehindBall = 8;  // until it is clear of the ball
    float ClearOfBall = 64;          // from its middle. A burst, often in slow motion, starts as a ring of that size

    bool UseUnscaledDeltaTime = false;  // it flies also while the game is paused

    void AddExplosionEffect();  // first it bursts away
    void Initialize() override;
    void OnFrame() override;

private:
    void UpdateOrder(Vector2 middleOfView);
    void Approach(Vector2 velocity, Vector2 scale, float velocityRate, float scaleRate, float deltaTime);

    float _explosionEffectRemainingTime = 0;
    Vector2 _currentExplosionDirection{0, 0};
    Vector2 _currentVelocity{0, 0};    // units per frame
    std::optional<Vector2> _lastView;  // where the camera was
};
