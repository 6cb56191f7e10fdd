/*
 * Registers what a skin is, by bare member names, and what a player owns of it, under explicit
 * JSON keys.
 */
#include "backend/records/Skins.h"

#include "engine/core/Registry.h"

using namespace Data;
using namespace Data::Skins;

// ShopSkinPack stores a rarity as a number, 2 for Epic, so reordering would change existing packs.
ENUMERATION(SkinRarity, Common, Rare, Epic, ShopExclusive)

RECORD(SkinConfigData, void, ID, Version, Rarity, TextureName, VideoUrl, Celebration)
RECORD(SkinData, void, (SkinID, Key("id")), (Copies, Key("copies")), (Unlocked, Key("unlocked")),
       (TimesUsed, Key("timesUsed")))
RECORD(SkinsUserData, void, (TorvekCurrentSkin, Key("torvekCurrentSkin")), (LunsaCurrentSkin, Key("lunsaCurrentSkin")),
       (Inventory, Key("inventory")))
