#pragma once
#include "hazards/damage/Hurtable.h"
#include "level/objects/ResizableObject.h"

// A surface that hurts, of any length. A child's collider relays its contacts.
class HurtZone : public ResizableObject {
public:
    Ref<SpriteRenderer> Sprite;  // tiled
    ::Hurtable Hurtable;
    Ref<SceneObject> LeftEnd, RightEnd;

    void OnSizeChanged() override;
    void CustomOnContactBegan(const Contact& contact, const std::string& parameter) override;
};
