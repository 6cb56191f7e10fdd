/*
 * Draws what a player gets from boxes and other rewards and books it into his record at once.
 * OpenBox goes through what a box promises, picks items and skins that fit his level and client
 * version, and hands them to GiveItem and GiveSkin, which change the record. The returned reward
 * data only tells what has already happened, so a caller must not book it again. All draws share
 * the player's generator and his counters of misses, so changing their order changes the results.
 */
#include "services/backend/Drops.h"

#include <algorithm>

#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/PriceRules.h"
#include "services/backend/Competitions.h"

using Data::Equipment::EquipmentData;
using Data::Equipment::RarityType;
using Data::Equipment::StatCategory;
using Data::Equipment::Tier;
using Data::Shop::SkinPerson;
using Data::Skins::SkinData;

namespace host {

namespace {

constexpr int RuvizazForRezOfACopy = 2;  // of a skin that he has already

// The list must not be empty. The result refers into it, so callers with a local list copy the
// element before they return.
template <class T>
const T& PickOne(Player& player, const std::vector<T>& list) {
    return list[size_t(player.Draws().Next(int(list.size())))];
}

// True as often as the rate says, and at the latest when it is due.
bool Succeeds(Player& player, const std::string& name, const Data::DropRate& rate) {
    int& misses = player.Notes.Misses[name];
    // With Guaranteed at 10, ten misses in a row make the eleventh try succeed, without using up a
    // draw. 0 means no guarantee. The counter goes by name alone, so for tiers it runs on across
    // different kinds of boxes.
    bool isDue = rate.Guaranteed > 0 && misses >= rate.Guaranteed;
    bool succeeds = isDue || player.Draws().Next(std::max(rate.Parts, 1)) < rate.Occurence;
    misses = succeeds ? 0 : misses + 1;
    return succeeds;
}

bool IsUnlocked(const Player& player, Tier tier) {
    return player.Record.Level >= Rules::TierUnlockLevel(player.Config().Equipment, tier);
}

// Without rates all that he has unlocked are alike.
Tier DrawTier(Player& player, const Data::LootBoxRewardData* rates) {
    if (!rates) {
        // Tier1 is in the list without a check, so there is always something to pick.
        std::vector<Tier> unlocked = {Tier::Tier1};
        for (Tier tier : {Tier::Tier2, Tier::Tier3, Tier::Tier4})
            if (IsUnlocked(player, tier)) unlocked.push_back(tier);
        return PickOne(player, unlocked);
    }
    // Looks for the row with the highest level that he has reached: with rows for 1, 5 and 10, a
    // player at level 7 gets row 5. If none fits, -1 finds no row and the result is Tier1.
    int from = -1;
    for (const auto& [level, tiers] : rates->TierRatesPerLevel)
        if (level <= player.Record.Level) from = std::max(from, level);
    if (const auto* tiers = rates->TierRatesPerLevel.Find(from))
        for (const auto& [tier, rate] : *tiers)
            if (IsUnlocked(player, Tier(tier)) && Succeeds(player, fmt::format("tier {}", tier), rate))
                return Tier(tier);
    return Tier::Tier1;
}

// One that can still grow, if there is any.
const Data::EquipmentConfigData* DrawItem(Player& player, RarityType rarity, Tier tier, int clientVersion,
                                          std::optional<StatCategory> category = {}) {
    // Items newer than the client are left out. Those at their maximum serve only when nothing
    // else fits, and null means that nothing fits at all.
    std::vector<const Data::EquipmentConfigData*> growing, complete;
    for (const auto& [id, item] : player.Config().Equipment.EquipmentData)
        if (item->Rarity == rarity && item->Tier == tier && item->Version <= clientVersion &&
            (!category || Rules::CategoryOfItem(id) == *category))
            (player.HasAtMaximum(*item) ? complete : growing).push_back(item.get());
    if (!growing.empty()) return PickOne(player, growing);
    return complete.empty() ? nullptr : PickOne(player, complete);
}

// The very first items: something for the ball and something for the rider.
void GiveFirstItems(Player& player, int copies, int clientVersion,
                    std::vector<Data::User::EquipmentRewardData>& given) {
    for (StatCategory category : {StatCategory::Stat, StatCategory::Powerup}) {
        // The odd copy goes to Stat: 5 copies become 3 and 2, a single one leaves nothing for
        // Powerup.
        int share = category == StatCategory::Stat ? copies - copies / 2 : copies / 2;
        const Data::EquipmentConfigData* item =
            DrawItem(player, RarityType::Common, Tier::Tier1, clientVersion, category);
        if (item && share > 0) given.push_back(GiveItem(player, item->ID, share));
    }
}

// Creates the entry if it is missing, so it is meant for giving, not for looking. The reference
// points into the record, and changes through it are booked directly.
SkinData& SkinOf(Player& player, int id) {
    Data::Shared<SkinData>& skin = player.Record.Skins.Inventory[id];
    if (!skin) skin = std::make_shared<SkinData>(SkinData{id});
    return *skin;
}

// The id must be one that the configuration knows, as the result of FindSkin is used unchecked.
const Data::GameConfiguration::SkinUnlockData& UnlockingOf(const Player& player, int skin) {
    return player.Config().Skins.UnlockDataPerRarity.at(int(player.Content().FindSkin(skin)->Rarity));
}

}  // namespace

Data::User::EquipmentRewardData GiveItem(Player& player, int id, int copies) {
    Data::Shared<EquipmentData>& item = player.Record.Equipment[id];
    // The first copy becomes the item itself, so Quantity counts only the spare ones: 5 copies of
    // a new item add 4, while the reward still reports 5. A new item therefore needs at least one
    // copy.
    int added = copies;
    if (!item) {
        item = std::make_shared<EquipmentData>();
        item->EquipmentID = id, item->Level = 1, item->TimeUnlocked = player.Now();
        --added;
    }
    item->Quantity += added;
    // A snapshot, so later changes to the item do not alter this reward.
    return {std::make_shared<EquipmentData>(*item), copies};
}

Data::User::SkinRewardData GiveSkin(Player& player, int id, int copies) {
    const auto& unlocking = UnlockingOf(player, id);
    SkinData& skin = SkinOf(player, id);
    int substitute = 0;
    if (skin.Unlocked) {
        // Whole numbers, divided before the copies are counted: at a RezCost of 33 and 10 copies
        // needed, one copy brings 66 / 10 = 6 and three bring 18. The lower bound of 1 avoids a
        // division by zero.
        substitute = RuvizazForRezOfACopy * unlocking.RezCost / std::max(unlocking.CopiesNeeded, 1) * copies;
        player.Earn(substitute);
    } else {
        skin.Copies += copies;
        skin.Unlocked = skin.Copies >= unlocking.CopiesNeeded;
    }
    return {std::make_shared<SkinData>(skin), copies, substitute};
}

SkinData GiveWholeSkin(Player& player, int id) {
    SkinData& skin = SkinOf(player, id);
    // Copies beyond the needed number are kept. Unlike GiveSkin, this pays nothing for a skin he
    // has already.
    skin.Copies = std::max(skin.Copies, UnlockingOf(player, id).CopiesNeeded);
    skin.Unlocked = true;
    return skin;
}

void GiveRandomItems(Player& player, RarityType rarity, int copies, int clientVersion,
                     const Data::LootBoxRewardData* tierRates, std::vector<Data::User::EquipmentRewardData>& given) {
    // A few items with several copies each, rather than one of everything.
    for (int stacks = std::clamp((copies + 2) / 3, 1, 4); stacks > 0 && copies > 0; --stacks) {
        // Rounded up, so that the last stack uses up the rest: 7 copies make 3 stacks of 3, 2 and
        // 2, and 30 make 4 stacks of 8, 8, 7 and 7.
        int share = (copies + stacks - 1) / stacks;
        copies -= share;
        const Data::EquipmentConfigData* item = DrawItem(player, rarity, DrawTier(player, tierRates), clientVersion);
        // The share is already taken off, so it lapses and the other stacks keep their size.
        if (!item) continue;
        // An item drawn twice, even for an earlier rarity of the same box, stays one entry with
        // the newer snapshot and the sum of the copies.
        auto same = std::find_if(given.begin(), given.end(),
                                 [&](const auto& other) { return other.Equipment->EquipmentID == item->ID; });
        Data::User::EquipmentRewardData reward = GiveItem(player, item->ID, share);
        if (same == given.end())
            given.push_back(reward);
        else
            same->Equipment = reward.Equipment, same->Count += share;
    }
}

std::optional<Data::User::SkinRewardData> GiveRandomSkin(Player& player, Data::SkinRarity rarity, SkinPerson person,
                                                         int clientVersion, Data::CelebrationType season) {
    // Without a wish for a season, skins of the running season and those of none qualify; with
    // one, only its own do.
    auto isToBeHad = [&](Data::CelebrationType celebration) {
        return season == Data::CelebrationType::None ? IsInSeason(player.Home(), celebration) : celebration == season;
    };
    std::vector<int> missing, complete;
    for (const auto& [id, skin] : player.Config().Skins.SkinsData) {
        bool fits = person == SkinPerson::Any || (person == SkinPerson::Torvek) == Rules::IsBallSkin(id);
        if (skin->Rarity == rarity && skin->Version <= clientVersion && fits && isToBeHad(skin->Celebration))
            (player.Skin(id).Unlocked ? complete : missing).push_back(id);
    }
    // Skins still locked come first. A complete one is drawn only when none is missing, and
    // GiveSkin then pays Ruvizaz for it.
    if (!missing.empty() || !complete.empty())
        return GiveSkin(player, PickOne(player, missing.empty() ? complete : missing), 1);
    if (season == Data::CelebrationType::None) return {};
    return GiveRandomSkin(player, rarity, person, clientVersion);  // promised before seasons gave only their own
}

int GiveRandomSkins(Player& player, const Data::OrderedMap<int, int>& copiesByRarity, int clientVersion,
                    std::vector<Data::User::SkinRewardData>& given, Data::CelebrationType season) {
    int substitutes = 0;
    for (const auto& [rarity, copies] : copiesByRarity)
        for (int copy = 0; copy < copies; ++copy)
            if (auto skin = GiveRandomSkin(player, Data::SkinRarity(rarity), SkinPerson::Any, clientVersion, season)) {
                substitutes += skin->RuvizazSubstitute;
                given.push_back(*skin);
            }
    return substitutes;
}

Data::LootBox::LootBoxDropData OpenBox(Player& player, Data::LootBoxRarity rarity, int clientVersion) {
    Data::LootBox::LootBoxDropData drop;
    const auto* promise = player.Config().LootBox.UnlockData.Find(int(rarity));
    // A kind without a promise gives an empty drop and books nothing.
    if (!promise) return drop;
    const auto* rates = player.Content().Chests.Find(int(rarity));

    player.Earn(promise->RuvizazDropped, promise->RezDropped);
    for (const auto& [itemRarity, copies] : promise->EquipmentDropPerRarity) {
        // Asked again for each rarity: once the first items are in the record, the remaining
        // rarities are drawn the usual way.
        if (player.Record.Equipment.empty())
            GiveFirstItems(player, copies, clientVersion, drop.EquipmentDropped);
        else
            GiveRandomItems(player, RarityType(itemRarity), copies, clientVersion, rates, drop.EquipmentDropped);
    }
    int substitutes = GiveRandomSkins(player, promise->SkinDropPerRarity, clientVersion, drop.SkinsDropped);
    // Comes after the draws, so a level gained here does not change which tiers this box could
    // hold.
    player.GainExperience(promise->XPGain, "LootBox");

    // GiveSkin has already paid the substitutes; they are added only for display. A promise of 100
    // with 20 for a copy shows 120.
    drop.RuvizazDropped = promise->RuvizazDropped + substitutes;
    drop.RezDropped = promise->RezDropped;
    drop.XPEarned = promise->XPGain;
    // Read last, so that the balances include everything booked above.
    drop.RuvizazBalance = player.Record.Currencies.Ruvizaz;
    drop.RezBalance = player.Record.Currencies.Rez;
    return drop;
}

}  // namespace host
