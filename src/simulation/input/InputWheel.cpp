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
    if (RunUi::Current().AreResultsVisible() && !GameManager::Instance()->IsEditing) return;
    _angle = radians;
    Node().SetLocalRotation(radians * RadiansToDegrees);
}

// The first finger on the ring counts; the middle is dead.
void InputWheel::OnFrame() {
    if (!Camera::Main()) return;  // switched off in the inspector
    const InputManager& input = *InputManager::Instance();
    PointTo({input.GetPlayerData().GetAxis("SteerHorizontal"), input.GetPlayerData().GetAxis("SteerVertical")});
    for (const InputManager::TouchInputEntry* touch : input.Inputs()) {
        Vector2 place = Node().ToLocal(Camera::Main()->ToWorld(touch->LatestPosition));
        place = Rotated(place, Node().LocalRotation());
        float distance = glm::length(place);
        if (distance <= Radius * 0.05f || distance > Radius) continue;
        return UpdateAngle(std::atan2(place.y, place.x));
    }
}

void InputWheel::PointTo(Vector2 direction) {
    if (glm::length(direction) > 0.3f) {
        Vector2 place = Rotated(Normalized(direction) * (Radius * 0.75f), -Node().LocalRotation());
        Input::HoldVirtualFinger(Camera::Main()->ToScreen(Node().ToWorld(place)));
        _isPointing = true;
    } else if (_isPointing) {
        Input::ReleaseVirtualFinger();
        _isPointing = false;
    }
}

void InputWheel::OnDisabled() { PointTo({0, 0}); }
