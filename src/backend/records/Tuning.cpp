/*
 * Registers the backend's tables by bare member names, since no client shares their keys.
 */
#include "backend/records/Tuning.h"

#include "engine/core/Registry.h"

using namespace Data;

// Drop rates are whole numbers: an Occurence of 1 in 20 Parts is 5 percent. LootBoxReward is keyed
// by the rarity's number, 3 for Crystal.
RECORD(EquipmentExportConfig, void, Equipment, IdsByTierAndRarity)
RECORD(SkinsExportConfig, void, Skins, IdsByRarity)
RECORD(ObjectiveExportConfig, void, Objectives, RegularIds, StartingIds, UserRefreshableIds, AdRefreshableIds)
RECORD(Data::DropRate, void, Occurence, Parts, Skip, Guaranteed)
RECORD(RarityDrop, void, Rate, Copies)
RECORD(LootBoxRewardData, void, MinimumLevel, DropRate, Distance, DistanceLevelModifier, TimeToUnlock,
       InstantUnlockRezCost, Ruvizaz, TripleRuvizazRate, RezDropped, XPGain, EquipmentDropPerRarity, TierRatesPerLevel,
       SkinDropPerRarity)
RECORD(LootBoxRewardConfig, void, ConfigType, IsCurrent, LootBoxReward)
RECORD(GainAmountData, void, Amount)
