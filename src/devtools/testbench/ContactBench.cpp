#include "devtools/testbench/ContactBench.h"

#include "foundation/PoolManager.h"
#include "simulation/ball/SoftBody2D.h"

COMPONENT(RollingBall, Component, Ball, CameraOffset, Company, Speed, Push)
COMPONENT(TouchSensor, Component, Banner, Waiting, Touched, Inside)
COMPONENT(TouchBreaks, Component, Effect)
COMPONENT(StretchExit, Component, Next, (Previous, OptionalReference), Length)

void RollingBall::OnPhysicsStep() {
    Vector2 velocity = Ball->Velocity();
    if (velocity.x < Speed) Ball->SetVelocity(velocity + Vector2(Push * Time::Step(), 0));
}

void RollingBall::OnLateFrame() {
    Camera::Main()->Node().SetPosition(Ball->Position() + CameraOffset);
    Company->SetPosition(Ball->Position());
}

void TouchSensor::Count(int more) {
    _inside += more;
    Banner->Sprite = _inside > 0 ? Touched : Waiting;
}

void TouchBreaks::Break() {
    PoolManager::Instance()->Create(Effect, Node().Position());
    Destroy(&Node());
}

void StretchExit::OnTriggerExited(Collider&) {
    if (Physics::EndedByRemoval() || std::exchange(_isCrossed, true)) return;
    SceneObject* stretch = Node().Parent();
    SceneObject* next = Clone(Next);
    next->SetPosition(stretch->Position() + Vector2(Length, 0));
    StretchExit* exit = next->GetInChildren<StretchExit>();
    exit->Next = Next;  // a copy of the template names itself
    exit->Previous = stretch;
    Destroy(Previous.Get());
}
