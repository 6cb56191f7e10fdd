#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/LootBox.h"

// How long boxes stay locked, what opening them early costs, and where they wait in levels.
namespace Rules {

// Milliseconds until the box can be opened; the largest int for a kind that is not configured.
int UnlockTimeRemaining(const Data::GameConfiguration::LootBoxConfig& config, const Data::LootBox::LootBoxData& box,
                        int64_t now);
// Rez for opening it now.
int OpenPrice(const Data::GameConfiguration::LootBoxConfig& config, const Data::LootBox::LootBoxData& box, int64_t now);

// A chest comes nearer with each run that missed it.
float MissionDistance(const Data::GameConfiguration::LootBoxConfig& config,
                      const Data::LootBox::LootBoxMissionData& mission);

Data::LootBoxRarity FanChestRarity(const Data::GameConfiguration::LootBoxConfig& config, int playerLevel);

}  // namespace Rules
