/*
 * Places its node past the source's last physics position by that step's motion: after moving from
 * 4 to 6, half a step later shows 7.
 */
#include "simulation/ball/VisualInterpolation.h"

COMPONENT(VisualInterpolation, Component, Source)

void VisualInterpolation::OnEnabled() { _previous = _latest = Source->Node().Position(); }

void VisualInterpolation::OnPhysicsStep() { _previous = std::exchange(_latest, Source->Node().Position()); }

void VisualInterpolation::OnLateFrame() {
    float steps = float(Time::Now() - Time::LastStep()) / Time::Step();
    Node().SetPosition(Vector3(_latest + (_latest - _previous) * steps, 0));
}
