#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/objects/LevelObjectType.h"
#include "simulation/effects/ChangeTypes.h"

class Vazi;

// The time that is left in a run, and how the HUD's bar shows that it changes: the bar's front glides
// to the new value, its trail follows. Meanwhile the steady drain waits.
class Lifetime : public Component {
public:
    float RefillSpeed = 10;       // seconds of lifetime per second, as DepleteSpeed
    float RefillWaitTime = 0.5f;  // for which a gain is shown
    float RefillMaxWaitTime = 2;  // of the hold that gains add under the magnet
    float DepleteSpeed = 10;
    float DepleteWaitTime = 0.5f;  // for which a loss is shown before the trail shrinks
    Ref<::Vazi> Vazi;
    bool CanEnd = true;  // at 0 the rider falls off
    Notice<LevelObjectType /*source*/> OnDamage;

    void Init();  // full and at rest
    void ChangeLifetime(float amount, ChangeTypes changeType, LevelObjectType source);
    void ChangeMaxLifetime(float maxLifeTime);

    float Current() const { return _current; }
    float Transition() const { return _transition; }  // the bar's front
    float Old() const { return _old; }                // its trail
    float MaxLifetime() const;
    float MaxLifeTimeWithoutEquipment() const;
    bool HasMagnetPowerup() const;  // gains then hold the drain for longer
    bool HasEnded() const;

    void OnFrame() override;

private:
    bool IsAtRest() const;
    float Scaled(float amount, ChangeTypes changeType) const;
    void StartAnimation();
    void PlaySound(ChangeTypes changeType) const;

    float _refillWaitTime = 0, _depleteWaitTime = 0;  // since the last gain and loss
    float _magnetWaitTime = 0;                        // left
    float _startTransition = 1;                       // where the front stood at the last change
    float _old = 1, _transition = 1, _current = 1;
};
