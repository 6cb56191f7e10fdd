/*
 * Flies a pooled sprite on a rigid body and picks its picture, angle and tint from speed, surface
 * side and share of life left. Physics steps store the velocity in _lastSpeed, contacts set _side
 * or burst the drop, and each frame draws from these. What ends a drop just sets _toDestroy;
 * UpdateDestroy, last in the frame, hands it back to the pool. Since drops are reused, Initialize
 * has to reset what an earlier life changed.
 */
#include "simulation/ball/WaterDrop.h"

#include <cmath>

#include "hazards/effects/FXBase.h"
#include "presentation/animation/SpriteAnimation.h"

COMPONENT(WaterDrop, ObjectBase, Visual, (Collider, OptionalReference), VelocitySprites, VelocitySpritesSide,
          VelocitySpritesShrink, VelocitySpritesUnderWater, LifetimeMin, LifetimeMax, ZOffsetOverColorValue,
          ShrinkThreshold, CollisionEnabled, RandomDropSpawnedOnHit, (FXOnHit, OptionalReference),
          NumberOfDropsSpawnedOnHitMin, NumberOfDropsSpawnedOnHitMax, DestroyOnHit, Colors, GhostColors, ColorValue)

void WaterDrop::Initialize() {
    ObjectBase::Initialize();
    _toDestroy = false;
    SetLifetime(Random::Range(LifetimeMin, LifetimeMax));
    IsUnderWater = UseVisualAngle = _isGhostReplayWater = false;
    VisualAngle = 0;
    ReferenceVelocity = {0, 0};
    Damping = 0;
    _rigidBody->SetVelocity({0, 0});
    _currentColorValue = 1;
    auto* original = dynamic_cast<WaterDrop*>(Template.Get());
    if (original) Node().SetDepth(original->Node().Depth());  // its colours have moved it
    // The roll reads the template's flag because the drop's own holds the result of its last roll;
    // reading that would leave fewer colliding drops with each reuse.
    SetCollisionEnabled(original && original->CollisionEnabled && Random::Value() <= 0.4f);
    UpdateSprite();
}

void WaterDrop::SetIsGhostReplayWater(bool isGhost) {
    _isGhostReplayWater = isGhost;
    SetCollisionEnabled(CollisionEnabled && !isGhost);
}

void WaterDrop::SetCollisionEnabled(bool enabled) {
    CollisionEnabled = enabled;
    if (Collider) Collider->SetActive(enabled);
}

void WaterDrop::SetColor(float ratio) {
    ColorValue = ratio;
    UpdateColor();
}

void WaterDrop::SetVelocity(Vector2 velocity) {
    _rigidBody->SetVelocity(velocity);
    UpdateSprite();
}

// ---- each frame ----

void WaterDrop::OnFrame() {
    UpdateSprite();
    UpdateColor();
    UpdateLifetime();
    UpdateDestroy();
}

void WaterDrop::UpdateLifetime() {
    if (LifetimeMax <= 0) return;
    _lifetimeLeft -= Time::Delta();
    if (_lifetimeLeft <= 0) _toDestroy = true;
}

void WaterDrop::UpdateDestroy() {
    if (_toDestroy) PoolManager::Instance()->Recycle(this);
}

void WaterDrop::UpdateSprite() {
    const Sprites& side = IsUnderWater ? VelocitySpritesUnderWater : VelocitySpritesSide;
    const Sprites& moving = VelocitySprites.empty() || (_side != 0 && !side.empty()) ? side : VelocitySprites;
    Vector2 velocity = _lastSpeed - ReferenceVelocity;
    float life = GetLifetimeRatio();
    bool isShrinking = !VelocitySpritesShrink.empty() && (life <= ShrinkThreshold || moving.empty());
    const Sprites& sprites = isShrinking ? VelocitySpritesShrink : moving;
    if (sprites.empty()) return;

    float share = 0;
    // Speed and life both count: at speed 60, life 0.75 and threshold 0.5 the share is 0.5 * 0.5 =
    // 0.25, which is sprite 2 of 8, counting from 0. Shrinking goes by life alone: 0.125 left
    // gives 0.75, sprite 6.
    if (!isShrinking && ShrinkThreshold < 1)
        share = std::min(glm::length(velocity) / 120, 1.f) * (life - ShrinkThreshold) / (1 - ShrinkThreshold);
    else if (isShrinking && life <= ShrinkThreshold && ShrinkThreshold > 0)
        share = 1 - life / ShrinkThreshold;
    float last = float(sprites.size() - 1);
    // A share of 1 would index one past the end, so it is held to the last sprite.
    Visual->Sprite = sprites[size_t(std::clamp(share * float(sprites.size()), 0.f, last))];

    bool isTurned = UseVisualAngle && &sprites != &VelocitySprites;
    float angle = isTurned ? VisualAngle : std::atan2(velocity.y, velocity.x);
    Visual->Node().SetLocalRotation(angle * RadiansToDegrees + 90);
    Visual->FlipX = _side == 1;
}

void WaterDrop::UpdateColor() {
    float before = _currentColorValue;
    _currentColorValue = std::nearbyint(ColorValue * GetLifetimeRatio() * 3) / 3;
    const auto& colors = _isGhostReplayWater ? GhostColors : Colors;
    Visual->Tint = (colors ? colors->Evaluate(_currentColorValue) : White) * _colorModifier;
    // Depth moves by the change alone, so it can follow the value up and down: with an offset of
    // 3, going from 1 to 2/3 adds 1.
    if (_currentColorValue != before)
        Node().SetDepth(Node().Depth() - ZOffsetOverColorValue * (_currentColorValue - before));
}

// ---- physics ----

void WaterDrop::OnPhysicsStep() {
    constexpr float Reach = 10;  // farther from its last contact it has left the surface
    if (CollisionEnabled && glm::distance(_rigidBody->Position(), _lastGroundCollisionPosition) > Reach) _side = 0;
    if (Damping != 0) {
        // The power makes the loss per second independent of the step length. Both velocities
        // shrink alike, and so does the difference that UpdateSprite measures.
        float left = std::pow(Damping, Time::Step());
        _rigidBody->SetVelocity(_rigidBody->Velocity() * left);
        ReferenceVelocity *= left;
    }
    _lastSpeed = _rigidBody->Velocity();
}

void WaterDrop::OnContactBegan(const Contact& contact) {
    // A burst drop lives on until its next frame, and a further contact must not burst it again.
    if (_toDestroy || contact.Points.empty()) return;
    const ContactPoint& point = contact.Points.front();
    if (DestroyOnHit) return Burst(point.Normal);
    Vector2 velocity = _rigidBody->Velocity();
    // Tells whether the surface normal lies to the left of the motion: going right over a floor,
    // (1, 0) turns into (0, 1), which matches the normal and gives 1.
    _side = glm::dot(Vector2(-velocity.y, velocity.x), point.Normal) > 0 ? 1 : -1;
    _lastGroundCollisionPosition = point.Position;
}

// Smaller drops fan out over a quarter turn around the normal.
void WaterDrop::Burst(Vector2 normal) {
    PoolManager& pools = *PoolManager::Instance();
    float away = std::atan2(normal.y, normal.x);
    int count = RandomDropSpawnedOnHit.empty()
                    ? 0
                    : Random::RangeInclusive(NumberOfDropsSpawnedOnHitMin, NumberOfDropsSpawnedOnHitMax);
    for (int i = 0; i < count; ++i) {
        // Three drops leave at -45, 0 and 45 degrees from the normal. A single one gets a small
        // random angle, as count - 1 would divide by zero.
        float angle =
            away + (count == 1 ? Random::Range(-0.15f, 0.15f) : Pi / 2 * (float(i) / float(count - 1) - 0.5f));
        Vector2 direction(std::cos(angle), std::sin(angle));
        const auto& original = RandomDropSpawnedOnHit[size_t(Random::Range(0, int(RandomDropSpawnedOnHit.size())))];
        WaterDrop* drop = pools.Create(original, Node().Position() + direction * 3.f);
        // Has to come before SetColor, which applies the modifier at once.
        drop->SetColorModifier(_colorModifier);
        drop->SetColor(ColorValue);
        drop->SetVelocity(direction * (glm::length(_lastSpeed) * 0.6f * Random::Range(0.5f, 1.f)));
    }
    if (FXOnHit) {
        FXBase* splash = pools.Create(FXOnHit, Node().Position(), away * RadiansToDegrees - 90);
        if (splash->SpriteAnimation)
            splash->SpriteAnimation->SpriteRenderer()->Tint =
                FXOnHit->SpriteAnimation->SpriteRenderer()->Tint * _colorModifier;
    }
    _toDestroy = true;
}
