#pragma once
#include "engine/core/Ref.h"
#include "simulation/effects/EffectType.h"

class Vazi;

// Something that changes the ball, its rider or the run for a while. The ball ticks it once per
// physics step and drops it when it is no longer active. Held by std::shared_ptr: modifiers,
// hazards and the HUD look at it too.
class BaseEffect {
public:
    BaseEffect(float duration, ::EffectType type)
        : EffectType(type), DurationLeft(duration), OriginalDuration(duration) {}
    virtual ~BaseEffect() = default;

    const ::EffectType EffectType;
    float DurationLeft;  // seconds
    const float OriginalDuration;

    virtual bool IsPositive() const { return true; }  // good for the player
    virtual bool IsActive() const { return DurationLeft > 0; }
    virtual void Destroy() {}  // undoes what it changed
    virtual void Update();     // one physics step

protected:
    // For one step; `speed` 2 halves the duration. It always ends.
    void CountDown(float speed);

    engine::Ref<Vazi> _vazi;  // none for effects that need none
};
