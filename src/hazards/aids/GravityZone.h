#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/ResizableObject.h"

class SpriteAnimation;

// A lift: what enters while it is activated falls upwards until it leaves.
class GravityZone : public ResizableObject {
public:
    Ref<SpriteRenderer> Sprite;  // laid out a quarter turn from the zone
    Ref<SpriteAnimation> AnimationUp, AnimationDown;
    Ref<BoxCollider> Trigger;

    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void OnActivated() override { SetVisual(); }
    void Terminate() override;
    void OnSizeChanged() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    void SetGravityInversed(const Collider& collider, bool inversed);
    void SetVisual();

    CollidersInside _inside;
};
