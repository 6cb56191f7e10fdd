/*
 * Registers the catalogue's items, what one player has bought and been offered, and the goods a
 * purchase yields. The player's own shop records have explicit JSON keys; the catalogue, ShopState
 * and VirtualGoodDropData are listed by member name alone, so no key string there keeps the JSON
 * name apart from the C++ one.
 */
#include "backend/records/Shop.h"

#include "engine/core/Registry.h"

using namespace Data::Shop;

// ShopSkinPack holds its person as a plain int, so the order counts: 0 is Any, 1 Torvek and 2
// Lunsa, and a new person belongs at the end.
ENUMERATION(SkinPerson, Any, Torvek, Lunsa)

RECORD(ShopEquipmentPack, void, Id, Quantity)
RECORD(ShopSkinPack, void, Rarity, Person)
RECORD(ShopItemInfo, void, ShortCode, Name, CurrencyCode, Tags, ChestRarity, RuvizazCost, RezCost, Order, Duration,
       RezAwarded, RuvizazAwarded, EquipmentAwarded, SkinsAwarded)
RECORD(UserShopEquipmentData, void, (EquipmentID, Key("id")), (TimesBought, Key("timesBought")),
       (LeftInShop, Key("leftInShop")))
RECORD(UserShopOffersData, void, (StartTime, Key("startTime")), (LastBoughtTime, Key("lastBoughtTime")),
       (TimesBought, Key("timesBought")))
RECORD(UserShopData, void, (BackendPlayerID, Key("backendPlayerID")), (ShopEquipment, Key("shopEquipment")),
       (LastEquipmentUserRefreshTime, Key("lastEquipmentUserRefreshTime")),
       (LastSkinUserRefreshTime, Key("lastSkinUserRefreshTime")), (LastMonthBought, Key("lastMonthBought")),
       (LastMonthCheck, Key("lastMonthCheck")), (MonthlyTier, Key("monthlyTier")),
       (SpecialOffers, Key("specialOffers")), (OneTimeOfferShown, Key("oneTimeOfferShown")),
       (RezOffersBought, Key("rezOffersBought")), (GlobalSkinID, Key("globalSkinID")),
       (CurrentSkinID, Key("currentSkinID")))
RECORD(ShopState, void, Weekend, SkinId, EquipmentIds, OfferIds)
RECORD(VirtualGoodDropData, void, ShortCode, RuvizazDropped, RuvizazBalance, RezDropped, RezBalance, EquipmentDropped,
       SkinsDropped, XPEarned)
