/*
 * Collects the ball's colliders that enter the blast, remembers the nearest, and deals a single
 * hit in the next frame. Trigger events only fill _hit, _squaredDistance and _impulseDirection;
 * OnFrame spends them and switches the collider off, which stays off until Initialize enables it
 * for the next use.
 */
#include "hazards/effects/FXExplosion.h"

#include "hazards/damage/CollisionHelper.h"
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"

COMPONENT(FXExplosion, FXBase, AffectsLayers, ImpulseDistanceFactor, VaziMaxImpulse, VaziMinImpulse, ImpactCollider,
          LifetimeDepletion, StopCollisionAtFrame, Sprite)

void FXExplosion::Initialize() {
    FXBase::Initialize();
    _isHeard = false;
    _hit = nullptr;
    ImpactCollider->SetEnabled(true);
}

void FXExplosion::Terminate() {
    FXBase::Terminate();
    // GuaranteeHurt is set from outside for one use, so it is cleared when that use ends.
    GuaranteeHurt = false;
}

void FXExplosion::OnTriggerEntered(engine::Collider& other) {
    auto* circle = dynamic_cast<CircleCollider*>(&other);
    // With StopCollisionAtFrame at 3, pictures 0 to 2 of the flipbook still take hits and later
    // ones do not.
    if (!circle || !AffectsLayers.Contains(circle->Node().Layer()) ||
        float(Sprite->CurrentIndex()) >= StopCollisionAtFrame)
        return;
    Vazi* ball = VaziExtensions::FindVazi(*circle, true);
    // A ball with the SweatNova effect is neither pushed nor hurt.
    if (!ball || ball->HasEffect(EffectType::SweatNova)) return;

    Vector2 way = circle->Node().Position() - Node().Position();
    float squaredDistance = glm::dot(way, way);
    // Several circles of one ball may enter before the next frame. Only a nearer one replaces the
    // hit; at equal distance the first stays.
    if (_hit && squaredDistance >= _squaredDistance) return;
    _hit = circle;
    _squaredDistance = squaredDistance;
    _impulseDirection = Normalized(way);
}

void FXExplosion::OnFrame() {
    if (!_isHeard) PlaySound();
    DealHit();  // first: the rest may give the effect back
    FXBase::OnFrame();
}

// Not in Initialize: the pool has moved the effect only since then.
void FXExplosion::PlaySound() {
    _isHeard = true;
    static const SoundSettings bang{.Name = SoundIDs::Game::Impact_Explosion};
    SoundManager::Instance()->PlaySound(Node().Position(), bang);
}

void FXExplosion::DealHit() {
    if (!_hit) return;
    float squaredRadius = _hit->Radius() * _hit->Radius();
    float beyond = _squaredDistance - squaredRadius;
    // Squared distance minus squared radius below the squared radius means a distance under about
    // 1.41 radii. With a radius of 20, a distance of 25 gives 625 - 400 = 225, below 400, and
    // hurts; 30 gives 500 and only pushes.
    if (GuaranteeHurt || beyond < squaredRadius) {
        if (Vazi* ball = CollisionHelper::TryBounceVazi(*_hit, _impulseDirection, VaziMaxImpulse))
            CollisionHelper::Hurt(*ball, LifetimeDepletion, ChangeTypes::DamageExplosion, LevelObjectType::Explosion,
                                  _hit->Node().Position());
    } else {
        // With the defaults and a radius of 20, a distance of 50 gives 500000 / 2100, a speed of
        // about 238; at 100 it would be 52 and is raised to 100. For a radius above 0 this branch
        // cannot divide by zero, as `beyond` is at least the squared radius.
        float speed = std::clamp(ImpulseDistanceFactor / beyond, VaziMinImpulse, VaziMaxImpulse);
        CollisionHelper::TryBounceVazi(*_hit, _impulseDirection, speed);
    }
    _hit = nullptr;
    // Ends the blast after its one hit, even if it was only a push.
    ImpactCollider->SetEnabled(false);
}
