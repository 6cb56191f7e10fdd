/*
 * Prices skins by their missing copies and offered items by a rising series.
 */
#include "metagame/rules/PriceRules.h"

#include <algorithm>

namespace Rules {

int SkinPrice(const Data::GameConfiguration::SkinsConfig& config, Data::SkinRarity rarity, int copiesOwned,
              bool isOffered) {
    const auto* unlock = config.UnlockDataPerRarity.Find(int(rarity));
    int missing = unlock ? std::max(unlock->CopiesNeeded - copiesOwned, 0) : 0;
    if (missing == 0) return 0;
    bool isHalfPrice = isOffered && rarity != Data::SkinRarity::ShopExclusive;
    // Multiplies before dividing to keep precision: 7 of 10 copies missing at 100 cost 70, or 35
    // at half price.
    return missing * (isHalfPrice ? unlock->RezCost / 2 : unlock->RezCost) / unlock->CopiesNeeded;
}

int64_t OfferedItemPrice(int cost, int timesBought, int amount) {
    int64_t copies = amount;
    // Cost 10, two bought, three more: 10 * (3 + 4 + 5) = 120.
    return cost * (copies * timesBought + copies * (copies + 1) / 2);
}

}  // namespace Rules
