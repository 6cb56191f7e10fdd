/*
 * Raises or lowers the drag of the ball, of its last ragdoll or of both, as two flags say. Each
 * update computes the drag and hands it to the flagged bodies; leaving a slow place or the end of
 * the effect brings back the ball's base drag. Both constructors go through Affect, which lets an
 * effect already present take over the new target.
 */
#include "simulation/effects/SlowEffect.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameplayValues.h"

SlowEffect::SlowEffect(Vazi* vazi, float duration, float drag, ::EffectType type) : BaseEffect(duration, type) {
    Affect(vazi, drag, &SlowEffect::_affectVazi);
}

SlowEffect::SlowEffect(LunsaRagdoll* ragdoll, float duration, float drag, ::EffectType type)
    : BaseEffect(duration, type) {
    Affect(ragdoll->Vazi, drag, &SlowEffect::_affectLunsaRagdoll);
}

void SlowEffect::Affect(Vazi* vazi, float drag, bool SlowEffect::* target) {
    auto present = vazi->HasEffect(EffectType::Slow) ? vazi->GetActiveEffect<SlowEffect>() : nullptr;
    // The new effect keeps both its flags false here, so its own SetDrag touches nothing.
    if (present) {
        (*present).*target = true;
        return;
    }
    _vazi = vazi;
    _drag = drag;
    this->*target = true;
}

void SlowEffect::SetDrag(float drag) {
    if (_affectVazi) _vazi->SoftBody->Body->SetDrag(drag);
    if (_affectLunsaRagdoll && _vazi->LastRagdoll) _vazi->LastRagdoll->SetDrag(drag);
}

void SlowEffect::Update() {
    BaseEffect::Update();
    if (!_vazi) return;
    float base = _vazi->SoftBody->BaseDrag();
    // With a base of 1, a drag of 5 and a factor of 0.5 this gives 3; a factor of 0 leaves the
    // base.
    SetDrag(base + _vazi->CurrentGameplayValues().SlowCloudFactor() * (_drag - base));
}

void SlowEffect::UnaffectVazi() {
    if (_vazi) _vazi->SoftBody->Body->SetDrag(_vazi->SoftBody->BaseDrag());
    // Without the flag later updates leave the ball alone, while a flagged ragdoll stays slowed.
    _affectVazi = false;
}

void SlowEffect::UnaffectLunsaRagdoll() {
    if (_vazi && _vazi->LastRagdoll) _vazi->LastRagdoll->SetDrag(_vazi->SoftBody->BaseDrag());
    _affectLunsaRagdoll = false;
}

void SlowEffect::Destroy() {
    if (_vazi) SetDrag(_vazi->SoftBody->BaseDrag());
}
