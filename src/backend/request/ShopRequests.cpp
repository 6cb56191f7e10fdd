/*
 * Names the reply fields of the shop's answers and builds its requests. Equipment and skins take
 * one call, since their answers carry what was bought. A BuyGoodResponse has only balances, and
 * the goods come through ConsumePurchasedGoodsRequest.
 */
#include "backend/request/ShopRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Shop;

// ListAvailableItemsResponse derives from this record, so its reply is read for the same names,
// plus Items.
RECORD(GetUserShopDataResponse, Response, (Data, Key("userShopData")), LastEquipmentShopUpdateTime,
       LastSkinShopUpdateTime, NextShopUpdateTime, CurrentSkinID)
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
    // One number serves both currencies: costs of 300 and 0 send 300, costs of 0 and 20 send 20.
    // This works as long as one of the two is 0; CurrencyCode tells which currency is meant.
    const int price = itemInfo.RuvizazCost + itemInfo.RezCost;
    return Ask<BuyGoodResponse>("Shop_BuyGood", itemInfo.ShortCode, itemInfo.CurrencyCode, ClientVersion, price);
}
RoutineOf<ConsumePurchasedGoodsResponse> ConsumePurchasedGoodsRequest() {
    return Ask<ConsumePurchasedGoodsResponse>("Shop_ConsumeGoods", ClientVersion);
}
// Four integers in a row: a swapped pair would pass MakeEvent, so keep the order of the event's
// table.
RoutineOf<BuyEquipmentResponse> BuyEquipmentRequest(int index, int equipmentID, int amount, int price) {
    return Ask<BuyEquipmentResponse>("Shop_BuyEquipment", index, equipmentID, amount, price);
}
RoutineOf<BuySkinResponse> BuySkinRequest(int skinID, int price) {
    return Ask<BuySkinResponse>("Shop_BuySkinFromShop", skinID, price);
}

}  // namespace Backend::Request::Shop
