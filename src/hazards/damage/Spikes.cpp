/*
 * Fits the sprites and the collider of a spike row to its width, and pushes and hurts a ball that
 * touches it.
 */
#include "hazards/damage/Spikes.h"

#include "hazards/damage/CollisionHelper.h"

COMPONENT(Spikes, ResizableObject, SpikeSprite, BaseSprite, HurtCollider, BounceSpeed, LifetimeToRemove, DamageType)

void Spikes::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    SpikeSprite->Size.x = Size().x;
    // Copies the height too, so the spikes need their new width first.
    BaseSprite->Size = SpikeSprite->Size;
    // Only the width follows the object; the collider keeps its own height.
    HurtCollider->SetSize({Size().x, HurtCollider->Size().y});
}

void Spikes::OnContactBegan(const Contact& contact) {
    if (!IsAffectingLayer(contact.OtherObject->Layer())) return;
    Vector2 away = CollisionHelper::Jitter(CollisionHelper::WayToOther(contact));
    // The hurt depends on the bounce: no ball returned, no damage.
    if (Vazi* ball = CollisionHelper::TryBounceVazi(contact, away, BounceSpeed))
        CollisionHelper::Hurt(*ball, LifetimeToRemove, DamageType, LevelObjectType, CollisionHelper::Place(contact));
}
