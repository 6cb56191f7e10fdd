/*
 * Moves the drop by a computed angle instead of physics: each frame it finds the way from AngleDeg
 * to the side opposite the rider, takes a limited step and writes position, side, speed and size.
 * WaterDrop::OnFrame then draws from these values and recycles the drop once it has arrived or
 * faded.
 */
#include "simulation/ball/VaziSweatDrop.h"

#include "foundation/WMath.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/Lunsa.h"

COMPONENT(VaziSweatDrop, WaterDrop)

static constexpr float RimSpeed = 10;  // radians per second

void VaziSweatDrop::Initialize() {
    WaterDrop::Initialize();
    RigidBody().SetSimulated(false);
    // Comes after the base call, which rolls anew whether the drop collides.
    SetCollisionEnabled(false);
    _currentAlpha = 0;
    Visual->Node().SetLocalScale(1);
}

float VaziSweatDrop::GetDistanceFromVazi() const { return Vazi->Lunsa->DistanceFromVazi - 4; }

void VaziSweatDrop::SetPositionFromAngle() {
    Node().SetPosition(
        Vazi->EvaluateCustomPoint(Vector2(std::cos(AngleDeg), std::sin(AngleDeg)) * GetDistanceFromVazi()));
}

void VaziSweatDrop::OnFrame() {
    if (!Vazi) {
        PoolManager::Instance()->Recycle(this);
        return;
    }
    float wantedAlpha = Vazi->IsUsingSweatPack() ? 1 : 0;
    if (WMath::LerpFloat(&_currentAlpha, wantedAlpha, 10, Time::Delta()) && wantedAlpha == 0) _toDestroy = true;
    RunAlongRim();
    WaterDrop::OnFrame();
}

void VaziSweatDrop::RunAlongRim() {
    float turn = Vazi->SoftBody->Rotation() * DegreesToRadians;
    float opposite = (Vazi->Lunsa->Angle() + 180) * DegreesToRadians - turn;
    float way = WMath::ClampWrapAngleRad(opposite - AngleDeg);
    float step = RimSpeed * Time::Delta();
    if (std::abs(way) <= step) _toDestroy = true;  // has arrived
    AngleDeg += std::clamp(way, -step, step);

    _side = way < 0 ? 1 : -1;
    float worldAngle = AngleDeg + turn;
    _lastSpeed = Vector2(-std::sin(worldAngle), std::cos(worldAngle)) * (GetDistanceFromVazi() * RimSpeed);
    VisualAngle = worldAngle - float(_side) * Pi / 2;
    // Grows steeply near the goal: 0.5 at half a turn away, about 0.54 at a quarter turn and 1.7
    // on arrival.
    Visual->Node().SetLocalScale(std::pow((Pi - std::abs(way)) / Pi, 5.f) * 1.2f + 0.5f);
    SetPositionFromAngle();
}

// It keeps its place in the world while the ball spins under it.
void VaziSweatDrop::OnPhysicsStep() {
    // The base step is not called: it would overwrite _lastSpeed, which RunAlongRim computes, with
    // the body's velocity.
    if (Vazi && Vazi->IsUsingSweatPack())
        AngleDeg -= Vazi->SoftBody->AngularVelocity() * DegreesToRadians * Time::Step();
}

void VaziSweatDrop::UpdateColor() {
    WaterDrop::UpdateColor();
    // The base sets the tint afresh, so this factor does not build up.
    Visual->Tint.A *= std::clamp(_currentAlpha, 0.f, 1.f);
}
