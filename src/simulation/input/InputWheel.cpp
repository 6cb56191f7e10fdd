/*
 * Turns the wheel to the angle of the first touch on its ring. Keys and stick do not set the angle
 * themselves: they hold a virtual finger on the ring through Input. MoveVirtualFinger runs before
 * the touches are read, and the finger is lifted when both are idle or the wheel is disabled.
 */
#include "simulation/input/InputWheel.h"

#include "presentation/animation/containers/AnimationContainerSequence.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "simulation/input/InputManager.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

COMPONENT(InputWheel, Component, (DotContainer, OptionalReference), (Dot, OptionalReference),
          (Finger, OptionalReference), (FingerAnimation, OptionalReference), (FingerFadeAnimation, OptionalReference),
          Radius, Angle)

void InputWheel::UpdateAngle(float radians) {
    // Visible results freeze the wheel, except while editing.
    if (RunUi::Current().AreResultsVisible() && !GameManager::Instance()->IsEditing) return;
    _angle = radians;
    Node().SetLocalRotation(radians * RadiansToDegrees);
}

// The first finger on the ring counts; the middle is dead.
void InputWheel::OnFrame() {
    if (!Camera::Main()) return;  // switched off in the inspector
    MoveVirtualFinger();
    for (const InputManager::TouchInputEntry* touch : InputManager::Instance()->Inputs()) {
        Vector2 place = Node().ToLocal(Camera::Main()->ToWorld(touch->LatestPosition));
        // Adds the wheel's own rotation back, otherwise each turn would change the angle read from
        // a resting finger.
        place = Rotated(place, Node().LocalRotation());
        float distance = glm::length(place);
        if (distance <= Radius * 0.05f || distance > Radius) continue;
        return UpdateAngle(std::atan2(place.y, place.x));
    }
}

void InputWheel::MoveVirtualFinger() {
    constexpr float DeadZone = 0.3f;
    const InputManager::PlayerData& player = InputManager::Instance()->GetPlayerData();
    Vector2 stick(player.GetAxis("SteerHorizontal"), player.GetAxis("SteerVertical"));
    Vector2 keys = Normalized({player.GetAxis("TurnHorizontal"), player.GetAxis("TurnVertical")});
    if (keys != Vector2(0, 0))
        PointTo(_keyTurn.Advance(_pointed.value_or(Vector2(std::cos(_angle), std::sin(_angle))), keys, Time::Delta()));
    else if (glm::length(stick) > DeadZone)
        PointTo(Normalized(stick));
    else
        LiftVirtualFinger();
}

void InputWheel::PointTo(Vector2 direction) {
    _pointed = direction;
    // Undoes the rotation that OnFrame applies. At a radius of 75 the finger sits 56.25 out,
    // inside the 3.75 to 75 that counts.
    Vector2 place = Rotated(direction * (Radius * 0.75f), -Node().LocalRotation());
    Input::HoldVirtualFinger(Camera::Main()->ToScreen(Node().ToWorld(place)));
}

void InputWheel::LiftVirtualFinger() {
    if (_pointed) Input::ReleaseVirtualFinger();
    _pointed.reset();
    _keyTurn.Stop();
}

void InputWheel::OnDisabled() { LiftVirtualFinger(); }
