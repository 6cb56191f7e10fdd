/*
 * Drifts and fades a puff by fixed amounts per frame, then returns it to the pool.
 */
#include "hazards/fire/Smoke.h"

COMPONENT(Smoke, ObjectBase, Sprite, Direction, Speed)

void Smoke::Initialize() {
    ObjectBase::Initialize();
    Sprite->Tint.A = 0.5f;
}

void Smoke::OnFrame() {
    constexpr float Fade = 0.01f;
    // Frames run on while time stands still; the puff must not move or fade in them.
    if (Time::Delta() <= 0) return;
    Node().SetLocalPosition(Node().LocalPosition() + Direction * Speed);
    // From 0.5 in steps of 0.01, a puff lasts about 50 frames.
    Sprite->Tint.A -= Fade;
    if (Sprite->Tint.A < Fade / 2) PoolManager::Instance()->Recycle(this);  // 0, but for rounding
}
