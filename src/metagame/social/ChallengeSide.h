#pragma once
#include "backend/records/Social.h"
#include "metagame/Meta.h"

// A challenge as the player sees it, who is one of its two sides.
namespace ChallengeSide {

using Data::Challenge::ChallengeState;
using Data::Challenge::Entry;

inline bool IsSender(const Entry& challenge) { return challenge.FromID == Meta::PlayerID(); }
inline const std::string& Opponent(const Entry& challenge) {
    return IsSender(challenge) ? challenge.ToID : challenge.FromID;
}
inline bool WaitsForAnswer(const Entry& challenge) {
    return challenge.State == ChallengeState::Pending && !IsSender(challenge);
}
inline bool IsRewardCollected(const Entry& challenge) {
    return IsSender(challenge) ? challenge.RewardFromCollected : challenge.RewardToCollected;
}
inline bool HoldsReward(const Entry& challenge) {
    return challenge.State == ChallengeState::Done && !IsRewardCollected(challenge);
}
// Nothing more can come of it for him.
inline bool IsOver(const Entry& challenge) {
    return challenge.State == ChallengeState::Rejected ||
           (challenge.State == ChallengeState::Done && IsRewardCollected(challenge));
}

}  // namespace ChallengeSide
