/*
 * Keeps the player's chests in local tables and asks the backend for each change to them, so the
 * shelf changes only when a reply arrives. OnFrame drives the background work: it drops tables
 * that belong to another player, fetches the chests, then asks for missions and fan chests, both
 * of which wait for that first fetch. The retry timers steer this: zero lets a request go out,
 * Meta::Held parks it while it is under way or done, and a failure sets a few seconds. Unlocking,
 * opening and boosting are started by callers and report through their handlers.
 */
#include "metagame/lootboxes/LootBoxManager.h"

#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaUi.h"
#include "metagame/rules/LootBoxRules.h"
#include "platform/Analytics.h"

ENUMERATION(LootBoxManager::ChestType, Bronze, Silver, Gold, Crystal, Fan, Mystical, Event, Halloween, Christmas)
RECORD(LootBoxManager::UIChestData, void, Type, ImageClosed, ImageFront, ImageBack, GlowMaskPosition,
       (Sound, SoundPath))
COMPONENT(LootBoxManager, Component, LootBoxSprites, ChestsData, IsInitialized)

using Data::LootBoxRarity;

void LootBoxManager::OnWake() {
    Singleton::OnWake();
    ClearLootBoxes();
    // Zeroing the timer is enough to fetch everything again on a later frame. The old tables stay
    // in use until the reply replaces them.
    OnRepairLootBoxes.Add(this, [this] { _retryLootBoxRefreshTimer = 0; });
}

void LootBoxManager::OnFrame() {
    // This comes first so that, after a change of player, the steps below start from empty tables
    // and zeroed timers.
    ForgetOtherPlayer();
    TryRefreshLootBox();
    TryCreateMission();
    TryGenerateFanChest(false);
}

// A second call means that the game has restarted around this manager.
void LootBoxManager::Init() {
    ForgetOtherPlayer();
    // The exchange returns the old flag, so the first call leaves the timer alone and later ones
    // force a new fetch. ForgetOtherPlayer resets the flag, which makes the next call a first one
    // again.
    if (std::exchange(_hasBeenSetUp, true)) _retryLootBoxRefreshTimer = 0;
}

bool LootBoxManager::IsInitialized() const {
    if (_hasFetchedLootBoxOnce) return true;
    // With the feature switched off no fetch goes out, so waiting for one would never end; being
    // signed in is then enough. The configuration is asked whether it is there before it is read.
    bool isSwitchedOff = GameConfigurationManager::IsInitialized() && !Config().IsActive;
    return isSwitchedOff && UserManager::BackendIsAuthenticated();
}

bool LootBoxManager::IsFeatureActive() const { return UserManager::BackendIsAuthenticated() && Config().IsActive; }
const Data::GameConfiguration::LootBoxConfig& LootBoxManager::Config() { return Meta::Config().LootBox; }
Data::User::Server& LootBoxManager::UserServer() const { return Meta::Player(); }

void LootBoxManager::ClearLootBoxes() {
    _lootBoxes.clear();
    _fanChests.clear();
    _lootBoxSpawned.clear();
    _retryMissionCreateTimer = _retryLootBoxRefreshTimer = _retryGenerateFanChestTimer = 0;
    _hasFetchedLootBoxOnce = false;
}

void LootBoxManager::ForgetOtherPlayer() {
    // Before the first fetch the tables have no owner, so there is nothing to compare.
    if (!_hasFetchedLootBoxOnce || _playerID == Meta::PlayerID()) return;
    ClearLootBoxes();
    _hasBeenSetUp = false;
}

// ---- fetching: once, from then on the replies keep the tables current ----

void LootBoxManager::TryRefreshLootBox() {
    if (!IsFeatureActive()) return;
    if (_retryLootBoxRefreshTimer > 0 || !UserManager::BackendIsAvailable()) {
        _retryLootBoxRefreshTimer -= Time::Delta();
        return;
    }
    // Set before sending, or the next frame would send the same request again.
    _retryLootBoxRefreshTimer = Meta::Held;
    // The player can change while the request is under way. A reply meant for the earlier one is
    // dropped, and the zeroed timer asks again for the present one.
    auto take = [this, asker = Meta::PlayerID()](const Backend::Request::LootBox::GetLootBoxesResponse& response) {
        if (asker == Meta::PlayerID()) return TakeLootBoxes(response);
        _retryLootBoxRefreshTimer = 0;
    };
    auto retry = [this](const Failure& failure) {
        _retryLootBoxRefreshTimer = RetryLootBoxTimer;
        Meta::PopupOnce(failure);
    };
    Backend::Request::LootBox::GetLootBoxes().Run(this, take, retry);
}

void LootBoxManager::TakeLootBoxes(const Backend::Request::LootBox::GetLootBoxesResponse& response) {
    // A reply without chest data counts as an empty shelf, not as a failure.
    const auto owned = response.UserLootBoxes ? *response.UserLootBoxes : Data::LootBox::UserLootBoxes();
    _retryLootBoxRefreshTimer = Meta::Held;
    _hasFetchedLootBoxOnce = true;
    _playerID = Meta::PlayerID();

    // The shelf is rebuilt, so a chest that the reply no longer lists disappears. Empty entries
    // are left out here and wherever else the table is filled; the loops over it rely on that and
    // don't test for null.
    _lootBoxes.clear();
    for (const auto& [id, box] : owned.LootBoxes)
        if (box) _lootBoxes[box->Slot] = box;
    LastAdStartTime = TimeHelper::FromMilliseconds(double(owned.LastAdStartTime));
    // The fetched fan chests are put into the shape of a fan chest reply, its first part left
    // empty, so that both ways in share one method.
    TakeFanChests({{}, owned.FanChests, owned.LastFanChestAvailableTime, owned.LastAdFanChestAvailableTime});
    StoreMission(response.NewMissionData);
}

// ---- unlocking and opening ----

int LootBoxManager::TimeRemaining(const Box& data) {
    return data ? Rules::UnlockTimeRemaining(Config(), *data, Meta::ServerNow()) : 0;
}

int LootBoxManager::RemainingRezCost(const Box& data) {
    return data ? Rules::OpenPrice(Config(), *data, Meta::ServerNow()) : 0;
}

bool LootBoxManager::HasCurrentlyOpeningLootBox() const {
    return std::ranges::any_of(_lootBoxes, [](const auto& slot) { return slot.second->TimeStarted > 0; });
}

bool LootBoxManager::IsUnlockingSomeLootBox() const {
    // A chest whose time has run out still has a start time but no longer counts here, so another
    // can be unlocked while it waits to be opened.
    return std::ranges::any_of(
        _lootBoxes, [](const auto& slot) { return slot.second->TimeStarted > 0 && TimeRemaining(slot.second) > 0; });
}

bool LootBoxManager::StartUnlockingLootBox(const Box& data, Answer<const StartUnlockingLootBoxResponse&> onSuccess,
                                           FailureAnswer onFailure) {
    if (IsUnlockingSomeLootBox()) {
        Meta::ShowMessage("UILootbox_ErrorUnlockInProgress");
        return false;
    }
    if (!IsFeatureActive()) {
        ConnectionFail(onFailure);
        return false;
    }
    // The lambda holds the caller's record, which therefore lives until the reply. A reply without
    // a chest gives no start time to store, so the tables are fetched again instead.
    auto start = [this, data](const StartUnlockingLootBoxResponse& response) {
        if (!response.LootBoxData) return OnRepairLootBoxes();
        data->TimeStarted = response.LootBoxData->TimeStarted;
        // The caller's record may be older than the last fetch.
        if (Box* stored = _lootBoxes.Find(data->Slot)) (*stored)->TimeStarted = data->TimeStarted;
        OnUnlockStarted();
        GameAnalytics::LootboxUnlockStart(*data);
    };
    Backend::Request::LootBox::StartUnlockingLootBoxRequest(data->LootBoxID)
        .Match(this, start)
        .Match(onSuccess, onFailure)
        .Run();
    return true;
}

bool LootBoxManager::OpenLootBox(const Box& data, bool withRez, Answer<const OpenLootBoxResponse&> onSuccess,
                                 FailureAnswer onFailure) {
    if (!IsFeatureActive()) {
        ConnectionFail(onFailure);
        return false;
    }
    // Having exactly the price is enough: at a cost of 30, 30 Rez pass and 29 lead to the shop.
    if (withRez && RemainingRezCost(data) > Currencies::Rez()) {
        MetaUi::Current().ShowNotEnoughRezAndGoToShop("UILootbox_NotEnoughRezToOpen");
        return false;
    }
    if (!withRez && TimeRemaining(data) > 0) {
        Meta::ShowMessage("UILootbox_StillUnlocking");
        return false;
    }
    // The slot is copied now because the reply handler removes the chest by slot, not by its ID.
    auto open = [this, slot = data->Slot](const OpenLootBoxResponse& response) {
        _lootBoxes.erase(slot);
        if (response.OpenedData) GameAnalytics::LootboxUnlockEnd(*response.OpenedData);
        Meta::Count(Data::Statistic::Stat::ChestOpened);
        UpdateGiveDrop(response.DropData);
    };
    Backend::Request::LootBox::OpenLootBoxRequest(data->LootBoxID, withRez, withRez ? RemainingRezCost(data) : 0)
        .Match(this, open)
        .Match(onSuccess, onFailure)
        .Run();
    return true;
}

bool LootBoxManager::ApplyAdBoostLootBox(Answer<const AdBoostLootBoxResponse&> onSuccess, FailureAnswer onFailure) {
    if (!IsFeatureActive()) {
        ConnectionFail(onFailure);
        return false;
    }
    auto boost = [this](const AdBoostLootBoxResponse& response) {
        // The table takes the reply's record in place of its own; a caller that still holds the
        // former one won't see the boost in it.
        if (response.LootBoxData) _lootBoxes[response.LootBoxData->Slot] = response.LootBoxData;
        LastAdStartTime = TimeHelper::FromMilliseconds(double(response.LastAdStartTime));
    };
    Backend::Request::AdBoost::ApplyAdBoostLootBoxRequest().Match(this, boost).Match(onSuccess, onFailure).Run();
    return true;
}

void LootBoxManager::UpdateGiveDrop(const Data::Shared<Data::LootBox::LootBoxDropData>& dropData) {
    using enum CurrencyUpdateReason;
    // Without a drop there are no balances to apply, so the whole player is loaded again.
    if (!dropData) return Meta::ReloadPlayer();
    Currencies::UpdateCurrency(CurrencyType::Ruvizaz, dropData->RuvizazBalance, LootBoxReward);
    Currencies::UpdateCurrency(CurrencyType::Rez, dropData->RezBalance,
                               dropData->RezDropped < 1 ? LootboxInstantOpen : LootBoxReward);
    Meta::Deliver(dropData->EquipmentDropped, dropData->SkinsDropped);
}

void LootBoxManager::ConnectionFail(const FailureAnswer& onFailure) {
    if (!onFailure) return;
    // IsFeatureActive needs both a signed-in player and an active feature, so if the player is
    // signed in, the feature must be what is off.
    Meta::ShowMessage(UserManager::BackendIsAuthenticated() ? "UILootbox_FeatureDisabled" : "Common_NotConnected");
}

// ---- looks ----

std::shared_ptr<Sprite> LootBoxManager::GetLootBoxSprite(LootBoxRarity rarity) const {
    return Meta::EntryOf(LootBoxSprites, rarity);
}

std::string LootBoxManager::LootBoxRarityName(LootBoxRarity rarity) {
    using enum LootBoxRarity;
    // The three fan rarities share one text, and SilverShop below borrows the key of Silver.
    if (rarity == Fan1 || rarity == Fan2 || rarity == Fan3) return "UILootbox_RarityFan";
    return "UILootbox_Rarity" + NameOf(rarity == SilverShop ? Silver : rarity);
}

const LootBoxManager::UIChestData* LootBoxManager::FindEventChest(ChestType type) const {
    auto found = std::ranges::find(ChestsData, type, &UIChestData::Type);
    if (found != ChestsData.end()) return &*found;
    // The fallback calls this method once more with Event; returning null for Event itself is what
    // ends the recursion when no such entry exists.
    return type == ChestType::Event ? nullptr : FindEventChest(ChestType::Event);
}

const LootBoxManager::UIChestData* LootBoxManager::FindEventChest(std::string_view typeName) const {
    for (const UIChestData& chest : ChestsData)
        if (NameOf(chest.Type) == typeName) return &chest;
    return FindEventChest(ChestType::Event);
}
