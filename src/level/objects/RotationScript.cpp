/*
 * Turns an object by RotationDegreeBeforeWait, rests for WaitTime and begins again. _degreesLeft
 * holds what is left of the present turn. While _useTime is false no turn begins by itself, and
 * somebody has to call ResetAimedRotationDegree.
 */
#include "level/objects/RotationScript.h"

COMPONENT(RotationScript, Component, (ObjectToRotate, OptionalReference), CanRotate, Speed, RotationDegreeBeforeWait,
          WaitTime, PingPong, ForceUseTime, (AnchorPoint, OptionalReference))

void RotationScript::OnWake() {
    if (!ObjectToRotate) ObjectToRotate = &Node();
}

void RotationScript::Restart() {
    _useTime = true;
    _secondsToWait = WaitTime;
    ResetAimedRotationDegree();
}

void RotationScript::OnFrame() {
    if (!CanRotate || !ObjectToRotate) return;
    _secondsToWait -= Time::Delta();
    if (IsTurning()) {
        Turn();
        if (IsTurning()) return;
        // The countdown also ran during the turn, so the rest is measured afresh from its end.
        _secondsToWait = WaitTime;
        if (PingPong) ReverseDegree();
    } else if (_secondsToWait <= 0 && _useTime) {
        ResetAimedRotationDegree();
    }
}

void RotationScript::Turn() {
    // The last step is cut short: at 90 degrees per second and 0.1 seconds a frame turns 9, but
    // with 4 left only 4. _degreesLeft then falls to -5, which ends the turn.
    float angle = std::min(Speed * Time::Delta(), _degreesLeft);
    _degreesLeft -= Speed * Time::Delta();
    if (RotationDegreeBeforeWait < 0) angle = -angle;
    if (AnchorPoint)
        ObjectToRotate->TurnAround(AnchorPoint->Position(), angle);
    else
        ObjectToRotate->Turn(angle);
}
