/*
 * Carries out one cheat for each request, chosen by the number in cheatType, with its details in
 * cheatData. Changes to the player's record and notes are made in place, while boxes and the shop
 * are read, changed and saved as a whole. Amounts for items, skins, fans and levels are held
 * within limits, and ids of items and skins must exist in the content.
 */
#include <algorithm>

#include "backend/records/Cheats.h"
#include "engine/data/Digest.h"
#include "services/backend/Boxes.h"
#include "services/backend/Drops.h"
#include "services/backend/Objectives.h"
#include "services/backend/ShopOffers.h"

using Data::LootBoxRarity;
using Data::Cheat::CheatType;
using Data::Cheat::IntValueData;
using Data::Cheat::InventoryData;
using Data::LootBox::LootBoxOrigin;

namespace host {

namespace {

// Saves only after a slot was found; with all slots taken nothing changes.
Answer AddBoxOf(Player& me, LootBoxRarity rarity) {
    Data::LootBox::UserLootBoxes boxes = BoxesOf(me);
    if (!AddBox(me, boxes, rarity, LootBoxOrigin::Cheats)) return FailureCodes::LootBox_NoFreeSlots;
    SaveBoxes(me, boxes);
    return {};
}

// Goes from the lowest rarity to the highest and keeps the last one whose minimum level is
// reached; a rarity without unlock data is passed over. If the minimums were 3, 8 and 12, level 9
// would get Gold and level 2 Bronze.
LootBoxRarity BestBoxOfLevel(const Player& me) {
    LootBoxRarity best = LootBoxRarity::Bronze;
    for (LootBoxRarity rarity : {LootBoxRarity::Silver, LootBoxRarity::Gold, LootBoxRarity::Crystal}) {
        const auto* unlock = me.Config().LootBox.UnlockData.Find(int(rarity));
        if (unlock && me.Record.Level >= unlock->MinimumLevel) best = rarity;
    }
    return best;
}

// With makeOne a chest is added only if there is none, so repeating it never gives a second. The
// fans go to every chest there is; without one they are lost.
Answer FillFanChest(Player& me, int fans, bool makeOne) {
    Data::LootBox::UserLootBoxes boxes = BoxesOf(me);
    if (makeOne && boxes.FanChests.empty()) {
        std::string id = engine::NewIdentifier();
        boxes.FanChests[id] = std::make_shared<Data::LootBox::FanChestData>(Data::LootBox::FanChestData{id});
    }
    for (auto& [id, chest] : boxes.FanChests) chest->Progress += fans;
    SaveBoxes(me, boxes);
    return {};
}

// Only moves the column that SettleEvents compares with the time, and only for events still to
// end. The next settling then closes them and hands out the rewards as usual.
void EndEvents(Player& me) { me.Database().Run("UPDATE event SET ends = ?1 WHERE ends > ?1", me.Now()); }

void RestockShop(Player& me) {
    Data::Shop::UserShopData shop = ShopOf(me);
    shop.LastEquipmentUserRefreshTime = 0;
    SaveShop(me, shop);
    me.Notes.NextShopChange = 0;
}

// For developers and tests; a program has to allow them.
Answer Cheat(Player& me, const Given& given) {
    // These read cheatData only when called, since its form depends on the cheat. Read up front,
    // it would be taken for the wrong record.
    auto amount = [&] { return given.Record<Data::GainAmountData>("cheatData").Amount; };
    auto number = [&] { return given.Record<IntValueData>("cheatData").Value; };
    auto thing = [&] { return given.Record<InventoryData>("cheatData"); };
    switch (CheatType(given.Integer("cheatType"))) {
        case CheatType::GainRez: me.Earn(0, amount()); return {};
        case CheatType::GainRuvizaz: me.Earn(amount()); return {};
        case CheatType::GainXP: me.GainExperience(amount(), "Cheats"); return {};
        case CheatType::GenerateChest:
            return AddBoxOf(me, given.Record<Data::Cheat::GenerateChestData>("cheatData").Rarity);
        case CheatType::GenerateChestByLevel: return AddBoxOf(me, BestBoxOfLevel(me));
        case CheatType::GenerateFanChest: return FillFanChest(me, 0, true);
        case CheatType::AddFanToFanChest: return FillFanChest(me, std::clamp(number(), 0, 10'000), false);
        case CheatType::AddEquipment:
            if (!me.Content().FindItem(thing().ID)) return FailureCodes::Equipment_Undefined;
            // An amount of 0 or less still gives one.
            GiveItem(me, thing().ID, std::clamp(thing().Amount, 1, 10'000));
            return {};
        case CheatType::GiveAllEquipment:
            for (const auto& [id, item] : me.Config().Equipment.EquipmentData) GiveItem(me, id, 1);
            return {};
        case CheatType::AddSkinCopy:
            if (!me.Content().FindSkin(thing().ID)) return FailureCodes::Skin_DoesNotExist;
            GiveSkin(me, thing().ID, std::clamp(thing().Amount, 1, 100));
            return {};
        case CheatType::UnlockAllSkins:
            for (const auto& [id, skin] : me.Config().Skins.SkinsData) GiveSkin(me, id, 100);
            return {};
        case CheatType::ResetObjectivesToStart: GiveFirstObjectives(me); return {};
        case CheatType::GetMoreObjectives: me.Record.Objectives.NextDailyRefillTime = 0; return {};
        case CheatType::SetPlayerLevel:
            // The experience stays as it is; only the level is set.
            me.Record.Level = std::clamp(number(), 1, me.Config().Player.MaxLevel);
            return {};
        case CheatType::SetAlmostLevelUp:
            me.Record.XP = me.Config().Player.ExperienceToLeave(me.Record.Level);
            return {};
        case CheatType::RefreshDailyRewardsTime: me.Record.LastDailyReward = 0; return {};
        case CheatType::EventControl: EndEvents(me); return {};
        case CheatType::CycleVariableShopItems: RestockShop(me); return {};
    }
    // Reached by numbers that have no case above.
    return FailureCodes::BackendSdk_EventDisabled;
}

}  // namespace

const Feature CheatEvents = {nullptr,
                             {
                                 {"Cheats", FailureCodes::BackendSdk_EventDisabled, Cheat},
                             }};

}  // namespace host
