/*
 * Derives a chest's price from its waiting time, so both answers follow the same clock; mission
 * distance and fan chest rarity are separate rules read from the same configuration.
 */
#include "metagame/rules/LootBoxRules.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Data::LootBoxRarity;
using LootBoxConfig = Data::GameConfiguration::LootBoxConfig;
constexpr int Never = std::numeric_limits<int>::max();

namespace Rules {

// A box not yet started shows its full time. Once started, elapsed time and one AdBoostTimeBonus
// per ad come off: 10000 to unlock, 4000 elapsed and two ads of 1000 leave 4000.
int UnlockTimeRemaining(const LootBoxConfig& config, const Data::LootBox::LootBoxData& box, int64_t now) {
    const auto* unlock = config.UnlockData.Find(int(box.Rarity));
    if (!unlock) return Never;
    if (box.TimeStarted <= 0) return std::max(unlock->TimeToUnlock, 0);
    int64_t bonus = int64_t(config.AdBoostTimeBonus) * int64_t(box.AdStartTimes.size());
    return int(std::clamp<int64_t>(unlock->TimeToUnlock - (now - box.TimeStarted) - bonus, 0, Never));
}

int OpenPrice(const LootBoxConfig& config, const Data::LootBox::LootBoxData& box, int64_t now) {
    const auto* unlock = config.UnlockData.Find(int(box.Rarity));
    if (!unlock) return Never;
    int remaining = UnlockTimeRemaining(config, box, now);
    if (remaining == 0) return 0;
    // In proportion to the time left, rounded up: at a cost of 30, 1001 of 3000 left gives 11. The
    // cap matters when `now` lies before TimeStarted and more than the full time remains.
    double price = std::ceil(double(unlock->InstantUnlockRezCost) * remaining / unlock->TimeToUnlock);
    return int(std::min<double>(price, unlock->InstantUnlockRezCost));
}

float MissionDistance(const LootBoxConfig& config, const Data::LootBox::LootBoxMissionData& mission) {
    float reduction =
        std::min(config.FailDistanceReduction * float(mission.MissionFailCount), config.FailDistanceMaxReduction);
    return (1 - reduction) * mission.Distance;
}

LootBoxRarity FanChestRarity(const LootBoxConfig& config, int playerLevel) {
    auto isReached = [&](LootBoxRarity rarity) {
        const auto* unlock = config.UnlockData.Find(int(rarity));
        return unlock && playerLevel >= unlock->MinimumLevel;
    };
    // Fan3 needs Fan2 reached as well.
    if (!isReached(LootBoxRarity::Fan2)) return LootBoxRarity::Fan1;
    return isReached(LootBoxRarity::Fan3) ? LootBoxRarity::Fan3 : LootBoxRarity::Fan2;
}

}  // namespace Rules
