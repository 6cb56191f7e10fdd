/*
 * Keeps the player's items in step with his saved records and with the backend's replies.
 * UpdateEquipment builds the two lists from the records; equipping, upgrading and marking as seen
 * send a request first and change local state when the reply arrives, through Store, and then save
 * the player. Items and the player's data share the record that Store puts in both, so a change to
 * the item reaches the saved data. Each frame may also rescan for upgrades that the player can
 * afford and has not looked at, once Init has run.
 */
#include "metagame/equipment/EquipmentManager.h"

#include "backend/request/EquipmentRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/data/Preferences.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/MetaUi.h"
#include "metagame/rules/EquipmentRules.h"
#include "platform/Analytics.h"

RECORD(EquipmentManager::StatInfo, void, SkillSprite, ColorSprite, ModifierSprite, StatColor,
       (StatDescriptionId, TextKey), Category, OrderPriority)
COMPONENT(EquipmentManager, Component, TorvekEquipmentSprites, LunsaEquipmentSprites, TorvekSelectedSprite,
          LunsaSelectedSprite, TorvekOutlineSprite, LunsaOutlineSprite,
          (StatUIConfigs, IndexedBy<Data::Equipment::Stats>), RarityColors, RandomEquipmentRaritySprites,
          RandomEquipmentSprite, IsInitialized, TrueReset)

namespace {

// Holds the level at which the player last looked at the item's upgrade.
std::string SeenUpgradeKey(const Equipment& item) { return "UpgradeNotification_" + std::to_string(item.Id()); }

// Gives null when no item has the id, which the callers use as their test for ownership.
EquipmentManager::Item ItemWithID(const std::vector<EquipmentManager::Item>& items, int id) {
    return Find(items, [id](const auto& item) { return item->Id() == id; });
}

}  // namespace

void EquipmentManager::Init() {
    // Init may be called again: the listeners are added once, while the lists are rebuilt on each
    // call.
    if (!std::exchange(_isInitialized, true)) {
        // Added before the UpdateEquipment below, so that the first build already asks for an
        // upgrade check.
        OnEquipmentChanged.Add(this, [this] { SetRefreshUpgradeCheck(true); });
        UserManager::Instance()->OnUserDataCloudLoad.Add(this, &EquipmentManager::UpdateEquipment);
    }
    UpdateEquipment();
}

void EquipmentManager::OnFrame() {
    // Scans when asked to, or when the balance has moved: if it was 100 at the last scan and is
    // 250 now, an item priced at 200 may have come within reach.
    if (!_isInitialized || (!_refreshUpgradeCheck && Currencies::Ruvizaz() == _ruvizazLastRefresh)) return;
    for (const Item& item : AllEquipment) {
        // Whatever is not of the Stat category counts towards the powerup flag.
        bool& hasUnseen = item->Category() == StatCategory::Stat ? _hasUnseenStatUpgrade : _hasUnseenPowerupUpgrade;
        // A scan can raise a flag but not lower it; SetRefreshUpgradeCheck(true) lowers both
        // before a fresh count.
        hasUnseen = hasUnseen || IsUnseenUpgrade(*item);
    }
    _refreshUpgradeCheck = false;
    _ruvizazLastRefresh = Currencies::Ruvizaz();
}

const Data::GameConfiguration::EquipmentConfig& EquipmentManager::Config() { return Meta::Config().Equipment; }
// Hands out the player's own map, not a copy, so writes through it are what Meta::SavePlayer is
// called for.
Data::OrderedMap<int, Equipment::Record>& EquipmentManager::EquipmentsData() { return Meta::Player().Equipment; }

// ---- owning ----

void EquipmentManager::UpdateEquipment() {
    // The old list is set aside for lookup by id; items that are not found again drop out with it.
    std::vector<Item> before = std::exchange(AllEquipment, {});
    CurrentEquipment.clear();
    for (const auto& [id, record] : EquipmentsData()) {
        // The Equipment constructor needs a definition, so a record without one gets no item. The
        // record itself stays in the player's data.
        if (!record || !Equipment::FindDefinition(record->EquipmentID)) continue;
        // An open screen may hold it, and goes on showing the truth.
        Item item = ItemWithID(before, id);
        // Assigning into the old object keeps every pointer to it valid. The temporary has no
        // computed stats yet, so the assignment also clears the old ones.
        if (item)
            *item = Equipment(record);
        else
            item = std::make_shared<Equipment>(record);
        AllEquipment.push_back(item);
        // Both lists hold the same pointer, which UnequipLocally relies on to erase the item.
        if (item->Equipped()) CurrentEquipment.push_back(item);
    }
    // Raised last, when both lists are complete for the listeners.
    OnEquipmentChanged();
}

void EquipmentManager::AddNewEquipment(const Equipment::Record& record) {
    // An id of 0 means no item, as it does in CreateLoadout.
    if (!record || record->EquipmentID == 0) return;
    if (Item owned = GetEquipmentByID(record->EquipmentID))
        owned->SetQuantity(record->Quantity);
    else if (Equipment::FindDefinition(record->EquipmentID))
        AllEquipment.push_back(std::make_shared<Equipment>(record));
    // Stored even if the game has no definition for it; a later UpdateEquipment lists the item
    // once FindDefinition knows it.
    EquipmentsData()[record->EquipmentID] = record;
    Meta::SavePlayer();
    OnEquipmentChanged();
}

// Takes a reply's record, and answers its item if the game knows it.
EquipmentManager::Item EquipmentManager::Store(const Equipment::Record& record) {
    // A reply may leave a record out, for example when nothing had to be taken off; the callers
    // then do nothing.
    if (!record) return nullptr;
    EquipmentsData()[record->EquipmentID] = record;
    Item item = GetEquipmentByID(record->EquipmentID);
    // From here the item and the map share one record, so SetSeen or SetEquipped on the item
    // changes the saved data too.
    if (item) item->Data = record;
    return item;
}

EquipmentManager::Item EquipmentManager::GetEquipmentByID(int id) const { return ItemWithID(AllEquipment, id); }

bool EquipmentManager::HasNewEquipment(StatCategory category) const {
    return std::ranges::any_of(AllEquipment,
                               [=](const Item& item) { return item->Category() == category && !item->Seen(); });
}

void EquipmentManager::SetEquipmentSeen(const Item& item, Answer<const EquipmentResponse&> onSuccess) {
    auto mark = [this](const EquipmentResponse& response) {
        // Set after Store, because Store replaces the record and with it the old flag.
        if (Item seen = Store(response.EquipmentData)) seen->SetSeen(true);
        Meta::SavePlayer();
    };
    // A failure is logged and leaves the item unseen; the caller is not told of it.
    Backend::Request::Equipment::SetSeen(item->Id())
        .Match(this, mark)
        .Match(onSuccess, [](const Failure& failure) { Log::Error("{}", failure.Message); })
        .Run();
}

Data::Equipment::StatCategory EquipmentManager::GetStatCategory(const Data::Equipment::EquipmentData& record) {
    // Judged by the id alone, so it also answers for records that have no definition here.
    return Rules::CategoryOfItem(record.EquipmentID);
}
bool EquipmentManager::IsTorvekEquipment(int id) { return Rules::CategoryOfItem(id) == StatCategory::Stat; }
int EquipmentManager::TierLevelUnlock(Data::Equipment::Tier tier) { return Rules::TierUnlockLevel(Config(), tier); }

// ---- wearing ----

bool EquipmentManager::Equip(const Item& item, Answer<const EquippedStateResponse&> onSuccess,
                             FailureAnswer onFailure) {
    // False means that no request was sent and neither answer will come; true means only that it
    // is under way, not that the item is worn.
    if (!EquipmentsData().contains(item->Id())) return false;
    auto swap = [this](const EquippedStateResponse& response) {
        // The old item goes first, so that the category never holds two worn items and GetEquipped
        // cannot find the wrong one. If item 3 gives way to item 7, the reply carries 3 in
        // Unequipped and 7 in EquipmentData.
        UnequipLocally(response.Unequipped);
        EquipLocally(response.EquipmentData);
        Meta::SavePlayer();
    };
    Backend::Request::Equipment::Equip(item->Id()).Match(this, swap).Match(onSuccess, onFailure).Run();
    return true;
}

bool EquipmentManager::Unequip(const Item& item, Answer<const EquipmentResponse&> onSuccess, FailureAnswer onFailure) {
    if (!EquipmentsData().contains(item->Id())) return false;
    auto takeOff = [this](const EquipmentResponse& response) {
        UnequipLocally(response.EquipmentData);
        Meta::SavePlayer();
    };
    Backend::Request::Equipment::Unequip(item->Id()).Match(this, takeOff).Match(onSuccess, onFailure).Run();
    return true;
}

void EquipmentManager::EquipLocally(const Equipment::Record& record) {
    Item item = Store(record);
    if (!item) return;
    // Set here whatever flag the reply's record carries.
    item->SetEquipped(true);
    // Putting on an item that is already worn must not list it twice.
    if (!ItemWithID(CurrentEquipment, item->Id())) CurrentEquipment.push_back(item);
    constexpr auto firstItemWorn = Data::Statistic::Stat::ItemEquipped;
    // Counts the first item ever worn and no later one: a missing statistic reads as 0 and is
    // counted, and from 1 on it is left alone.
    if (Meta::Player().Stats.AllStats.ValueOr(int(firstItemWorn), 0) <= 0) Meta::Count(firstItemWorn);
}

void EquipmentManager::UnequipLocally(const Equipment::Record& record) {
    Item item = Store(record);
    if (!item) return;
    item->SetEquipped(false);
    // Compares pointers, not ids, so the item must be the very object that the list holds.
    std::erase(CurrentEquipment, item);
}

EquipmentManager::Item EquipmentManager::GetEquipped(StatCategory category) const {
    // Takes the first worn item of the category, or null if there is none.
    return Find(CurrentEquipment, [=](const Item& item) { return item->Category() == category; });
}

Data::Equipment::EquipmentLoadout EquipmentManager::CreateLoadout() const {
    // An empty slot goes into the loadout as 0.
    auto idOf = [](const Item& item) { return item ? item->Id() : 0; };
    return {.StatID = idOf(GetTorvekEquipped()), .PowerUpID = idOf(GetLunsaEquipped())};
}

void EquipmentManager::ApplyEquipments(std::span<const Item> items) const {
    std::vector<Rules::WornItem> worn;
    // The entries point into the items' definitions, so the items must outlive the calculation.
    // None of them may be null.
    for (const Item& item : items) worn.push_back({&item->ConfigData(), item->Level()});
    MetaRun& run = MetaRun::Current();
    // Starts from the base values and not from the current ones, so applying twice does not add
    // the bonuses twice.
    run.SetCurrentGameplayValues(Rules::TuningValues(Config(), run.BaseGameplayValues(), worn));
}

// Another player wore these, perhaps in a later game.
void EquipmentManager::ApplyEquipments(std::span<const Data::Equipment::EquipmentData> records) const {
    std::vector<Item> items;
    // Each record is copied into one of its own, so these items share nothing with the caller's
    // records or the player's data. Those without a definition are left out and add nothing.
    for (const Data::Equipment::EquipmentData& record : records)
        if (Equipment::FindDefinition(record.EquipmentID))
            items.push_back(std::make_shared<Equipment>(std::make_shared<Data::Equipment::EquipmentData>(record)));
    ApplyEquipments(items);
}

// ---- upgrading ----

bool EquipmentManager::UpgradeEquipment(const Item& item, Answer<const UpgradeEquipmentResponse&> onSuccess,
                                        FailureAnswer onFailure) {
    Equipment::Record record = EquipmentsData().ValueOr(item->Id(), nullptr);
    if (!record) {
        Meta::ShowMessage("UIEquipment_ErrorMissing");
        return false;
    }
    // Checked before the cost because IsUpgradeable does not look at the level cap; an item at 10
    // of 10 gets this message even if the balance would do.
    if (record->Level >= float(item->MaxLevel())) {
        Meta::ShowMessage("UIEquipment_ErrorMaxLevel");
        return false;
    }
    // One message covers too few copies, too small a balance and a level without a price.
    if (!IsUpgradeable(*item)) {
        MetaUi::Current().ShowMessageWithRuvizaz(Meta::Translate("UIEquipment_ErrorCost"));
        return false;
    }
    // Fixed before the request, since after the reply the item's level would give the price of the
    // next upgrade. The same number goes to the backend and to analytics.
    const int price = EquipmentUpgradeRuvizazCost(*item);
    auto apply = [this, price](const UpgradeEquipmentResponse& response) { ApplyUpgrade(response, price); };
    Backend::Request::Equipment::UpgradeEquipment(item->Id(), price)
        .Match(this, apply)
        .Match(onSuccess, onFailure)
        .Run();
    return true;
}

void EquipmentManager::ApplyUpgrade(const UpgradeEquipmentResponse& response, int ruvizazCost) {
    // Takes the backend's balance instead of subtracting the price, and does so even if the reply
    // lacks the item.
    Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance, CurrencyUpdateReason::EquipmentUpgrade);
    const Equipment::Record& upgraded = response.UpgradedEquipment;
    // Without the upgraded record the local state cannot be brought up to date piece by piece, so
    // the whole player is loaded again.
    if (!upgraded) return Meta::ReloadPlayer();
    // Must come before Store. It raises the old record, say from 3 to 4, and drops the computed
    // stats; Store then puts in the reply's record, already at 4. The other way round the item
    // would end at 5.
    if (Item item = GetEquipmentByID(upgraded->EquipmentID)) item->IncrementLevel();
    Store(upgraded);
    Meta::SavePlayer();
    GameAnalytics::EquipmentUpgraded(upgraded->EquipmentID, GetStatCategory(*upgraded), upgraded->Level, ruvizazCost);
}

int EquipmentManager::EquipmentUpgradeDuplicateCost(const Equipment& item) const {
    // Depends on the level alone; the price in Ruvizaz also depends on the rarity.
    return Rules::UpgradeCopies(item.Level());
}

int EquipmentManager::EquipmentUpgradeRuvizazCost(const Equipment& item) const {
    return Rules::UpgradeRuvizaz(Config(), item.Rarity(), item.Level());
}

bool EquipmentManager::HasEquipmentDuplicateCost(const Equipment& item) const {
    return item.Quantity() >= EquipmentUpgradeDuplicateCost(item);
}

bool EquipmentManager::IsUpgradeable(const Equipment& item) const {
    int cost = EquipmentUpgradeRuvizazCost(item);
    // A price of 0 or less means that no upgrade is offered, not that it is free. A balance equal
    // to the price is enough: 200 pays for 200.
    return HasEquipmentDuplicateCost(item) && cost > 0 && Currencies::Ruvizaz() >= cost;
}

EquipmentManager::Item EquipmentManager::GetReadyToUpgradeEquipment(std::optional<StatCategory> category) const {
    return Find(AllEquipment, [&](const Item& item) {
        bool isWanted = !category || item->Category() == *category;
        // The cap is tested here because IsUpgradeable leaves it out. The first match in list
        // order wins, and there may be none.
        return isWanted && item->Level() < float(item->MaxLevel()) && IsUpgradeable(*item);
    });
}

bool EquipmentManager::HasUpgradedAnItem() const {
    // Level 1 does not count as upgraded; it takes at least 2.
    return std::ranges::any_of(AllEquipment, [](const Item& item) { return item->Level() > 1; });
}

// ---- upgrades that he has not looked at ----

bool EquipmentManager::IsUnseenUpgrade(const Equipment& item) const {
    // Looking at the item at level 3 stores 3, which hides its upgrade until it reaches 4 and the
    // next one can be paid for.
    return IsUpgradeable(item) && item.Level() > Preferences::Number(SeenUpgradeKey(item));
}

void EquipmentManager::SetUpgradeSeen(const Equipment& item) {
    Preferences::SetNumber(SeenUpgradeKey(item), item.Level());
    // Other items may still have unseen upgrades, so the flags are counted anew instead of just
    // being lowered.
    SetRefreshUpgradeCheck(true);
}

void EquipmentManager::SetRefreshUpgradeCheck(bool refresh) {
    _refreshUpgradeCheck = refresh;
    // Passing false cancels a pending scan but leaves the flags as they are.
    if (refresh) _hasUnseenStatUpgrade = _hasUnseenPowerupUpgrade = false;
}

void EquipmentManager::TrueReset() {
    // Forgets the levels of listed items only, so it has to run while AllEquipment is still
    // filled.
    for (const Item& item : AllEquipment) Preferences::Remove(SeenUpgradeKey(*item));
}

// ---- looks ----

std::shared_ptr<Sprite> EquipmentManager::GetRarityEquipmentSprite(const Equipment& item) const {
    return Meta::EntryOf(IsTorvekEquipment(item.Id()) ? TorvekEquipmentSprites : LunsaEquipmentSprites, item.Rarity());
}

std::shared_ptr<Sprite> EquipmentManager::GetRaritySelectedSprite(const Equipment& item) const {
    return Meta::EntryOf(IsTorvekEquipment(item.Id()) ? TorvekSelectedSprite : LunsaSelectedSprite, item.Rarity());
}

std::shared_ptr<Sprite> EquipmentManager::GetRarityOutlineSprite(const Equipment& item) const {
    return Meta::EntryOf(IsTorvekEquipment(item.Id()) ? TorvekOutlineSprite : LunsaOutlineSprite, item.Rarity());
}

Color EquipmentManager::GetRarityColor(Data::Equipment::RarityType rarity) const {
    return Meta::EntryOf(RarityColors, rarity, White);
}

const EquipmentManager::StatInfo& EquipmentManager::InfoOf(Stats stat) const {
    static const StatInfo unknown;
    // A negative stat turns into a huge index and fails the same test as one beyond the list. The
    // static fallback keeps the returned reference valid.
    return size_t(stat) < StatUIConfigs.size() ? StatUIConfigs[size_t(stat)] : unknown;
}

std::shared_ptr<Sprite> EquipmentManager::GetStatSprite(Stats stat, bool isLarge) const {
    return isLarge ? InfoOf(stat).SkillSprite : InfoOf(stat).ColorSprite;
}

std::string EquipmentManager::GetStatDescription(Stats stat) const {
    return Meta::Translate(InfoOf(stat).StatDescriptionId);
}

std::string EquipmentManager::GetCategoryName(StatCategory category) {
    if (category == StatCategory::Stat) return Meta::Translate("Character_Torvek");
    // Substat belongs to neither character and has no name.
    return category == StatCategory::Powerup ? Meta::Translate("Character_Lunsa") : "";
}
