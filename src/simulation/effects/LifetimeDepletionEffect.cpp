/*
 * Holds the ball's lifetime drain at zero while it is updated and puts the remembered rate back
 * when it is destroyed.
 */
#include "simulation/effects/LifetimeDepletionEffect.h"

#include "simulation/ball/Vazi.h"

LifetimeDepletionEffect::LifetimeDepletionEffect(Vazi* vazi, float duration, ::EffectType effectType)
    : BaseEffect(duration, effectType) {
    _vazi = vazi;
    if (!vazi) return;
    // Under another one the present rate is 0, which must not be restored.
    auto present = vazi->GetActiveEffect<LifetimeDepletionEffect>();
    // With a rate of 2 the first effect remembers 2; a second one copies that 2 from it.
    _depletionRate = present ? present->_depletionRate : vazi->CurrentLifetimeDepletionRate;
}

void LifetimeDepletionEffect::Update() {
    BaseEffect::Update();
    if (_vazi && _depletionRate != 0) _vazi->CurrentLifetimeDepletionRate = 0;
}

void LifetimeDepletionEffect::Destroy() {
    if (_vazi && _depletionRate != 0) _vazi->CurrentLifetimeDepletionRate = _depletionRate;
}
