#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class LunsaRagdoll;
class Vazi;

// Throws the ball, or its rider's ragdoll, along a direction with at least a given speed.
namespace CollisionHelper {

// The ball behind the collider, or that of the ragdoll; none when it is neither.
Vazi* TryBounceVazi(Collider& collider, Vector2 normal, float bounceSpeed);
Vazi* TryBounceVazi(const Contact& contact, Vector2 normal, float bounceSpeed);
void TryBounceVazi(Vazi& ball, Vector2 normal, float bounceSpeed);
// The ball's ragdoll instead, if that is what touched.
void TryBounceVazi(Vazi& ball, const Contact& contact, Vector2 normal, float bounceSpeed);
void TryBounceVazi(Vazi& ball, const Collider& collider, Vector2 normal, float bounceSpeed);
void TryBounceRagdoll(LunsaRagdoll& ragdoll, Vector2 normal, float bounceSpeed);

// Never slower than before in the direction of the push.
Vector2 GetVelocity(Vector2 velocity, Vector2 normal, float bounceSpeed);
// A direction shaken a little, so that nothing bounces for ever on one spot.
Vector2 Jitter(Vector2 direction);

bool IsCollidingWithLayer(const Contact& contact, LayerMask mask);
bool IsCollidingWithLayer(const Collider& collider, LayerMask mask);

}  // namespace CollisionHelper
