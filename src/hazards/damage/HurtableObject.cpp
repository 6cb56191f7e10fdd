/*
 * Passes each contact of its own colliders to its Hurtable, with its object type and the layer
 * check.
 */
#include "hazards/damage/HurtableObject.h"

COMPONENT(HurtableObject, LevelObject, Hurtable)

void HurtableObject::OnContactBegan(const Contact& contact) {
    Hurtable.OnContactBegan(contact, LevelObjectType, IsAffectingLayer(contact.OtherObject->Layer()));
}
