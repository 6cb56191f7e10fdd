#pragma once
#include "backend/records/Rewards.h"
#include "backend/records/Social.h"

// Which ranks of an event earn which reward.
namespace Rules {

inline Data::User::RewardType RewardTypeOf(const Data::Event::EventData& event) {
    using enum Data::User::RewardType;
    const bool isDaily = event.Type == Data::Event::EventType::Daily;
    if (event.Celebration == Data::CelebrationType::None) return isDaily ? DailyEventRank : WeeklyEventRank;
    return isDaily ? CelebrationDailyEventRank : CelebrationWeeklyEventRank;
}

// The first three have a bracket each; the others go by their percentile. Rank 0 is none.
inline bool IsInBracket(const Data::User::RewardBundle& bracket, int64_t rank, int64_t players) {
    if (rank < 1) return false;
    if (rank == bracket.Rank) return true;
    const int64_t percentile = rank * 100 / std::max<int64_t>(players, 1);
    return rank > 3 && bracket.FromPercentileRank <= percentile && percentile <= bracket.ToPercentileRank;
}

}  // namespace Rules
