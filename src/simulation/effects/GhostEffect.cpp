/*
 * Lets a timed effect outlast its duration while a circle around the ball overlaps the barrier
 * layers; that query runs only once the time is up.
 */
#include "simulation/effects/GhostEffect.h"

#include "simulation/ball/Vazi.h"

GhostEffect::GhostEffect(Vazi* vazi, float speedGain, float duration, ::EffectType type)
    : BaseEffect(duration, type), SpeedGain(speedGain) {
    _vazi = vazi;
}

bool GhostEffect::IsActive() const {
    constexpr float BallRadius = 23;
    constexpr LayerMask Barriers{1u << 15 | 1u << 26};
    return DurationLeft > 0 || (_vazi && Physics::OverlapCircle(_vazi->Position(), BallRadius, Barriers));
}
