/*
 * Tests a game configuration against rules that other code relies on, and gathers a sentence for
 * each one broken. FaultsOf runs the groups one after another on a single Checks object, so one
 * pass reports the faults of all groups and does not stop at the first. A group skips an entry or
 * returns early where the checks that follow would read through a null pointer or mean little for
 * a wrong ID.
 */
#include "metagame/rules/ConfigurationCheck.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "backend/request/Contract.h"
#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/PriceRules.h"

using Configuration = Data::GameConfiguration;
using Backend::ClientVersion;

namespace {

// Is itself the list, so each check appends through Unless. It adds no data of its own, so nothing
// is lost when FaultsOf returns it as a plain FaultList.
struct Checks : Rules::FaultList {
    void Player(const Configuration& configuration) {
        const auto& player = configuration.Player;
        Unless(configuration.CurrentClientVersion <= ClientVersion,
               "CurrentClientVersion is above {}: every game asks for an update", ClientVersion);
        // The test for a positive level matters: a MaxLevel of -1 would otherwise wrap round to 0
        // entries and accept an empty list. A MaxLevel of 30 needs 31 entries.
        Unless(player.MaxLevel > 0 && player.RequiredXPToLevel.size() == size_t(player.MaxLevel) + 1,
               "RequiredXPToLevel needs MaxLevel + 1 entries");
        Unless(player.MaxFriends == configuration.Friends.MaxFriends, "Player and Friends have different MaxFriends");
        Unless(player.MaxChallengeSentPerDay == configuration.Challenges.MaxChallengeSentPerDay &&
                   player.MaxActiveChallenge == configuration.Challenges.MaxActiveChallenge,
               "Player and Challenges have different limits");
        Unless(configuration.Events.LeaderboardPrecisionCompensator > 0,
               "LeaderboardPrecisionCompensator divides scores");
        Unless(configuration.Events.UnlockLevels.Daily1 <= 4, "the lesson about events comes at level 4, Daily1 later");
    }

    void Equipment(const Configuration::EquipmentConfig& equipment) {
        // EquipmentRules reads a missing entry of the minimum and maximum lists as 0 without
        // complaint, so a short list would show only in the resulting values.
        for (const std::vector<float>* values :
             {&equipment.BaseGameplayValues, &equipment.MinStatValues, &equipment.MaxStatValues})
            Unless(values->size() == Data::Equipment::StatsCount, "a list by stat has {} values", values->size());
        Unless(equipment.MaxLevelPerRarity.size() == 3 && equipment.StatsPerRarity.size() == 3,
               "MaxLevelPerRarity and StatsPerRarity need three entries");
        size_t upgrades = 0;
        for (int level : equipment.MaxLevelPerRarity) {
            Unless(level > 1, "MaxLevelPerRarity {} leaves nothing to upgrade", level);
            // The rarity with the highest last level decides: limits of 5, 8 and 10 make 9
            // upgrades and so 9 rows of costs. Raising the level to at least 1 keeps the unsigned
            // subtraction from wrapping.
            upgrades = std::max(upgrades, size_t(std::max(level, 1)) - 1);
        }
        const auto& costs = equipment.UpgradeConfig.RuvizazCostPerLevelPerRarity;
        Unless(costs.size() == upgrades, "{} rows of upgrade costs for {} upgrades", costs.size(), upgrades);
        // UpgradeRuvizaz cuts the cost to a whole number, so 0.5 would become 0. Rows beyond a
        // rarity's last level need a cost for that rarity as well.
        for (const Configuration::PerRarityList& row : costs)
            Unless(
                row.PerRarity.size() == 3 && std::ranges::all_of(row.PerRarity, [](float cost) { return cost >= 1; }),
                "an upgrade that costs nothing cannot be bought");
        for (const auto& [id, item] : equipment.EquipmentData) Item(id, item.get(), equipment);
        // Chests draw a tier and a rarity, and the first one holds something for each of the two.
        std::set<std::tuple<Data::Equipment::Tier, Data::Equipment::RarityType, Data::Equipment::StatCategory>> kinds;
        for (const auto& [id, item] : equipment.EquipmentData)
            if (item) kinds.emplace(item->Tier, item->Rarity, Rules::CategoryOfItem(id));
        // The set counts each combination once, however many items share it: four tiers, three
        // rarities and two categories make 24.
        Unless(kinds.size() == 4 * 3 * 2,
               "ball and rider need items of each tier and rarity; the rider's have ids from {}",
               Rules::FirstRiderItem);
    }

    void Item(int id, const Data::EquipmentConfigData* item, const Configuration::EquipmentConfig& equipment) {
        if (!item || item->ID != id || id <= 0) return Unless(false, "item {} has another ID", id);
        Unless(item->Version <= ClientVersion, "item {} is for a later game and stays invisible", id);
        Unless(!item->TextureName.empty(), "item {} has no picture", id);
        // The rarity is tested before it serves as an index. ItemStats ignores stats above the
        // number for the rarity, so a surplus one would not take effect.
        Unless(size_t(item->Rarity) < equipment.StatsPerRarity.size() &&
                   int(item->Stats.size()) == equipment.StatsPerRarity[size_t(item->Rarity)],
               "item {} has {} stats", id, item->Stats.size());
        // TuningValues multiplies the base by a factor, so a base of 0 stays 0 whatever the item
        // adds.
        for (Data::Equipment::Stats stat : item->Stats)
            Unless(
                size_t(stat) < equipment.BaseGameplayValues.size() && equipment.BaseGameplayValues[size_t(stat)] != 0,
                "item {} multiplies stat {}, whose base is 0", id, int(stat));
        Rules::WornItem best{item, float(Rules::MaxLevel(equipment, item->Rarity))};
        // An empty base is filled with 1, so the results are the bare factors, those of granted
        // stats included. A stat value of -1 at the last level would make 1 - 1 = 0 and be
        // reported.
        Unless(std::ranges::all_of(Rules::TuningValues(equipment, {}, {&best, 1}),
                                   [](float factor) { return factor > 0; }),
               "item {} leaves nothing of a stat at its last level", id);
    }

    void LootBoxes(const Configuration& configuration) {
        const auto& boxes = configuration.LootBox;
        for (int rarity = 0; rarity <= int(Data::LootBoxRarity::EquipmentShop); ++rarity) {
            const auto* unlock = boxes.UnlockData.Find(rarity);
            Unless(unlock && unlock->TimeToUnlock > 0, "UnlockData {} is missing or needs no time", rarity);
        }
        auto minimumLevel = [&](Data::LootBoxRarity rarity) {
            const auto* unlock = boxes.UnlockData.Find(int(rarity));
            return unlock ? unlock->MinimumLevel : 0;
        };
        Unless(minimumLevel(Data::LootBoxRarity::Fan2) < minimumLevel(Data::LootBoxRarity::Fan3),
               "Fan3 needs a higher level than Fan2");
        // A total of 25.5 fails, as truncating it gives 25.
        Unless(boxes.FanChestTotal > 0 && std::trunc(boxes.FanChestTotal) == boxes.FanChestTotal,
               "FanChestTotal counts people");
        const auto* first = boxes.UnlockData.Find(int(Data::LootBoxRarity::Bronze));
        Unless(first && configuration.Tutorial.FreeRezAmount >= first->InstantUnlockRezCost,
               "FreeRezAmount does not open the first chest");
    }

    void Skins(const Configuration::SkinsConfig& skins) {
        for (int rarity = 0; rarity <= int(Data::SkinRarity::ShopExclusive); ++rarity) {
            const auto* unlock = skins.UnlockDataPerRarity.Find(rarity);
            Unless(unlock && unlock->CopiesNeeded > 0, "skins of rarity {} need no copies", rarity);
        }
        Unless(
            skins.SkinsData.contains(skins.DefaultTorvekSkinID) && skins.SkinsData.contains(skins.DefaultLunsaSkinID),
            "a default skin is missing");
        for (const auto& [id, skin] : skins.SkinsData) {
            if (!skin || skin->ID != id) {
                Unless(false, "skin {} has another ID", id);
                continue;
            }
            Unless(skin->Version <= ClientVersion, "skin {} is for a later game and stays invisible", id);
            // A rider's skin looks for its partner 1000 lower, so 2005 needs 1005; for a ball skin
            // RiderSkinFor names the partner.
            int partner = Rules::IsBallSkin(id) ? Rules::RiderSkinFor(id) : id - 1000;
            Unless(id >= 1000 && id < 3000 && skins.SkinsData.contains(partner), "skin {} has no partner {}", id,
                   partner);
            Unless(!skin->TextureName.empty(), "skin {} has no picture", id);
        }
    }

    void Progress(const Configuration& configuration) {
        const auto& achievements = configuration.Achievements;
        // The loop below dereferences both maps, so the group ends here, and objectives and daily
        // rewards go unchecked until achievements are present.
        if (!achievements.Achievements || achievements.Achievements->empty() || !achievements.Rewards)
            return Unless(false, "without achievements the game never starts");
        for (const auto& [statistic, achievement] : *achievements.Achievements) {
            Unless(achievement && int(achievement->StatType) == statistic && !achievement->Milestones.empty(),
                   "achievement {} is incomplete", statistic);
            if (!achievement) continue;
            double last = 0;
            for (const auto& [milestone, reward] : achievement->Milestones) {
                // Rising values matter because claimed milestones are told apart by comparing
                // values. Each one is held against its direct predecessor: of 10, 5, 7 only the 5
                // breaks the order.
                Unless(milestone > last && achievements.Rewards->contains(reward),
                       "achievement {}: milestone {} is not above {} or has no reward", statistic, milestone, last);
                last = milestone;
            }
        }
        for (const auto& [id, objective] : configuration.Objectives.ObjectivesData)
            Unless(id > 0 && objective && objective->ID == id && objective->Count > 0, "objective {} is incomplete",
                   id);
        // Days have to run from 0 without a gap: seven rewards filed under 1 to 7 leave day 0
        // missing.
        for (int day = 0; day < int(configuration.DailyRewards.Rewards.size()); ++day)
            Unless(configuration.DailyRewards.Rewards.contains(day), "no daily reward {}", day);
    }
};

}  // namespace

// An empty list means that every check held. The order of the calls only sets the order of the
// sentences.
Rules::FaultList Rules::FaultsOf(const Configuration& configuration) {
    Checks checks;
    checks.Player(configuration);
    checks.Equipment(configuration.Equipment);
    checks.LootBoxes(configuration);
    checks.Skins(configuration.Skins);
    checks.Progress(configuration);
    return checks;
}
