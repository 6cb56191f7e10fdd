#pragma once
#include "level/objects/ResizableObject.h"

class SpriteAnimation;

// Gives a body that lands on it its own sideways speed. Each activation reverses it.
class ConveyorBelt : public ResizableObject {
public:
    enum class ConveyorDirection { Left, Right };

    float LinearSpeed = 100;
    float TorqueSpeed = 100;  // degrees per second, for the one step of the touch
    Ref<SpriteRenderer> Sprite;
    Ref<SpriteAnimation> AnimationLeft, AnimationRight;
    Ref<BoxCollider> Collider;

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void OnActivated() override;
    void OnSizeChanged() override;
    void OnContactBegan(const Contact& contact) override;

private:
    void ApplySpeedAndTorque(Rigidbody& body) const;
    void SetVisual();

    ConveyorDirection _direction = ConveyorDirection::Left;
};
