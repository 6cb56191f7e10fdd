#pragma once
#include "hazards/damage/HurtZone.h"

// A line between two ends that hurts over its whole length.
class LaserYellow : public HurtZone {
public:
    Ref<SpriteRenderer> LaserSprite;  // tiled
    Ref<BoxCollider> HurtCollider;    // relays its contacts
    Ref<SceneObject> LeftElectricBall, RightElectricBall;

    void OnSizeChanged() override;
};
