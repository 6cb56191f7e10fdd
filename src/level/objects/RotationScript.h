#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Turns an object by an angle, rests, and turns it again.
class RotationScript : public Component {
public:
    Ref<SceneObject> ObjectToRotate;  // none: its own
    bool CanRotate = true;
    float Speed = 90;                    // degrees per second
    float RotationDegreeBeforeWait = 0;  // of one turn; above 0 counter-clockwise
    float WaitTime = 0;                  // seconds after a turn
    bool PingPong = false;               // there and back
    bool ForceUseTime = false;           // also on a track; see ObjectRotator
    Ref<SceneObject> AnchorPoint;        // to turn around; none: the object's own place

    void ReverseDegree() { RotationDegreeBeforeWait = -RotationDegreeBeforeWait; }
    void ResetAimedRotationDegree() { _degreesLeft = std::abs(RotationDegreeBeforeWait); }

    void OnWake() override;
    void OnStart() override { Restart(); }
    void OnFrame() override;

protected:
    void Restart();
    bool IsTurning() const { return _degreesLeft > 0; }

    bool _useTime = true;  // else somebody says when to turn

private:
    void Turn();

    float _degreesLeft = 0;
    float _secondsToWait = 0;
};
