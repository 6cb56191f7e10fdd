/*
 * Turns a touch into a throw and into damage. The overloads that start from a collider or contact
 * first find out what was hit: a part of a soft body leads to its ball, something below a ragdoll
 * to that ragdoll, and the rest yields null. Both ways take their new velocity from GetVelocity.
 * The other helpers read contacts and start effects on the ball.
 */
#include "hazards/damage/CollisionHelper.h"

#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/ChangeLifetimeEffect.h"
#include "simulation/rider/LunsaRagdoll.h"

Vazi* CollisionHelper::TryBounceVazi(Collider& collider, Vector2 normal, float bounceSpeed) {
    auto* attached = collider.Get<AttachedObject>();
    // An attached object that belongs to no soft body goes on to the ragdoll search below.
    if (attached && dynamic_cast<SoftBody2D*>(attached->Object.Get())) {
        Vazi* ball = VaziExtensions::ExtractVaziFromAttached(attached);
        if (ball) TryBounceVazi(*ball, normal, bounceSpeed);
        return ball;
    }
    auto* ragdoll = collider.Node().GetInParents<LunsaRagdoll>();
    if (!ragdoll) return nullptr;
    TryBounceRagdoll(*ragdoll, normal, bounceSpeed);
    // The ball is returned although only the ragdoll was thrown, so that a caller can still hurt
    // it.
    return ragdoll->Vazi;
}

Vazi* CollisionHelper::TryBounceVazi(const Contact& contact, Vector2 normal, float bounceSpeed) {
    return TryBounceVazi(*contact.Other, normal, bounceSpeed);
}

void CollisionHelper::TryBounceVazi(Vazi& ball, Vector2 normal, float bounceSpeed) {
    ball.SoftBody->SetVelocity(GetVelocity(ball.SoftBody->Velocity(), normal, bounceSpeed));
}

void CollisionHelper::TryBounceVazi(Vazi& ball, const Collider& collider, Vector2 normal, float bounceSpeed) {
    if (LunsaRagdoll* ragdoll = FindRagdoll(ball, collider.Node()))
        TryBounceRagdoll(*ragdoll, normal, bounceSpeed);
    else
        TryBounceVazi(ball, normal, bounceSpeed);
}

void CollisionHelper::TryBounceRagdoll(LunsaRagdoll& ragdoll, Vector2 normal, float bounceSpeed) {
    ragdoll.SetVelocity(GetVelocity(ragdoll.BodyTorso->Velocity(), normal, bounceSpeed));
}

LunsaRagdoll* CollisionHelper::FindRagdoll(const Vazi& ball, const SceneObject& toucher) {
    LunsaRagdoll* ragdoll = ball.LastRagdoll;
    // Compares layers and not objects, so whatever shares the ragdoll's layer counts as the
    // ragdoll.
    return ragdoll && ragdoll->Node().Layer() == toucher.Layer() ? ragdoll : nullptr;
}

// Fades the old velocity the more it runs along the normal, either way, and adds the push; then
// each axis keeps its old value if that was faster in the same direction. Velocity (6, -8) with
// normal (0, 1) and speed 20: along is 0.8, the sum is (1.2, 18.4), and the result (6, 18.4),
// since 6 beats 1.2. The normal must have length 1.
Vector2 CollisionHelper::GetVelocity(Vector2 velocity, Vector2 normal, float bounceSpeed) {
    float along = std::abs(glm::dot(normal, Normalized(velocity)));
    Vector2 thrown = velocity * (1 - along) + normal * bounceSpeed;
    for (int axis = 0; axis < 2; ++axis)
        thrown[axis] =
            thrown[axis] < 0 ? std::min(thrown[axis], velocity[axis]) : std::max(thrown[axis], velocity[axis]);
    return thrown;
}

Vector2 CollisionHelper::Jitter(Vector2 direction) {
    float x = Random::Range(-0.1f, 0.1f), y = Random::Range(-0.1f, 0.1f);
    // Normalized again, so the shake changes the direction but not the bounce speed. A direction
    // of length 1 turns by about 8 degrees at most.
    return Normalized(direction + Vector2(x, y));
}

void CollisionHelper::BlockThrust(Vazi& ball, float seconds) {
    // A block already running is not renewed, even if this one would last longer.
    if (ball.HasEffect(EffectType::BlockSweatpackUse)) return;
    ball.ActivateEffect(std::make_shared<BlockSweatpackUseEffect>(&ball, seconds, EffectType::BlockSweatpackUse));
}

void CollisionHelper::Hurt(Vazi& ball, float share, ChangeTypes damageType, LevelObjectType objectType,
                           Vector2 position) {
    // The share comes in as a positive loss and is negated here: 0.1 becomes a change of -0.1.
    ball.ActivateEffect(std::make_shared<ChangeLifetimeEffect>(&ball, -share, 0.f, EffectType::ChangeLifetime,
                                                               damageType, objectType, position));
}

Vector2 CollisionHelper::WayToOther(const Contact& contact) {
    // The normal points towards the receiver, hence the minus. Without points, the line between
    // the two objects' positions has to do.
    if (!contact.Points.empty()) return -contact.Points[0].Normal;
    return Normalized(contact.OtherObject->Position() - contact.Own->Node().Position());
}

Vector2 CollisionHelper::Place(const Contact& contact) {
    return contact.Points.empty() ? contact.OtherObject->Position() : contact.Points[0].Position;
}

bool CollisionHelper::IsCollidingWithLayer(const Contact& contact, LayerMask mask) {
    return mask.Contains(contact.OtherObject->Layer());
}

bool CollisionHelper::IsCollidingWithLayer(const Collider& collider, LayerMask mask) {
    return mask.Contains(collider.Node().Layer());
}
