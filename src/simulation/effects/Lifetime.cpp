/*
 * Keeps three values on one scale: _current is the real lifetime, _transition the front shown and
 * _old the trail. ChangeLifetime moves _current at once and StartAnimation restarts the waits;
 * OnFrame then brings the other two to it. NeutralDecrease takes something only when the trail has
 * caught up and the waits are over, so a small steady loss does not disturb a change being shown.
 */
#include "simulation/effects/Lifetime.h"

#include <algorithm>

#include "level/run/LevelManager.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

COMPONENT(Lifetime, Component, RefillSpeed, RefillWaitTime, RefillMaxWaitTime, DepleteSpeed, DepleteWaitTime, Current,
          MaxLifetime)

static constexpr float GladdeningGain = 0.05f;  // of the bar: gates and broken barriers, but no single orb

float Lifetime::MaxLifetime() const { return Vazi->CurrentGameplayValues().MaxLifetimeFactor(); }
float Lifetime::MaxLifeTimeWithoutEquipment() const {
    return GameManager::Instance()->BaseGameplayValues.MaxLifetimeFactor();
}
bool Lifetime::HasMagnetPowerup() const { return Vazi->HasEffect(EffectType::Magnet); }
bool Lifetime::HasEnded() const { return _current <= 0 && CanEnd && !GameManager::Instance()->IsEditing; }

void Lifetime::Init() {
    _old = _transition = _current = MaxLifetime();
    _depleteWaitTime = DepleteWaitTime;
    _refillWaitTime = RefillWaitTime;
}

// ---- changes ----

void Lifetime::ChangeLifetime(float amount, ChangeTypes changeType, LevelObjectType source) {
    if (::Vazi::IsRunOver() || Vazi->IsGhostReplay || Vazi->IsDead()) return;
    amount = Scaled(amount, changeType);
    // The clamp below turns this into exactly 0, however much is left.
    if (IsDamageType(changeType) && amount < 0 && LevelManager::HasMutator(Data::Event::Mutators::InstaDeath))
        amount = std::numeric_limits<float>::lowest();

    if (changeType == ChangeTypes::NeutralDecrease) {
        // At rest, trail and value fall together, so the drain starts no animation; during one it
        // is dropped, not saved up.
        if (IsAtRest() && _magnetWaitTime <= 0) _old = _current = std::clamp(_current + amount, 0.f, MaxLifetime());
        if (_old == _current) _transition = _current;
        return;
    }
    _current = std::clamp(_current + amount, 0.f, MaxLifetime());
    // Measured after scaling: with a bar of 30 it takes a gain of 1.5.
    if (amount >= GladdeningGain * MaxLifetime()) Vazi->BeGlad();
    if (amount < 0 && !GameManager::Instance()->IsEditing &&
        LevelManager::HasMutator(Data::Event::Mutators::OutfitRandomizer))
        Vazi->RandomSkin();
    StartAnimation();
    PlaySound(changeType);
    if (IsDamageType(changeType) && amount < 0) OnDamage(source);
}

bool Lifetime::IsAtRest() const {
    return _old == _current && _depleteWaitTime >= DepleteWaitTime && _refillWaitTime >= RefillWaitTime;
}

float Lifetime::Scaled(float amount, ChangeTypes changeType) const {
    const GameplayValues& values = Vazi->CurrentGameplayValues();
    switch (changeType) {
        case ChangeTypes::BonusCheckpoint: return amount * values.CheckpointLifetimeBonusFactor();
        case ChangeTypes::DamageFire: return amount * values.FireDamageFactor();
        case ChangeTypes::DamageSpike: return amount * values.SpikeDamageFactor();
        case ChangeTypes::DamageExplosion: return amount * values.ExplosionDamageFactor();
        case ChangeTypes::DamageToxic: return amount * values.ToxicDamageFactor();
        case ChangeTypes::DamageElectricity:
        // A resistance of 1 leaves the damage as it is, 1.5 halves it.
        case ChangeTypes::DamageFrozen: return amount * (2 - values.ResistDamage());
        default: return amount;
    }
}

void Lifetime::StartAnimation() {
    // Goes by where the front stands, not by the sign of the change: a loss during a refill still
    // counts as a refill if the front is below the new value.
    if (_transition > _current) {
        _depleteWaitTime = 0;
        _refillWaitTime = RefillWaitTime;
        _old = std::max(_old, _transition);
    } else {
        // Gains in a row add up under the magnet: with the defaults to 0.5, 1, 1.5 and then 2 at
        // most.
        _magnetWaitTime = HasMagnetPowerup() ? std::min(_magnetWaitTime + RefillWaitTime, RefillMaxWaitTime) : 0;
        _refillWaitTime = 0;
        _depleteWaitTime = DepleteWaitTime;
    }
    // OnFrame glides from here, so a change in mid-glide does not make the front jump.
    _startTransition = _transition;
}

void Lifetime::PlaySound(ChangeTypes changeType) const {
    SoundManager& sounds = *SoundManager::Instance();
    switch (changeType) {
        case ChangeTypes::Bonus: sounds.PlaySound(SoundIDs::Game::Orb_Collected); break;
        case ChangeTypes::DamageFire: sounds.PlaySound(SoundIDs::Game::Impact_Fire); break;
        case ChangeTypes::DamageSpike: sounds.PlaySound(SoundIDs::Game::Impact_Spikes); break;
        case ChangeTypes::DamageToxic: sounds.PlaySound(SoundIDs::Game::Impact_Toxic); break;
        case ChangeTypes::DamageElectricity: sounds.MaybePlaySound(SoundIDs::Game::Impact_Electricity); break;
        default: break;
    }
    if (IsDamageType(changeType) && changeType != ChangeTypes::DamageFrozen)
        RunUi::Current().PlayFlavorVO(SoundIDs::Voice::Flavor_TorvekDamage, 1, true);
}

void Lifetime::ChangeMaxLifetime(float maxLifeTime) {
    float before = MaxLifetime();
    Vazi->CurrentGameplayValues().SetMaxLifetimeFactor(maxLifeTime);
    // All three keep their share of the bar: from 30 to 45, a value of 20 becomes 30. An old bar
    // of 0 has no ratio, so the values are set to the new maximum.
    for (float* value : {&_current, &_old, &_transition})
        *value = before > 0 ? *value * (maxLifeTime / before) : maxLifeTime;
}

// ---- the bar ----

// How much of a wait is over; one that takes no time is.
static float Share(float waited, float wait) { return wait > 0 ? waited / wait : 1; }

void Lifetime::OnFrame() {
    float time = Time::Delta();
    _depleteWaitTime = std::min(_depleteWaitTime + time, DepleteWaitTime);
    _refillWaitTime = std::min(_refillWaitTime + time, RefillWaitTime);
    bool hasDepleted = _depleteWaitTime >= DepleteWaitTime, hasRefilled = _refillWaitTime >= RefillWaitTime;
    // The hold under the magnet starts to count only after the refill wait.
    if (hasRefilled) _magnetWaitTime = std::max(_magnetWaitTime - time, 0.f);

    float way = _current - _startTransition;
    if (_old > _current) {
        // Measured from the start of the glide: from 10 to 6 with half the wait over, the step is
        // 4 * 0.5 = 2 and the front stands at 8.
        float step = std::max(-way * Share(_depleteWaitTime, DepleteWaitTime), DepleteSpeed * time);
        _transition = std::max(_startTransition - step, _current);
        if (hasDepleted) _old = std::max(_old - DepleteSpeed * time, _current);
    } else if (_old < _current) {
        float step = std::max(way * Share(_refillWaitTime, RefillWaitTime), RefillSpeed * time);
        _transition = std::min(_startTransition + step, _current);
        // The trail jumps up in one go, which lets the drain resume.
        if (hasRefilled && _magnetWaitTime <= 0) _old = _current;
    }
}
