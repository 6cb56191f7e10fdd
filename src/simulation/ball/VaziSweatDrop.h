#pragma once
#include "simulation/ball/WaterDrop.h"

class Vazi;

// Runs around the ball's rim to the side opposite the rider, from where the jet leaves.
class VaziSweatDrop : public WaterDrop {
public:
    Ref<::Vazi> Vazi;
    float AngleDeg = 0;  // radians all the same, in the ball's own frame

    void SetPositionFromAngle();

    void Initialize() override;
    void OnFrame() override;
    void OnPhysicsStep() override;

protected:
    void UpdateColor() override;

private:
    float GetDistanceFromVazi() const;
    void RunAlongRim();

    float _currentAlpha = 0;
};
