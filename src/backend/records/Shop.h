#pragma once
#include "backend/records/LootBox.h"

namespace Data::Shop {

enum class SkinPerson { Any, Torvek, Lunsa };

struct ShopEquipmentPack {
    int Id = 0;
    int Quantity = 0;
};
struct ShopSkinPack {
    int Rarity = 0;  // a SkinRarity
    int Person = 0;  // a SkinPerson
};

// An item of the catalogue.
struct ShopItemInfo {
    std::string ShortCode;  // sent when buying
    std::string Name;
    std::string CurrencyCode;
    std::string Tags;  // where it stands in the shop
    LootBoxRarity ChestRarity{};
    int RuvizazCost = 0, RezCost = 0;
    int Order = 0;
    int Duration = 0;
    int RezAwarded = 0, RuvizazAwarded = 0;
    std::vector<ShopEquipmentPack> EquipmentAwarded;
    std::vector<ShopSkinPack> SkinsAwarded;
};

struct UserShopEquipmentData {
    int EquipmentID = 0;
    int TimesBought = 0;
    int LeftInShop = 0;
};
struct UserShopOffersData {
    int64_t StartTime = 0, LastBoughtTime = 0;
    int TimesBought = 0;
};
struct UserShopData {
    std::string BackendPlayerID;
    OrderedMap<int, Shared<UserShopEquipmentData>> ShopEquipment;  // by slot
    int64_t LastEquipmentUserRefreshTime = 0, LastSkinUserRefreshTime = 0;
    int LastMonthBought = 0, LastMonthCheck = 0, MonthlyTier = 0;
    OrderedMap<std::string, Shared<UserShopOffersData>> SpecialOffers;
    int OneTimeOfferShown = 0;
    std::vector<std::string> RezOffersBought;
    int GlobalSkinID = 0, CurrentSkinID = 0;
};

// What was on offer, to tell the player what is new.
struct ShopState {
    bool Weekend = false;
    int SkinId = 0;
    std::optional<std::vector<int>> EquipmentIds;
    std::optional<std::vector<std::string>> OfferIds;
};

// The goods of one bought item. Balances are totals.
struct VirtualGoodDropData {
    std::string ShortCode;
    int RuvizazDropped = 0, RuvizazBalance = 0;
    int RezDropped = 0, RezBalance = 0;
    std::vector<User::EquipmentRewardData> EquipmentDropped;
    std::vector<User::SkinRewardData> SkinsDropped;
    int XPEarned = 0;
};

}  // namespace Data::Shop
