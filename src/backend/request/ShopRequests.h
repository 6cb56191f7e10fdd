#pragma once
#include "backend/records/Shop.h"
#include "backend/request/Request.h"

namespace Backend::Request::Shop {

struct GetUserShopDataResponse : Response {
    Shared<::Data::Shop::UserShopData> Data;
    int64_t LastEquipmentShopUpdateTime = 0, LastSkinShopUpdateTime = 0;  // of the rotating offers
    int64_t NextShopUpdateTime = 0;  // from then on the goods are others, also without a new level
    int CurrentSkinID = 0;
};
RoutineOf<GetUserShopDataResponse> GetUserShopDataRequest();

struct ListAvailableItemsResponse : GetUserShopDataResponse {
    std::vector<Shared<::Data::Shop::ShopItemInfo>> Items;
};
RoutineOf<ListAvailableItemsResponse> ListAvailableItemsRequest();

// Whatever costs something is asked for with the price that the player has agreed to: a higher one is refused.
// Buying pays; consuming delivers what was paid, also in an earlier session.
struct BuyGoodResponse : Response {
    int RuvizazBalance = 0, RezBalance = 0;
};
RoutineOf<BuyGoodResponse> BuyGoodRequest(const Data::Shop::ShopItemInfo& itemInfo);

struct ConsumePurchasedGoodsResponse : Response {
    std::vector<Shared<Data::Shop::VirtualGoodDropData>> GoodsData;
    std::vector<Shared<Data::LootBox::LootBoxOpenedData>> LootBoxOpenData;
    std::vector<std::string> RezOffersBought;  // all ever bought, by short code
};
RoutineOf<ConsumePurchasedGoodsResponse> ConsumePurchasedGoodsRequest();

struct BuyEquipmentResponse : Response {
    int TimesBought = 0;
    Data::User::EquipmentRewardData EquipmentReward;
    int InStock = 0;
    int RuvizazBalance = 0, RuvizazSpent = 0;
};
RoutineOf<BuyEquipmentResponse> BuyEquipmentRequest(int index, int equipmentID, int amount, int price);

struct BuySkinResponse : Response {
    std::vector<Shared<Data::Skins::SkinData>> Skins;
    int RezBalance = 0, RezSpent = 0;
};
RoutineOf<BuySkinResponse> BuySkinRequest(int skinID, int price);

}  // namespace Backend::Request::Shop
