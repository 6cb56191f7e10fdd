#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/objects/LevelObjectType.h"
#include "simulation/effects/ChangeTypes.h"

class LunsaRagdoll;
class Vazi;

// Throws the ball, or its rider's ragdoll, along a direction with at least a given speed, and hurts it.
namespace CollisionHelper {

// The ball behind the collider, or that of the ragdoll; none when it is neither.
Vazi* TryBounceVazi(Collider& collider, Vector2 normal, float bounceSpeed);
Vazi* TryBounceVazi(const Contact& contact, Vector2 normal, float bounceSpeed);
void TryBounceVazi(Vazi& ball, Vector2 normal, float bounceSpeed);
// The ball's ragdoll instead, if that is what touched.
void TryBounceVazi(Vazi& ball, const Collider& collider, Vector2 normal, float bounceSpeed);
void TryBounceRagdoll(LunsaRagdoll& ragdoll, Vector2 normal, float bounceSpeed);

// The ball's ragdoll, if it is that which touched and not the ball, which rolls on without her.
LunsaRagdoll* FindRagdoll(const Vazi& ball, const SceneObject& toucher);

// Never slower than before in the direction of the push.
Vector2 GetVelocity(Vector2 velocity, Vector2 normal, float bounceSpeed);
// A direction shaken a little, so that nothing bounces for ever on one spot.
Vector2 Jitter(Vector2 direction);

// Keeps the thrust off after a throw, unless it is off already.
void BlockThrust(Vazi& ball, float seconds);

// Takes a share of the full lifetime; the hurt effect shows at the position.
void Hurt(Vazi& ball, float share, ChangeTypes damageType, LevelObjectType objectType, Vector2 position);

// Of a contact, which may have no points: the way from the receiver to the other side, and where they met.
Vector2 WayToOther(const Contact& contact);
Vector2 Place(const Contact& contact);

bool IsCollidingWithLayer(const Contact& contact, LayerMask mask);
bool IsCollidingWithLayer(const Collider& collider, LayerMask mask);

}  // namespace CollisionHelper
