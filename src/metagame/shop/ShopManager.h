#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/Shop.h"
#include "foundation/TimeSpan.h"
#include "metagame/Manager.h"

namespace Backend {
struct ReduceShopEquipment;
}
namespace Backend::Request::Shop {
struct BuyEquipmentResponse;
struct BuyGoodResponse;
struct BuySkinResponse;
struct ConsumePurchasedGoodsResponse;
struct GetUserShopDataResponse;
struct ListAvailableItemsResponse;
}  // namespace Backend::Request::Shop

// What the shop offers, and buying it. The game's start sets it up after all other managers.
class ShopManager : public Singleton<ShopManager>, public IManager {
public:
    using Item = Data::Shared<Data::Shop::ShopItemInfo>;
    using BuyGoodResponse = Backend::Request::Shop::BuyGoodResponse;
    using BuyEquipmentResponse = Backend::Request::Shop::BuyEquipmentResponse;
    using BuySkinResponse = Backend::Request::Shop::BuySkinResponse;

    Notice<> OnUpdateShop;             // the catalogue or the player's offers are new
    Notice<> OnConsumePurchasedGoods;  // a delivery has ended, well or not
    bool RefreshAvailableItemsOnConsume = false;

    void Init() override;
    bool IsInitialized() const override { return _isInitialized; }
    static const Data::GameConfiguration::ShopConfig& Config();
    bool IsShopUnlocked() const;

    // ---- the catalogue ----
    const std::vector<Item>& RezPacks() const { return _rezPacks; }
    const std::vector<Item>& ChestItems() const { return _chestItems; }
    const std::vector<Item>& RuvizazBundles() const { return _ruvizazBundles; }
    const std::vector<Item>& SpecialOffers() const { return _specialOffers; }
    Item GetCurrentActiveSpecialOffer() const;
    // Of a special offer; negative once it has run out.
    TimeSpan GetTimeRemaining(const Item& info, Data::Shared<Data::Shop::UserShopOffersData> data = {}) const;
    const Item& OneTimeOffer() const { return _oneTimeOffer; }  // of the last level-up, or none
    void SetOneTimeOffer(Item offer) { _oneTimeOffer = std::move(offer); }
    void ListAvailableItems(Answer<> onComplete);
    void Refresh();  // when the backend seems to know better

    // ---- offers that take turns ----
    const Data::Shared<Data::Shop::UserShopData>& UserData() const { return _userShopData; }  // never none
    int CurrentSkinID() const { return _currentShopState.SkinId; }
    DateTime NextSkinShopUpdateTime() const { return _nextSkinShopUpdateTime; }
    DateTime NextEquipmentShopUpdateTime() const { return _nextEquipmentShopUpdateTime; }
    const Data::Shop::ShopState& CurrentShopState() const { return _currentShopState; }
    void GetUserShopData(Answer<> onComplete);  // these alone
    void UpdateEquipment(int index, int left);
    static int64_t PriceOf(const Data::Shop::UserShopEquipmentData& offer, int copies);  // 0: the game lacks the item

    // ---- buying ----
    // Each for the price of this moment. If the backend asks for more, it refuses, and nothing is paid.
    void BuyShopItem(const Item& item, Answer<const BuyGoodResponse&> onSuccess, FailureAnswer onFailure);
    void ConsumePurchasedGoods();  // has delivered what is paid for
    void BuyEquipment(int index, int amount, Data::Equipment::RarityType rarity,
                      Answer<const BuyEquipmentResponse&> onSuccess, FailureAnswer onFailure);
    void BuySkin(Answer<const BuySkinResponse&> onSuccess, FailureAnswer onFailure);

    void OnWake() override;
    void OnFrame() override;

private:
    static constexpr float _minWaitTime = 5;        // seconds between two questions for a new catalogue
    static constexpr float RetryDeliveryTimer = 5;  // seconds

    void RefreshWhenDue();
    Answer<> BeginRefresh();
    void DeliverWhenDue();
    void TakeCatalogue(const Backend::Request::Shop::ListAvailableItemsResponse& response);
    void TakeUserData(const Backend::Request::Shop::GetUserShopDataResponse& response);
    void TakeGoods(const Backend::Request::Shop::ConsumePurchasedGoodsResponse& response, bool isExpected);
    std::vector<Item>* SectionOf(const Data::Shop::ShopItemInfo& item);
    void OnStockChanged(const Backend::ReduceShopEquipment& stock);

    std::vector<Item> _rezPacks, _chestItems, _ruvizazBundles, _specialOffers;
    Item _oneTimeOffer;
    Data::Shared<Data::Shop::UserShopData> _userShopData = std::make_shared<Data::Shop::UserShopData>();
    Data::Shop::ShopState _currentShopState;
    DateTime _nextSkinShopUpdateTime, _nextEquipmentShopUpdateTime;
    DateTime _catalogueEnd;  // the goods change then by themselves: a weekend, the end of an offer
    bool _isRefreshing = false;
    bool _isInitialized = false;
    float _getDataTimer = 0;
    float _deliveryTimer = std::numeric_limits<float>::max();  // until the next try; lower only while one is owed
    bool _hasPaid = false, _isDeliveryLate = false;            // late: and he has been told
};
