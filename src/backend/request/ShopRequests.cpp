#include "backend/request/ShopRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Shop;

RECORD(GetUserShopDataResponse, Response, (Data, Key("userShopData")), LastEquipmentShopUpdateTime,
       LastSkinShopUpdateTime, CurrentSkinID)
RECORD(ListAvailableItemsResponse, GetUserShopDataResponse, Items)
RECORD(BuyGoodResponse, Response, RuvizazBalance, RezBalance)
RECORD(ConsumePurchasedGoodsResponse, Response, (GoodsData, Key("virtualGoodDropData")), LootBoxOpenData,
       RezOffersBought)
RECORD(BuyEquipmentResponse, Response, TimesBought, (EquipmentReward, Key("equipment")), InStock, RuvizazBalance,
       RuvizazSpent)
RECORD(BuySkinResponse, Response, Skins, RezBalance, RezSpent)

namespace Backend::Request::Shop {

RoutineOf<GetUserShopDataResponse> GetUserShopDataRequest() { return Ask<GetUserShopDataResponse>("Shop_GetUserData"); }
RoutineOf<ListAvailableItemsResponse> ListAvailableItemsRequest() {
    return Ask<ListAvailableItemsResponse>("Shop_ListAvailableItems", ClientVersion);
}
RoutineOf<BuyGoodResponse> BuyGoodRequest(const Data::Shop::ShopItemInfo& itemInfo) {
    return Ask<BuyGoodResponse>("Shop_BuyGood", itemInfo.ShortCode, itemInfo.CurrencyCode, ClientVersion);
}
RoutineOf<ConsumePurchasedGoodsResponse> ConsumePurchasedGoodsRequest() {
    return Ask<ConsumePurchasedGoodsResponse>("Shop_ConsumeGoods", ClientVersion);
}
RoutineOf<BuyEquipmentResponse> BuyEquipmentRequest(int index, int amount) {
    return Ask<BuyEquipmentResponse>("Shop_BuyEquipment", index, amount);
}
RoutineOf<BuySkinResponse> BuySkinRequest() { return Ask<BuySkinResponse>("Shop_BuySkinFromShop"); }

}  // namespace Backend::Request::Shop
