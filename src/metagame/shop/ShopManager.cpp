#include "metagame/shop/ShopManager.h"

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaUi.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/shop/SkinsManager.h"
#include "platform/Analytics.h"

COMPONENT(ShopManager, Component, IsInitialized, CurrentSkinID)

using Backend::Request::Shop::ConsumePurchasedGoodsResponse;
using Backend::Request::Shop::GetUserShopDataResponse;
using Backend::Request::Shop::ListAvailableItemsResponse;

namespace {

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

}  // namespace

void ShopManager::OnWake() {
    Singleton::OnWake();
    Backend::OnMessage("User_ReduceShopEquipment", this, &ShopManager::OnStockChanged);
    UserManager::Instance()->OnLevelUp.Add(this, [this](const UserManager::LevelUpResponse& response, int, int) {
        SetOneTimeOffer(response.OneTimeOffer);
        ReloadCatalogue();
    });
}

void ShopManager::Init() {
    ListAvailableItems({this, [this] {
                            OnUpdateShop();
                            // The game may have ended between paying and delivery.
                            if (!std::exchange(_isInitialized, true)) ConsumePurchasedGoods();
                        }});
}

void ShopManager::OnFrame() {
    _getDataTimer += Time::Delta();
    if (!_isInitialized || _refreshingUserData || _getDataTimer < _minWaitTime) return;
    DateTime renewal = std::min(_nextEquipmentShopUpdateTime, _nextSkinShopUpdateTime);
    if (TimeHelper::ServerTimeUpdated() <= renewal || !UserManager::BackendIsAvailable()) return;
    _getDataTimer = 0;
    _refreshingUserData = true;
    GetUserShopData({this, [this] {
                         OnUpdateShop();
                         _refreshingUserData = false;
                     }});
}

const Data::GameConfiguration::ShopConfig& ShopManager::Config() { return Meta::Config().Shop; }
bool ShopManager::IsShopUnlocked() const { return Meta::Player().Level >= Config().UnlockLevel; }

// ---- the catalogue ----

void ShopManager::ListAvailableItems(Answer<> onComplete) {
    auto take = [this](const ListAvailableItemsResponse& response) { TakeCatalogue(response); };
    Backend::Request::Shop::ListAvailableItemsRequest().Match(this, take, Meta::PopupOnce).Do(onComplete).Run();
}

void ShopManager::ReloadCatalogue() {
    ListAvailableItems({this, [this] { OnUpdateShop(); }});
}

void ShopManager::TakeCatalogue(const ListAvailableItemsResponse& response) {
    for (std::vector<Item>* section : {&_rezPacks, &_chestItems, &_ruvizazBundles, &_specialOffers}) section->clear();
    for (const Item& item : Meta::Present(response.Items))
        if (std::vector<Item>* section = SectionOf(*item)) section->push_back(item);

    _currentShopState = {};
    TakeUserData(response);
    _currentShopState.Weekend = std::ranges::any_of(
        _ruvizazBundles, [](const Item& item) { return item->ShortCode.find("Weekend") != std::string::npos; });
    if (!response.Data) return;
    std::vector<std::string>& offers = _currentShopState.OfferIds.emplace();
    for (const Item& offer : _specialOffers) offers.push_back(offer->ShortCode);
}

std::vector<ShopManager::Item>* ShopManager::SectionOf(const Data::Shop::ShopItemInfo& item) {
    if (HasTag(item, "rez")) return &_rezPacks;
    if (HasTag(item, "chest")) return &_chestItems;
    if (HasTag(item, "ruvizaz")) return &_ruvizazBundles;
    return HasTag(item, "special") ? &_specialOffers : nullptr;
}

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

void ShopManager::TakeUserData(const GetUserShopDataResponse& response) {
    auto after = [](int64_t time, int duration) { return TimeHelper::FromMilliseconds(double(time + duration)); };
    _nextSkinShopUpdateTime = after(response.LastSkinShopUpdateTime, Config().SkinOfferDuration);
    _nextEquipmentShopUpdateTime = after(response.LastEquipmentShopUpdateTime, Config().EquipmentOfferDuration);
    _currentShopState.SkinId = response.CurrentSkinID;
    _currentShopState.EquipmentIds.reset();
    if (!response.Data) return;
    _userShopData = response.Data;
    std::vector<int>& offered = _currentShopState.EquipmentIds.emplace();
    for (const auto& [index, offer] : _userShopData->ShopEquipment)
        if (offer) offered.push_back(offer->EquipmentID);
}

void ShopManager::OnStockChanged(const Backend::ReduceShopEquipment& stock) {
    UpdateEquipment(stock.Index, stock.Left);
}

void ShopManager::UpdateEquipment(int index, int left) {
    if (auto offer = _userShopData->ShopEquipment.ValueOr(index, nullptr)) offer->LeftInShop = left;
}

// ---- buying ----

void ShopManager::BuyShopItem(const Item& item, Answer<const BuyGoodResponse&> onSuccess, FailureAnswer onFailure) {
    auto pay = [this, item](const BuyGoodResponse& response) {
        constexpr auto reason = CurrencyUpdateReason::PurchaseShopItem;
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, reason);
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance, reason);
        GameAnalytics::BuyInShop(item->Tags, item->RuvizazCost, item->RezCost, item->ShortCode, 1);
        ConsumePurchasedGoods();
    };
    Backend::Request::Shop::BuyGoodRequest(*item).Match(this, pay).Match(onSuccess, onFailure).Run();
}

void ShopManager::ConsumePurchasedGoods() {
    auto take = [this](const ConsumePurchasedGoodsResponse& response) {
        TakeGoods(response);
        OnConsumePurchasedGoods();
        if (std::exchange(RefreshAvailableItemsOnConsume, false)) ReloadCatalogue();
    };
    auto giveUp = [this](const Failure& failure) {
        if (!Meta::IsShown(failure)) PopupTryRepair(failure, FailureRepairType::UserServerData);
        OnConsumePurchasedGoods();
    };
    Backend::Request::Shop::ConsumePurchasedGoodsRequest().Run(this, take, giveUp);
}

void ShopManager::TakeGoods(const ConsumePurchasedGoodsResponse& response) {
    std::optional<Data::LootBoxRarity> openedBox;
    for (const auto& opened : Meta::Present(response.LootBoxOpenData)) {
        GameAnalytics::LootboxUnlockEnd(*opened);
        openedBox = opened->Rarity;
    }
    bool gotRez = false;
    for (const auto& goods : Meta::Present(response.GoodsData)) {
        gotRez = gotRez || goods->RezDropped > 0;
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, goods->RuvizazBalance, CurrencyUpdateReason::ShopItemGoods);
        Currencies::UpdateCurrency(CurrencyType::Rez, goods->RezBalance, CurrencyUpdateReason::ShopItemGoods);
        Meta::Deliver(goods->EquipmentDropped, goods->SkinsDropped);
        // An offer's outfit is drawn by lot as well: it comes in a parcel, so that he learns which one it is.
        if (openedBox || !goods->SkinsDropped.empty())
            MetaUi::Current().ShowLootBoxReward(AsChestContents(*goods),
                                                openedBox.value_or(Data::LootBoxRarity::EquipmentShop));
    }
    _userShopData->RezOffersBought = response.RezOffersBought;
    // He now has something to lose with this device.
    if (gotRez && !UserManager::Instance()->IsLinkedToExternalService()) MetaUi::Current().QueueLinkReminder();
}

void ShopManager::BuyEquipment(int index, int amount, Data::Equipment::RarityType rarity,
                               Answer<const BuyEquipmentResponse&> onSuccess, FailureAnswer onFailure) {
    auto take = [=](const BuyEquipmentResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance,
                                   CurrencyUpdateReason::PurchaseShopItem);
        const Equipment::Record& bought = response.EquipmentReward.Equipment;
        if (!bought) return Meta::ReloadPlayer();
        std::string name = Meta::Translate("Equipment_" + std::to_string(bought->EquipmentID));
        GameAnalytics::BuyInShop("Equipment_" + NameOf(rarity), response.RuvizazSpent, 0, name, amount);
        EquipmentManager::Instance()->AddNewEquipment(bought);
        Meta::Count(Data::Statistic::Stat::EquipmentPurchases, amount);
        Meta::SavePlayer();
    };
    Backend::Request::Shop::BuyEquipmentRequest(index, amount).Match(this, take).Match(onSuccess, onFailure).Run();
}

void ShopManager::BuySkin(Answer<const BuySkinResponse&> onSuccess, FailureAnswer onFailure) {
    auto take = [](const BuySkinResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, CurrencyUpdateReason::PurchaseShopItem);
        SkinsManager& wardrobe = *SkinsManager::Instance();
        const std::vector<SkinsManager::Skin> skins = Meta::Present(response.Skins);
        for (const SkinsManager::Skin& skin : skins) {
            wardrobe.UpdateSkin(skin);
            int share = response.RezSpent / int(skins.size());
            GameAnalytics::BuyInShop("Skin", 0, share, wardrobe.GetSkinCuteName(skin->SkinID), 1);
        }
    };
    Backend::Request::Shop::BuySkinRequest().Match(this, take).Match(onSuccess, onFailure).Run();
}
