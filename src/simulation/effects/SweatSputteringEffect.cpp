/*
 * Switches the use of the sweat pack off and on for random times and turns the rider by a random
 * angle at each switch. The constructor begins with an off period and remembers the angle that
 * Destroy restores.
 */
#include "simulation/effects/SweatSputteringEffect.h"

#include "simulation/ball/Vazi.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/run/GameplayValues.h"

SweatSputteringEffect::SweatSputteringEffect(Vazi* vazi, float minSputterOffTime, float maxSputterOffTime,
                                             float minSputterOnTime, float maxSputterOnTime, float maxAngleOffset,
                                             float duration, ::EffectType type)
    : BaseEffect(duration, type),
      _maxAngleOffset(maxAngleOffset),
      _minSputterOffTime(minSputterOffTime),
      _maxSputterOffTime(maxSputterOffTime),
      _minSputterOnTime(minSputterOnTime),
      _maxSputterOnTime(maxSputterOnTime) {
    _vazi = vazi;
    // Without a ball there is nothing to switch, and Update only runs the base class.
    if (!vazi) return;
    vazi->CanUseSweatPack = false;
    _time = Random::Range(_minSputterOffTime, _maxSputterOffTime);
    _oldAngleOffset = vazi->Lunsa->AngleOffset;
}

void SweatSputteringEffect::Update() {
    if (!_vazi) return BaseEffect::Update();
    bool isToxic = EffectType == EffectType::Toxic;
    CountDown(1 + (isToxic ? _vazi->CurrentGameplayValues().ResistSlows() : 1));
    if (_time <= 0) {
        // Drawn anew at each switch, so the angle holds still in between and lies equally to
        // either side of zero, not of the old angle.
        _vazi->Lunsa->AngleOffset = Random::Range(-_maxAngleOffset, _maxAngleOffset);
        _vazi->CanUseSweatPack = !_vazi->CanUseSweatPack;
        // The flag has just been flipped, so the time is drawn from the range of the state that
        // now begins.
        _time = _vazi->CanUseSweatPack ? Random::Range(_minSputterOnTime, _maxSputterOnTime)
                                       : Random::Range(_minSputterOffTime, _maxSputterOffTime);
    }
    _time -= Time::Step();
}

void SweatSputteringEffect::Destroy() {
    if (!_vazi) return;
    // The effect may end in an off period, so the pack is given back whatever its state.
    _vazi->CanUseSweatPack = true;
    _vazi->Lunsa->AngleOffset = _oldAngleOffset;
}
