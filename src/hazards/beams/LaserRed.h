#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/ResizableObject.h"

// A beam along the object's x that ends at the nearest thing standing in it. What hurts is a component
// on the beam's own object.
class LaserRed : public ResizableObject {
public:
    Ref<SpriteRenderer> LaserSprite;    // turned by a quarter: its length runs along its own y
    Ref<BoxCollider> DetectorCollider;  // on the root
    Ref<BoxCollider> HurtCollider;      // on the picture's object
    Ref<SceneObject> LaserStart, LaserEnd;

    void ChangeColliderSize(Vector2 newSize);  // x is the beam's length

    void InitializeSync(bool inPlayMode) override;
    void OnSizeChanged() override;
    void OnFrame() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    static float GetDistance(Vector2 a, Vector2 b) { return glm::dot(a - b, a - b); }  // squared
    float LengthUpTo(const Collider& obstacle) const;

    CollidersInside _touchingColliders;
};
