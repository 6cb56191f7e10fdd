/*
 * Turns distance and medals into a score, and a score into experience and ruvizaz. Both rewards
 * use a power curve with two tiers, scaled by the kind of run and by the caller's factor.
 */
#include "metagame/rules/RunRules.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Data::Level::CheckpointGrade;

namespace {

// Rounds down and keeps the result between 0 and 1e9, which still fits an int; a curve with a
// negative offset therefore pays nothing rather than taking away.
int Whole(double amount) { return int(std::clamp(std::floor(amount), 0.0, 1e9)); }

}  // namespace

namespace Rules {

float RunScore(const LevelConfig& config, float distance, std::span<const CheckpointGrade> medals) {
    // Medals add up and do not compound: two worth 0.2 each give 1.4, not 1.44.
    float factor = 1;
    for (CheckpointGrade medal : medals) {
        if (medal == CheckpointGrade::Gold) factor += config.ScoreMultipliers.Gold;
        if (medal == CheckpointGrade::Silver) factor += config.ScoreMultipliers.Silver;
        if (medal == CheckpointGrade::Bronze) factor += config.ScoreMultipliers.Bronze;
    }
    return factor * (config.DistanceModifier * 3.5f * distance);
}

int RunExperience(const LevelConfig& config, float score, bool isEvent, float factor) {
    // A score exactly at the threshold still belongs to tier 1.
    double gain =
        score <= config.XPTier2Threshold
            ? config.XPTier1BaseFactor * std::pow(double(score), config.XPTier1BasePower) + config.XPTier1Offset
            : config.XPTier2BaseFactor * std::pow(double(score), config.XPTier2BasePower) + config.XPTier2Offset;
    return Whole(gain * (isEvent ? config.XPEventGainFactor : config.XPNormalGainFactor) * factor);
}

int RunRuvizaz(const LevelConfig& config, float score, bool isEvent, int playerLevel, float factor) {
    double gain = score <= config.RuvizazTier2Threshold
                      ? config.RuvizazTier1BaseFactor * std::pow(double(score), config.RuvizazTier1BasePower) +
                            config.RuvizazTier1Offset
                      : config.RuvizazTier2BaseFactor * std::pow(double(score), config.RuvizazTier2BasePower) +
                            config.RuvizazTier2Offset;
    // Level 1 gets no bonus; with a compound factor of 0.1, level 3 gets 1.1 * 1.1 = 1.21.
    double levelBonus = std::pow(1.0 + config.RuvizazLevelBonusCompoundFactor, playerLevel - 1);
    return Whole(gain * (isEvent ? config.RuvizazEventFactor : config.RuvizazNormalFactor) * levelBonus * factor);
}

}  // namespace Rules
