/*
 * Changes the items that a player owns: wearing, taking off, marking as seen and upgrading. Each
 * handler finds the item by its `equipmentID` in the player's loaded record, changes it in place
 * and sends the changed item back. Refusals come before the first change, so a refused request
 * leaves item and balance as they were. The table at the end ties the event keys to the handlers
 * and applies only while equipment is active in the configuration.
 */
#include "metagame/rules/EquipmentRules.h"
#include "services/backend/Events.h"
#include "services/backend/Player.h"

using Data::Equipment::EquipmentData;
using Data::Statistic::Stat;

namespace host {

namespace {

// Points into the player's record, so a write through it changes what he owns. Null when he does
// not own the item.
EquipmentData* Owned(Player& me, const Given& given) {
    auto* found = me.Record.Equipment.Find(given.Integer("equipmentID"));
    return found ? found->get() : nullptr;
}

Answer Equip(Player& me, const Given& given) {
    if (!me.Content().FindItem(given.Integer("equipmentID"))) return FailureCodes::Equipment_Undefined;
    EquipmentData* item = Owned(me, given);
    if (!item) return FailureCodes::Equipment_Unavailable;
    Answer answer;
    // At most one item of a category stays worn, so others of the same category come off first.
    // The item itself is passed over: equipping what is already worn answers without
    // `unequippedData`.
    for (auto& [id, other] : me.Record.Equipment) {
        if (!other->Equipped || id == item->EquipmentID ||
            Rules::CategoryOfItem(id) != Rules::CategoryOfItem(item->EquipmentID))
            continue;
        other->Equipped = false;
        answer = Answer().With("unequippedData", *other);
    }
    item->Equipped = true;
    // Counted only while the statistic is still at zero, so later changes of items leave it alone.
    if (me.Record.Stats.AllStats.ValueOr(int(Stat::ItemEquipped), 0) <= 0) me.Count(Stat::ItemEquipped);
    return std::move(answer).With("equippedData", *item);
}

Answer Unequip(Player& me, const Given& given) {
    EquipmentData* item = Owned(me, given);
    if (!item) return FailureCodes::Equipment_Unavailable;
    item->Equipped = false;
    return Answer().With("equipmentData", *item);
}

Answer SetSeen(Player& me, const Given& given) {
    EquipmentData* item = Owned(me, given);
    if (!item) return FailureCodes::Equipment_Unavailable;
    item->Seen = true;
    return Answer().With("equipmentData", *item);
}

Answer Upgrade(Player& me, const Given& given) {
    const Data::EquipmentConfigData* definition = me.Content().FindItem(given.Integer("equipmentID"));
    if (!definition) return FailureCodes::Equipment_Undefined;
    EquipmentData* item = Owned(me, given);
    if (!item) return FailureCodes::Equipment_Unavailable;
    const auto& config = me.Config().Equipment;
    if (me.HasAtMaximum(*definition)) return FailureCodes::Equipment_UpgradeMaxLevel;
    // Copies and price both follow from the level before the upgrade, so they have to be read
    // before `Level` goes up.
    int copies = Rules::UpgradeCopies(item->Level),
        price = Rules::UpgradeRuvizaz(config, definition->Rarity, item->Level);
    if (item->Quantity < copies) return FailureCodes::Equipment_UpgradeRarityCostNotMet;
    // Paying is the last check, so a lack of copies never costs Ruvizaz. A price below 1 is
    // refused too, rather than taken as free.
    if (price < 1 || !me.PayRuvizaz(price)) return FailureCodes::Equipment_UpgradeCostNotMet;
    item->Quantity -= copies;
    item->Level += 1;
    me.Advance(Data::ObjectiveType::UpgradeEquipment);
    return Answer().With("upgradedEquipment", *item).With("ruvizazBalance", me.Record.Currencies.Ruvizaz);
}

}  // namespace

const Feature EquipmentEvents = {[](const Data::GameConfiguration& config) { return config.Equipment.IsActive; },
                                 {
                                     {"Equipment_Equip", FailureCodes::Equipment_EquipFail, Equip},
                                     {"Equipment_Unequip", FailureCodes::Equipment_EquipFail, Unequip},
                                     {"Equipment_SetSeen", FailureCodes::Equipment_Update, SetSeen},
                                     {"Equipment_UpgradeEquipment", FailureCodes::Equipment_UpgradeFail, Upgrade},
                                 }};

}  // namespace host
