/*
 * Decides which skins the skins screen lists for a player and in what order, from the skin's
 * configuration, the player's record, the shop and the current celebration. The sort key is built
 * anew for each comparison, so the managers must exist by then.
 */
#include "screens/store/skins/SkinOrder.h"

#include "backend/request/Contract.h"
#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/shop/SkinsManager.h"

namespace {

// The smaller, the earlier.
auto PlaceOfSkin(const Data::SkinConfigData& skin) {
    const SkinsManager& skins = *SkinsManager::Instance();
    const SkinsManager::Skin record = skins.GetSkinDataFromID(skin.ID);
    // With 10 copies needed, 4 leave 6 missing; 12 give -2, which counts as ready and sorts ahead
    // of an exact 0.
    const int missingCopies = record->Unlocked ? 0 : CopiesToUnlock(skin) - record->Copies;
    const bool isReady = !record->Unlocked && missingCopies <= 0;
    const bool isAtHand = isReady || skins.IsCurrentShopSkin(skin.ID);
    const bool isBegun = record->Unlocked || record->Copies > 0;
    const bool isInSeason = skin.Celebration == CelebrationManager::Instance()->Current;
    // Tuples compare from left to right and false precedes true, hence the negations; the ID
    // settles full ties.
    return std::tuple(!isReady, !record->Unlocked, !isAtHand, !isBegun, missingCopies, skin.Rarity, !isInSeason,
                      skin.Celebration, skin.ID);
}

}  // namespace

int CopiesToUnlock(const Data::SkinConfigData& skin) {
    return Meta::Config().Skins.UnlockDataPerRarity.ValueOr(int(skin.Rarity), {}).CopiesNeeded;
}

bool IsSkinListed(const Data::SkinConfigData& skin) {
    if (skin.Version > Backend::ClientVersion) return false;
    const SkinsManager::Skin record = SkinsManager::Instance()->GetSkinDataFromID(skin.ID);
    // Progress is tested before rarity and season, so a skin once begun stays listed after its
    // celebration ends.
    if (record->Unlocked || record->Copies > 0) return true;
    if (skin.Rarity == Data::SkinRarity::ShopExclusive) return false;
    return skin.Celebration == Data::CelebrationType::None ||
           skin.Celebration == CelebrationManager::Instance()->Current;
}

bool IsSkinListedBefore(const Data::SkinConfigData& a, const Data::SkinConfigData& b) {
    return PlaceOfSkin(a) < PlaceOfSkin(b);
}
