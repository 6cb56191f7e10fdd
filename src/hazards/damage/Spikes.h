#pragma once
#include "level/objects/ResizableObject.h"
#include "simulation/effects/ChangeTypes.h"

// A row of spikes.
class Spikes : public ResizableObject {
public:
    Ref<SpriteRenderer> SpikeSprite, BaseSprite;  // tiled
    Ref<BoxCollider> HurtCollider;
    float BounceSpeed = 200;
    float LifetimeToRemove = 0.05f;  // share of the full bar
    ChangeTypes DamageType = ChangeTypes::NeutralDecrease;

    void OnSizeChanged() override;
    void OnContactBegan(const Contact& contact) override;
};
