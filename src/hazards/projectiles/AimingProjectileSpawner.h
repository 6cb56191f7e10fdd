#pragma once
#include "hazards/projectiles/ProjectileTriggerSpawner.h"

class Vazi;

// A turret. It follows the ball as far as its limits allow, and holds still while it shoots.
class AimingProjectileSpawner : public ProjectileTriggerSpawner {
public:
    Ref<SpriteRenderer> SpawnerSprite;  // its foot; stands still
    float AimSpeed = 3;                 // share of the missing angle per second
    // Degrees from its aim at rest: the first is added to the angle, the second taken from it.
    float ClockwiseClampAngle = 45, CounterClockwiseClampAngle = 45;
    Ref<LineRenderer> AngleLineRenderer;  // shows the limits while a pattern is edited
    Ref<SceneObject> RotationBase;        // turns, with the held projectile below it

    Vector2 LaunchDirection() const override { return RotationBase->Up(); }

    void InitializeSync(bool inPlayMode) override;
    Steps<> InitializeAsync(bool inPlayMode) override;
    void Save() override;
    void OnFrame() override;

protected:
    void SpawnProjectile() override;
    void LaunchProjectile() override;

private:
    void SetAimAngle();
    float Clamped(float angle) const;
    void DrawLineRenderer();

    bool _isPlaying = false;
    Ref<Vazi> _vazi;
};
