#pragma once
#include "backend/records/Records.h"

namespace Data {

enum class SkinRarity { Common, Rare, Epic, ShopExclusive };

// What a skin is. The ball's have ids from 1000, the rider's from 2000.
struct SkinConfigData {
    int ID = 0;
    int Version = 0;
    SkinRarity Rarity{};
    std::string TextureName;
    std::string VideoUrl;
    CelebrationType Celebration{};
};

}  // namespace Data

namespace Data::Skins {

// One owned skin, or copies of one that is not complete yet.
struct SkinData {
    int SkinID = 0;
    int Copies = 0;
    bool Unlocked = false;
    int TimesUsed = 0;
};

struct SkinsUserData {
    int TorvekCurrentSkin = 1001;
    int LunsaCurrentSkin = 2001;
    OrderedMap<int, Shared<SkinData>> Inventory;  // by skin
};

}  // namespace Data::Skins
