/*
 * Holds one float for each equipment stat, reached by enum, by index or by named accessors that a
 * macro generates. Take lays outside values over the present ones, while the operators build a new
 * set entry by entry and leave both operands as they were.
 */
#pragma once
#include <cmath>
#include <span>
#include <vector>

#include "backend/records/Equipment.h"

// Everything about the ball that equipment, events and effects can change: one number for each stat.
struct GameplayValues {
    // Starting at 1 means that multiplying by an untouched set changes nothing.
    std::vector<float> Values = std::vector<float>(Data::Equipment::StatsCount, 1.f);

    float& operator[](Data::Equipment::Stats stat) { return Values[size_t(stat)]; }
    float operator[](Data::Equipment::Stats stat) const { return Values[size_t(stat)]; }
    // A negative index turns into a huge size_t, so at() throws for it just as for one past the
    // end. The enum overloads leave the range to the caller.
    float& operator[](int index) { return Values.at(size_t(index)); }

    // From the first on. Too many and not finite ones are left out.
    void Take(std::span<const float> values) {
        // Given 2 and NaN, the first entry becomes 2, and the second and all later ones keep their
        // value. An empty span changes nothing.
        for (size_t i = 0; i < std::min(values.size(), Values.size()); ++i)
            if (std::isfinite(values[i])) Values[i] = values[i];
    }

// For MaxSpeed this makes MaxSpeed() and SetMaxSpeed(value), both on the same entry, so each name
// must exist in the Stats enum.
#define GAMEPLAY_VALUE(name)                                             \
    float name() const { return (*this)[Data::Equipment::Stats::name]; } \
    void Set##name(float value) { (*this)[Data::Equipment::Stats::name] = value; }
    GAMEPLAY_VALUE(Acceleration)
    GAMEPLAY_VALUE(MaxSpeed)
    GAMEPLAY_VALUE(LateralCompensation)
    GAMEPLAY_VALUE(MaxLifetimeFactor)
    GAMEPLAY_VALUE(LunsaSpeedFactor)
    GAMEPLAY_VALUE(FireDamageFactor)
    GAMEPLAY_VALUE(SpikeDamageFactor)
    GAMEPLAY_VALUE(ExplosionDamageFactor)
    GAMEPLAY_VALUE(ToxicDamageFactor)
    GAMEPLAY_VALUE(SlowCloudFactor)
    GAMEPLAY_VALUE(StickySurfaceFactor)
    GAMEPLAY_VALUE(ElectricityStunFactor)
    GAMEPLAY_VALUE(CheckpointLifetimeBonusFactor)
    GAMEPLAY_VALUE(MagnetRangeFactor)
    GAMEPLAY_VALUE(MagnetTimeFactor)
    GAMEPLAY_VALUE(TimeOrbMultiplierTimeFactor)
    GAMEPLAY_VALUE(TimeOrbMultiplierPowerFactor)
    GAMEPLAY_VALUE(MagnetChanceFactor)
    GAMEPLAY_VALUE(TimeOrbMultiplierChanceFactor)
    GAMEPLAY_VALUE(TimeOrbBreakableFactor)
    GAMEPLAY_VALUE(ExpFactor)
    GAMEPLAY_VALUE(RuvizazFactor)
    GAMEPLAY_VALUE(GhostPowerFactor)
    GAMEPLAY_VALUE(GhostTimeFactor)
    GAMEPLAY_VALUE(GhostChanceFactor)
    GAMEPLAY_VALUE(SharperTurns)
    GAMEPLAY_VALUE(ResistDamage)
    GAMEPLAY_VALUE(ResistSlows)
    GAMEPLAY_VALUE(SweatNovaRangeFactor)
    GAMEPLAY_VALUE(SweatNovaTimeFactor)
    GAMEPLAY_VALUE(SweatNovaChanceFactor)
#undef GAMEPLAY_VALUE

    template <class F>
    static GameplayValues Combined(const GameplayValues& a, const GameplayValues& b, F combine) {
        GameplayValues result;
        // The result has StatsCount entries, and at() throws if an operand has fewer.
        for (size_t i = 0; i < result.Values.size(); ++i) result.Values[i] = combine(a.Values.at(i), b.Values.at(i));
        return result;
    }
    GameplayValues operator+(const GameplayValues& other) const { return Combined(*this, other, std::plus()); }
    GameplayValues operator-(const GameplayValues& other) const { return Combined(*this, other, std::minus()); }
    GameplayValues operator*(const GameplayValues& other) const { return Combined(*this, other, std::multiplies()); }
};
