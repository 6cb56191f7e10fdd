/*
 * Sets the sideways speed of a body at the moment it touches the belt, and shows the direction by
 * enabling one of two animations. An activation flips the direction and the animations together.
 * Bodies already lying on the belt are not touched by that, since speed is applied only when a
 * contact begins.
 */
#include "hazards/zones/ConveyorBelt.h"

#include "presentation/animation/SpriteAnimation.h"

COMPONENT(ConveyorBelt, ResizableObject, LinearSpeed, TorqueSpeed, Sprite, AnimationLeft, AnimationRight, Collider)

void ConveyorBelt::OnWake() {
    ResizableObject::OnWake();
    SetVisual();
}

void ConveyorBelt::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    SetVisual();
}

void ConveyorBelt::OnActivated() {
    _direction = _direction == ConveyorDirection::Left ? ConveyorDirection::Right : ConveyorDirection::Left;
    SetVisual();
}

void ConveyorBelt::OnSizeChanged() {
    constexpr Vector2 Outline{2, 4};
    ResizableObject::OnSizeChanged();
    Collider->SetSize(Size());
    Sprite->Size = Size() + Outline;
}

void ConveyorBelt::OnContactBegan(const Contact& contact) {
    if (Rigidbody* body = FindRigidbody(*contact.OtherObject)) ApplySpeedAndTorque(*body);
}

void ConveyorBelt::ApplySpeedAndTorque(Rigidbody& body) const {
    float sign = _direction == ConveyorDirection::Right ? 1 : -1;
    // The sideways speed is replaced, not added to, while the vertical speed is kept.
    body.SetVelocity({sign * LinearSpeed, body.Velocity().y});
    // With a TorqueSpeed of 100 and a delta of 0.02 s, the body turns by 2 degrees.
    body.SetRotation(body.Rotation() + sign * TorqueSpeed * Time::Delta());
}

void ConveyorBelt::SetVisual() {
    AnimationLeft->SetEnabled(_direction == ConveyorDirection::Left);
    AnimationRight->SetEnabled(_direction == ConveyorDirection::Right);
}
