#pragma once
#include "backend/records/Social.h"
#include "services/backend/Boards.h"
#include "services/backend/Player.h"

namespace host {

// Rewards that wait until their player claims them.
std::vector<Data::User::RewardData> WaitingRewardsOf(const Player& player);  // the oldest first

// For the place on the board of a finished event with so many players; once.
void RewardRank(Player& player, const Data::Event::EventData& event, const Standing& standing, int players);

// For an offer of the offerwall; once a day.
void RewardOffer(Player& player, const std::string& offer, int rez);
bool IsOfferRewardedToday(const Player& player, const std::string& offer);

}  // namespace host
