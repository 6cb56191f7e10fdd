#include "devtools/testbench/ContactBench.h"

#include "foundation/PoolManager.h"
#include "simulation/ball/SoftBody2D.h"

COMPONENT(RollingBall, Component, Ball, Camera, Ring, Speed, Push)
COMPONENT(TouchBreaks, Component, Effect)
COMPONENT(StretchExit, Component, Next, Length)

void RollingBall::OnPhysicsStep() {
    Vector2 velocity = Ball->Velocity();
    if (velocity.x < Speed) Ball->SetVelocity(velocity + Vector2(Push * Time::Step(), 0));
}

void RollingBall::OnLateFrame() {
    Camera->SetPosition(Ball->Position() + Vector2(120, 60));
    Ring->SetPosition(Ball->Position());
}

void TouchBreaks::OnTriggerEntered(Collider&) { Break(); }
void TouchBreaks::OnContactBegan(const Contact&) { Break(); }

void TouchBreaks::Break() {
    PoolManager::Instance()->Create(Effect, Node().Position());
    Destroy(&Node());
}

void StretchExit::OnTriggerExited(Collider&) {
    if (std::exchange(_isCrossed, true)) return;
    SceneObject* stretch = Node().Parent();
    SceneObject* next = Clone(Next);
    next->SetPosition(stretch->Position() + Vector2(Length, 0));
    std::erase_if(_stretches, [](const auto& old) { return !old; });
    _stretches.push_back(stretch);
    if (_stretches.size() < 2) return;
    Destroy(_stretches.front().Get());
    _stretches.erase(_stretches.begin());
}
