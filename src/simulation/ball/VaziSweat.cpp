// The drops that the ball sheds: a jet while it thrusts, drops that run around the rim to feed it, and
// small ones flung off by its spin. All count fractions, so that rates do not depend on steps.
#include <cmath>

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ball/VaziSweatDrop.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/Lunsa.h"

static Vector2 Direction(float radians) { return {std::cos(radians), std::sin(radians)}; }
static Vector2 Perpendicular(Vector2 v) { return {-v.y, v.x}; }

template <class Drop>
Drop* Vazi::CreateDrop(const Ref<Drop>& original) const {
    Drop* drop = PoolManager::Instance()->Create(original);
    drop->SetColorModifier(ToxicColor);
    drop->SetIsGhostReplayWater(IsGhostReplay);
    return drop;
}

void Vazi::UpdateSweat() {
    // At a rate of 200 and a step of 0.02 seconds this adds 4 drops; what is below 1 waits for the
    // next step.
    _jetParticleCountToSpawn += _sweatParticleSpawnRate * Time::Step();
    if (_jetParticleCountToSpawn < 1) return;
    float angle = Lunsa->Angle() + 180;
    // The jet leaves opposite to the thrust. The ball's rotation is subtracted because
    // EvaluateCustomPoint expects a point in the soft body's own frame.
    Vector2 source = EvaluateCustomPoint(Rotated({Lunsa->DistanceFromVazi - 5, 0}, angle - SoftBody->Rotation()));
    for (; _jetParticleCountToSpawn >= 1; --_jetParticleCountToSpawn) EmitJetDrop(source, angle);
}

// Half of them wobble, and live the shorter the more they do.
void Vazi::EmitJetDrop(Vector2 source, float angle) {
    float wobble = Random::Range(0, 2) == 0 ? float(std::sin(60 * Time::Now())) : 0;
    float dropAngle = (angle + 20 * wobble) * DegreesToRadians;
    Vector2 direction = Direction(dropAngle), side = Perpendicular(direction);
    float off = Random::Range(-1.f, 1.f);
    source -= direction * Random::Range(0.f, 10.f);
    // Brightest in the middle of the jet at 1, down to 0.8 at its edges.
    float colorValue = (1 - std::abs(off)) * 0.2f + 0.8f;

    WaterDrop* drop = CreateDrop(SweatPackWaterDropTemplate);
    drop->Node().SetPosition(source + side * (4 * off));
    drop->IsUnderWater = IsUnderwater;
    drop->VisualAngle = dropAngle;
    drop->UseVisualAngle = true;
    drop->SetVelocity(direction * 500.f + SoftBody->Velocity());
    drop->SetColor(colorValue);
    drop->SetLifetime(drop->Lifetime() * (1 - std::abs(wobble)));

    if (Random::Range(0, 10) != 0) return;
    WaterDrop* droplet =
        CreateDrop(Random::Range(0, 2) ? SweatPackWaterDroplet2Template : SweatPackWaterDroplet1Template);
    // Starts outside the jet, which reaches only 4 to either side, and on the side where its drop
    // lies.
    droplet->Node().SetPosition(source + side * (off < 0 ? -7.f : 7.f));
    Vector2 spread = direction + side * (2 * Random::Range(-1.f, 1.f));
    droplet->SetVelocity(spread * Random::Range(50.f, 100.f) + SoftBody->Velocity());
    droplet->SetColor(colorValue);
}

void Vazi::UpdateRotatingSweat() {
    // A quarter of the jet's rate: 200 gives 50 drops a second.
    _sweatParticleCountToSpawn += _sweatParticleSpawnRate * 0.25f * Time::Step();
    for (; _sweatParticleCountToSpawn >= 1; --_sweatParticleCountToSpawn) {
        VaziSweatDrop* drop = CreateDrop(SweatPackSweatDropTemplate);
        drop->Vazi = this;
        drop->IsUnderWater = IsUnderwater;
        drop->AngleDeg = Random::Range(0.f, 2 * Pi);
        drop->UseVisualAngle = true;
        drop->SetPositionFromAngle();
    }
}

void Vazi::UpdateSmallSweat() {
    float spin = SoftBody->AngularVelocity();
    // A ball at rest still sheds 50 / 450, about 11 drops a second; from a spin of 400 on it is
    // the full 100. Over the last seconds of lifetime this fades: full down to 1.5, half at 1,
    // none from 0.5.
    float effort = std::clamp((std::abs(spin) + 50) / 450, 0.f, 1.f);
    float dryness = std::clamp(Lifetime->Current() - 0.5f, 0.f, 1.f);
    _rotationSweatParticleSpawnRate += effort * dryness * 100 * Time::Step();
    float radius = Lunsa->DistanceFromVazi - 5;
    for (; _rotationSweatParticleSpawnRate >= 1; --_rotationSweatParticleSpawnRate) {
        float angle = Random::Range(0.f, 2 * Pi);
        if (_lastCollisionAngle >= 0)  // mostly just ahead of where it hit
            angle = _lastCollisionAngle + (std::pow(Random::Value(), 5.f) * 2 * Pi + 0.5f) * (spin < 0 ? -1.f : 1.f);
        Vector2 direction = Direction(angle);
        // The ball's velocity plus that of the turning rim, for which the spin has to be in
        // radians.
        Vector2 velocity = SoftBody->Velocity() + Perpendicular(direction) * (radius * spin * DegreesToRadians);

        WaterDrop* drop = CreateDrop(WaterDropTemplate);
        drop->Node().SetPosition(Position() + direction * radius);
        drop->RigidBody().SetGravityScale(Rigidbody->GravityScale());
        drop->SetVelocity(velocity);
        drop->Damping = 0.11f;
        drop->Visual->Node().SetLocalScale((glm::length(velocity) / 600 + 0.5f) * 0.35f);
        drop->SetColor(Random::Range(0.25f, 0.5f));
    }
    // Forgotten after one use, so that a hit steers only the drops of a single step.
    _lastCollisionAngle = -1;
}
