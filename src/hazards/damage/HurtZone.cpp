/*
 * Stretches a tiled sprite to the object's size, keeps the two end pieces at its edges, and hands
 * contacts relayed from a child's collider to its Hurtable.
 */
#include "hazards/damage/HurtZone.h"

#include "foundation/EngineExtensions.h"

COMPONENT(HurtZone, ResizableObject, (Sprite, OptionalReference), Hurtable, (LeftEnd, OptionalReference),
          (RightEnd, OptionalReference))

void HurtZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    if (!Sprite) return;
    Sprite->Size = Size();
    // Half the width either way from the middle: a width of 100 puts the ends at x = -50 and 50.
    if (LeftEnd) SetLocalPosition(*LeftEnd, -Size().x / 2, Axes::X);
    if (RightEnd) SetLocalPosition(*RightEnd, Size().x / 2, Axes::X);
}

void HurtZone::CustomOnContactBegan(const Contact& contact, const std::string& parameter) {
    Hurtable.OnContactBegan(contact, LevelObjectType, IsAffectingLayer(contact.OtherObject->Layer()));
}
