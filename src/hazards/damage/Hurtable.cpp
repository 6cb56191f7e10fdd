/*
 * Turns a touch into a push and a loss of lifetime. Both entry points stop at once for layers that
 * are not affected, then look for a ball, and CollisionHelper does the pushing and hurting.
 */
#include "hazards/damage/Hurtable.h"

#include "hazards/damage/CollisionHelper.h"
#include "simulation/ball/Vazi.h"

RECORD(Hurtable, void, LifetimeToRemove, BounceSpeed, DamageType)

void Hurtable::OnContactBegan(const Contact& contact, LevelObjectType objectType, bool affectLayer) const {
    if (!affectLayer) return;
    // Without a push the ball is only looked up; otherwise the bounce itself returns the ball.
    // Null from either means that nobody is hurt.
    Vazi* ball = BounceSpeed == 0
                     ? VaziExtensions::FindVazi(contact, true)
                     : CollisionHelper::TryBounceVazi(
                           contact, CollisionHelper::Jitter(CollisionHelper::WayToOther(contact)), BounceSpeed);
    // A LifetimeToRemove of 0 makes a hazard that pushes without hurting.
    if (ball && LifetimeToRemove != 0)
        CollisionHelper::Hurt(*ball, LifetimeToRemove, DamageType, objectType, CollisionHelper::Place(contact));
}

void Hurtable::OnTriggerEntered(Collider& collider, Vector2 otherColliderPosition, LevelObjectType objectType,
                                bool affectLayer) const {
    if (!affectLayer) return;
    // A trigger brings no contact points, so the entering collider's position serves both for the
    // direction and as the place of the hurt.
    Vector2 place = collider.Node().Position();
    Vector2 away = CollisionHelper::Jitter(Normalized(place - otherColliderPosition));
    if (Vazi* ball = CollisionHelper::TryBounceVazi(collider, away, BounceSpeed))
        CollisionHelper::Hurt(*ball, LifetimeToRemove, DamageType, objectType, place);
}
