/*
 * Keeps the shop's catalogue and the player's rotating offers up to date, sends purchases and
 * brings in what was paid for. Between runs, each frame checks two timers: one asks for new offers
 * once their end has passed, the other retries a delivery that failed. Shop goods are paid first
 * and fetched by a second request, with _hasPaid and _isDeliveryLate remembering how far that got;
 * equipment and skins arrive with the answer to the purchase itself. Answers replace the stored
 * records, but unchanged ones keep their identity.
 */
#include "metagame/shop/ShopManager.h"

#include "backend/request/Messages.h"
#include "backend/request/ShopRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/MetaUi.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/shop/SkinsManager.h"
#include "platform/Analytics.h"

COMPONENT(ShopManager, Component, IsInitialized, CurrentSkinID)

using Backend::Request::Shop::ConsumePurchasedGoodsResponse;
using Backend::Request::Shop::GetUserShopDataResponse;
using Backend::Request::Shop::ListAvailableItemsResponse;

namespace {

// The commas around both sides make whole tags match: "rez" is found in "rez,special" but not in
// "rezpack".
bool HasTag(const Data::Shop::ShopItemInfo& item, const std::string& tag) {
    return ("," + item.Tags + ",").find("," + tag + ",") != std::string::npos;
}

Data::LootBox::LootBoxDropData AsChestContents(const Data::Shop::VirtualGoodDropData& goods) {
    return {.RuvizazDropped = goods.RuvizazDropped,
            .RezDropped = goods.RezDropped,
            .RezBalance = goods.RezBalance,
            .EquipmentDropped = goods.EquipmentDropped,
            .SkinsDropped = goods.SkinsDropped,
            .XPEarned = goods.XPEarned};
}

// What is as it was stays the same record, so that its card can stay on the shelf.
template <class T>
void KeepIfSame(Data::Shared<T>& fresh, const Data::Shared<T>& old) {
    // Compares the whole serialized content, so a single differing field is enough to keep the
    // fresh record.
    if (fresh && old && Json::Serialize(*fresh) == Json::Serialize(*old)) fresh = old;
}

// Whatever was bought is unwrapped, but for coins and gems, which fly to their counters.
constexpr auto Parcel = Data::LootBoxRarity::EquipmentShop;
// Only the default wrapping is skipped when there is nothing but currency; a real chest is shown
// even if it holds only coins.
void Unwrap(const Data::LootBox::LootBoxDropData& goods, Data::LootBoxRarity wrapping = Parcel) {
    if (wrapping == Parcel && goods.EquipmentDropped.empty() && goods.SkinsDropped.empty()) return;
    MetaUi::Current().ShowLootBoxReward(goods, wrapping);
}

}  // namespace

void ShopManager::OnWake() {
    Singleton::OnWake();
    Backend::OnMessage("User_ReduceShopEquipment", this, &ShopManager::OnStockChanged);
    // The offer in the response replaces that of the previous level-up before the refresh is sent.
    UserManager::Instance()->OnLevelUp.Add(this, [this](const UserManager::LevelUpResponse& response, int, int) {
        SetOneTimeOffer(response.OneTimeOffer);
        Refresh();
    });
}

void ShopManager::Init() {
    ListAvailableItems({this, [this] {
                            // Listeners to this first notice still find IsInitialized() false, as
                            // the flag is set after it. The exchange lets only the first answer
                            // start a delivery.
                            OnUpdateShop();
                            // The game may have ended between paying and delivery.
                            if (!std::exchange(_isInitialized, true)) ConsumePurchasedGoods();
                        }});
}

void ShopManager::OnFrame() {
    // During a run neither timer moves, so nothing is asked for or delivered by itself until the
    // player is back.
    if (!_isInitialized || MetaRun::Current().IsInGame() || !UserManager::BackendIsAvailable()) return;
    RefreshWhenDue();
    DeliverWhenDue();
}

const Data::GameConfiguration::ShopConfig& ShopManager::Config() { return Meta::Config().Shop; }
bool ShopManager::IsShopUnlocked() const { return Meta::Player().Level >= Config().UnlockLevel; }

// ---- the catalogue ----

void ShopManager::ListAvailableItems(Answer<> onComplete) {
    auto take = [this](const ListAvailableItemsResponse& response) { TakeCatalogue(response); };
    Backend::Request::Shop::ListAvailableItemsRequest().Match(this, take, Meta::PopupOnce).Do(onComplete).Run();
}

// Does not look at the wait or at a request already under way; only RefreshWhenDue does.
void ShopManager::Refresh() { ListAvailableItems(BeginRefresh()); }

// To be called right before the request is sent: it restarts the wait and blocks further timed
// requests until the returned answer has run. The caller has to pass that answer on, or
// _isRefreshing stays set.
Answer<> ShopManager::BeginRefresh() {
    _getDataTimer = 0;
    _isRefreshing = true;
    return {this, [this] {
                OnUpdateShop();
                _isRefreshing = false;
            }};
}

void ShopManager::RefreshWhenDue() {
    _getDataTimer += Time::Delta();
    if (_isRefreshing || _getDataTimer < _minWaitTime) return;
    // The end of the catalogue is checked first because its answer brings the player's offers too.
    // Otherwise the earlier of the two rotation times is enough to ask for those offers alone.
    const DateTime now = TimeHelper::ServerTimeUpdated();
    if (now > _catalogueEnd)
        Refresh();
    else if (now > std::min(_nextEquipmentShopUpdateTime, _nextSkinShopUpdateTime))
        GetUserShopData(BeginRefresh());
}

void ShopManager::TakeCatalogue(const ListAvailableItemsResponse& response) {
    // Old items are gathered from all sections before these are cleared, so an unchanged item is
    // found again by its ShortCode.
    std::vector<Item> before;
    for (std::vector<Item>* section : {&_rezPacks, &_chestItems, &_ruvizazBundles, &_specialOffers}) {
        before.insert(before.end(), section->begin(), section->end());
        section->clear();
    }
    for (Item& item : Meta::Present(response.Items)) {
        KeepIfSame(item, Find(before, [&](const Item& old) { return old->ShortCode == item->ShortCode; }));
        // An item without a known tag is not kept.
        if (std::vector<Item>* section = SectionOf(*item)) section->push_back(item);
    }

    _catalogueEnd = TimeHelper::FromMilliseconds(double(response.NextShopUpdateTime));
    // Has to come before TakeUserData, which fills in the skin and equipment of the new state;
    // clearing later would lose them.
    _currentShopState = {};
    TakeUserData(response);
    _currentShopState.Weekend = std::ranges::any_of(
        _ruvizazBundles, [](const Item& item) { return item->ShortCode.find("Weekend") != std::string::npos; });
    // Without player data OfferIds stays unset, which is different from a list with no offers in
    // it.
    if (!response.Data) return;
    std::vector<std::string>& offers = _currentShopState.OfferIds.emplace();
    for (const Item& offer : _specialOffers) offers.push_back(offer->ShortCode);
}

// The first matching tag decides: an item tagged "rez,special" goes to the rez packs and not to
// the special offers.
std::vector<ShopManager::Item>* ShopManager::SectionOf(const Data::Shop::ShopItemInfo& item) {
    if (HasTag(item, "rez")) return &_rezPacks;
    if (HasTag(item, "chest")) return &_chestItems;
    if (HasTag(item, "ruvizaz")) return &_ruvizazBundles;
    return HasTag(item, "special") ? &_specialOffers : nullptr;
}

// Starter comes before tier and tier before monthly, whatever their order in the catalogue. If
// several offers share a prefix, the last one counts. With none of these, the first special offer
// is taken.
ShopManager::Item ShopManager::GetCurrentActiveSpecialOffer() const {
    Item starter, tier, monthly;
    for (const Item& offer : _specialOffers) {
        if (offer->ShortCode == "Bundle_Starter") starter = offer;
        if (offer->ShortCode.starts_with("Bundle_Tier")) tier = offer;
        if (offer->ShortCode.starts_with("Bundle_Monthly")) monthly = offer;
    }
    for (const Item& featured : {starter, tier, monthly})
        if (featured) return featured;
    return Meta::EntryOf(_specialOffers, 0);
}

TimeSpan ShopManager::GetTimeRemaining(const Item& info, Data::Shared<Data::Shop::UserShopOffersData> data) const {
    // The player's offers are looked up by Name, not by ShortCode. An offer the player has no data
    // for gets an empty time span. Otherwise, start 1000 and duration 500 at server time 1700 give
    // -200 milliseconds.
    if (info && !data) data = _userShopData->SpecialOffers.ValueOr(info->Name, nullptr);
    if (!info || !data) return {};
    DateTime end = TimeHelper::FromMilliseconds(double(data->StartTime + info->Duration));
    return TimeSpan(end - TimeHelper::ServerTimeUpdated());
}

// ---- offers that take turns ----

void ShopManager::GetUserShopData(Answer<> onComplete) {
    auto take = [this](const GetUserShopDataResponse& response) { TakeUserData(response); };
    Backend::Request::Shop::GetUserShopDataRequest().Match(this, take, Meta::PopupOnce).Do(onComplete).Run();
}

// Also serves the catalogue's answer, which carries the same fields. The times and the skin are
// taken in any case.
void ShopManager::TakeUserData(const GetUserShopDataResponse& response) {
    auto after = [](int64_t time, int duration) { return TimeHelper::FromMilliseconds(double(time + duration)); };
    _nextSkinShopUpdateTime = after(response.LastSkinShopUpdateTime, Config().SkinOfferDuration);
    _nextEquipmentShopUpdateTime = after(response.LastEquipmentShopUpdateTime, Config().EquipmentOfferDuration);
    _currentShopState.SkinId = response.CurrentSkinID;
    _currentShopState.EquipmentIds.reset();
    // Keeps the previous record when none came, so that _userShopData is never null; EquipmentIds
    // stays unset.
    if (!response.Data) return;
    const auto before = std::exchange(_userShopData, response.Data);
    // Matched by slot: the same item in another slot counts as new.
    for (auto& [index, offer] : _userShopData->ShopEquipment)
        KeepIfSame(offer, before->ShopEquipment.ValueOr(index, nullptr));
    for (auto& [name, offer] : _userShopData->SpecialOffers)
        KeepIfSame(offer, before->SpecialOffers.ValueOr(name, nullptr));
    std::vector<int>& offered = _currentShopState.EquipmentIds.emplace();
    for (const auto& [index, offer] : _userShopData->ShopEquipment)
        if (offer) offered.push_back(offer->EquipmentID);
}

void ShopManager::OnStockChanged(const Backend::ReduceShopEquipment& stock) {
    UpdateEquipment(stock.Index, stock.Left);
}

// The cost is looked up by rarity, then by tier; a tier without a cost gives 0. Copies bought
// earlier raise the price through TimesBought.
int64_t ShopManager::PriceOf(const Data::Shop::UserShopEquipmentData& offer, int copies) {
    const Equipment::Definition item = Equipment::FindDefinition(offer.EquipmentID);
    const auto* prices = item ? Config().EquipmentByRarity.Find(int(item->Rarity)) : nullptr;
    return prices ? Rules::OfferedItemPrice(prices->CostByTier.ValueOr(int(item->Tier), 0), offer.TimesBought, copies)
                  : 0;
}

void ShopManager::UpdateEquipment(int index, int left) {
    // Writes into the shared record, so whoever holds this offer sees the new stock without a
    // refresh. An unknown index is ignored.
    if (auto offer = _userShopData->ShopEquipment.ValueOr(index, nullptr)) offer->LeftInShop = left;
}

// ---- buying ----

void ShopManager::BuyShopItem(const Item& item, Answer<const BuyGoodResponse&> onSuccess, FailureAnswer onFailure) {
    // Paying only updates the balances; the goods come with the delivery started at the end.
    auto pay = [this, item](const BuyGoodResponse& response) {
        constexpr auto reason = CurrencyUpdateReason::PurchaseShopItem;
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, reason);
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance, reason);
        GameAnalytics::BuyInShop(item->Tags, item->RuvizazCost, item->RezCost, item->ShortCode, 1);
        // Set before the request, so that its answer counts as expected and is unwrapped at once.
        _hasPaid = true;
        ConsumePurchasedGoods();
    };
    // He may have paid, and only the answer got lost.
    auto ask = [this](const Failure& failure) {
        // A timer at 0 makes the next frame between runs ask for a delivery. _hasPaid stays false,
        // so goods found this way wait their turn, and a failed try shows no message about
        // lateness.
        if (failure.Code == FailureCodes::BackendSdk_Error) _deliveryTimer = 0;
    };
    Backend::Request::Shop::BuyGoodRequest(*item).Match(this, pay, ask).Match(onSuccess, onFailure).Run();
}

// ---- delivery: tried again until it is there ----

void ShopManager::ConsumePurchasedGoods() {
    // Stops DeliverWhenDue from sending a second request while this one runs. Success leaves the
    // timer held; failure sets it going again.
    _deliveryTimer = Meta::Held;
    auto take = [this](const ConsumePurchasedGoodsResponse& response) {
        // Goods are expected if paid for in this session and not yet reported late. Both flags are
        // used up here: _isDeliveryLate is only ever set while _hasPaid is, so skipping its
        // exchange leaves nothing behind.
        const bool isExpected = std::exchange(_hasPaid, false) && !std::exchange(_isDeliveryLate, false);
        TakeGoods(response, isExpected && !MetaRun::Current().IsInGame());
        OnConsumePurchasedGoods();
        // Asked for from outside and good for one delivery; a failed try leaves it set for the
        // next.
        if (std::exchange(RefreshAvailableItemsOnConsume, false)) Refresh();
    };
    auto tryAgain = [this] {
        _deliveryTimer = RetryDeliveryTimer;
        // The message comes once per late delivery: after three failures in a row the player has
        // seen it once, and _hasPaid still holds.
        if (_hasPaid && !std::exchange(_isDeliveryLate, true))
            MetaUi::Current().ShowInTurn([] { Meta::ShowMessage("UIShop_DeliveryLate"); });
        OnConsumePurchasedGoods();
    };
    Backend::Request::Shop::ConsumePurchasedGoodsRequest().Run(this, take, tryAgain);
}

void ShopManager::DeliverWhenDue() {
    if (_deliveryTimer == Meta::Held) return;
    _deliveryTimer -= Time::Delta();
    if (_deliveryTimer <= 0) ConsumePurchasedGoods();
}

// Books everything delivered, then shows it: at once if expected, otherwise when its turn comes.
void ShopManager::TakeGoods(const ConsumePurchasedGoodsResponse& response, bool isExpected) {
    const auto openedBoxes = Meta::Present(response.LootBoxOpenData);
    for (const auto& opened : openedBoxes) GameAnalytics::LootboxUnlockEnd(*opened);
    // Chests and opened boxes are paired by their order: the second "LootChest" takes the rarity
    // of the second box. If the boxes run out, the goods are wrapped as a parcel.
    auto nextBox = openedBoxes.begin();
    const auto delivered = Meta::Present(response.GoodsData);
    for (const auto& goods : delivered) {
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, goods->RuvizazBalance, CurrencyUpdateReason::ShopItemGoods);
        Currencies::UpdateCurrency(CurrencyType::Rez, goods->RezBalance, CurrencyUpdateReason::ShopItemGoods);
        Meta::Deliver(goods->EquipmentDropped, goods->SkinsDropped);
        const bool isChest = goods->ShortCode.starts_with("LootChest") && nextBox != openedBoxes.end();
        const Data::LootBoxRarity wrapping = isChest ? (*nextBox++)->Rarity : Parcel;
        // Holds copies, because a show waiting its turn may run after the response is gone.
        auto unwrap = [contents = AsChestContents(*goods), wrapping] { Unwrap(contents, wrapping); };
        isExpected ? unwrap() : MetaUi::Current().ShowInTurn(unwrap);
    }
    // He now has something to lose with this device.
    const bool gotRez = std::ranges::any_of(delivered, [](const auto& goods) { return goods->RezDropped > 0; });
    if (gotRez && !UserManager::Instance()->IsLinkedToExternalService()) MetaUi::Current().QueueLinkReminder();
    // Keeps the player's record in step without asking for the shop data again.
    _userShopData->RezOffersBought = response.RezOffersBought;
}

void ShopManager::BuyEquipment(int index, int amount, Data::Equipment::RarityType rarity,
                               Answer<const BuyEquipmentResponse&> onSuccess, FailureAnswer onFailure) {
    auto take = [=](const BuyEquipmentResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance,
                                   CurrencyUpdateReason::PurchaseShopItem);
        const Equipment::Record& bought = response.EquipmentReward.Equipment;
        // The balance is already taken over, but without the record there is nothing to add or
        // show, so the player is loaded anew.
        if (!bought) return Meta::ReloadPlayer();
        std::string name = Meta::Translate("Equipment_" + std::to_string(bought->EquipmentID));
        GameAnalytics::BuyInShop("Equipment_" + NameOf(rarity), response.RuvizazSpent, 0, name, amount);
        EquipmentManager::Instance()->AddNewEquipment(bought);
        // Counted before saving, so that the save includes this purchase.
        Meta::Count(Data::Statistic::Stat::EquipmentPurchases, amount);
        Meta::SavePlayer();
        Unwrap({.EquipmentDropped = {response.EquipmentReward}});
    };
    // If the slot is empty, item and price go out as 0.
    const auto offer = _userShopData->ShopEquipment.ValueOr(index, nullptr);
    const int item = offer ? offer->EquipmentID : 0, price = offer ? int(PriceOf(*offer, amount)) : 0;
    Backend::Request::Shop::BuyEquipmentRequest(index, item, amount, price)
        .Match(this, take)
        .Match(onSuccess, onFailure)
        .Run();
}

void ShopManager::BuySkin(Answer<const BuySkinResponse&> onSuccess, FailureAnswer onFailure) {
    auto take = [](const BuySkinResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, CurrencyUpdateReason::PurchaseShopItem);
        SkinsManager& wardrobe = *SkinsManager::Instance();
        Data::LootBox::LootBoxDropData parcel;
        const std::vector<SkinsManager::Skin> skins = Meta::Present(response.Skins);
        for (const SkinsManager::Skin& skin : skins) {
            wardrobe.UpdateSkin(skin);
            // Splits the price evenly for the statistics, rounding down: 101 for two skins is
            // reported as 50 each. The division is reached only when there is at least one skin.
            int share = response.RezSpent / int(skins.size());
            GameAnalytics::BuyInShop("Skin", 0, share, wardrobe.GetSkinCuteName(skin->SkinID), 1);
            parcel.SkinsDropped.push_back({skin, 1});
        }
        // With no skins in the answer the parcel is empty, and Unwrap shows nothing.
        Unwrap(parcel);
    };
    // Buys the skin on offer when this is called; a later change of the offer does not alter the
    // request.
    const int skin = CurrentSkinID(), price = SkinsManager::Instance()->GetSkinCost(skin);
    Backend::Request::Shop::BuySkinRequest(skin, price).Match(this, take).Match(onSuccess, onFailure).Run();
}
