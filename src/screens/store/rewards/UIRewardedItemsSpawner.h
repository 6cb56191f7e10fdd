#pragma once
#include "backend/records/LootBox.h"
#include "screens/store/equipment/UIEquipmentItem.h"
#include "screens/store/rewards/UIRewardedItem.h"

class UIRewardedItemEquipment;
class UIRewardedItemPossibilities;
class UIRewardedItemSkin;

// Draws a list of rewards as tiles. Whatever makes a tile returns it, or none for an amount that is not above 0.
class UIRewardedItemsSpawner : public Component {
public:
    Ref<Rectangle> Content;
    Ref<UIRewardedItem> RuvizazRewardedItemTemplate, RezRewardedItemTemplate, XPRewardedItemTemplate;
    Ref<UIRewardedItemEquipment> EquipmentRewardedItemTemplate;
    Ref<UIRewardedItemSkin> SkinRewardedItemTemplate;
    Ref<UIRewardedItem> LootBoxRewardedItemTemplate;
    Ref<UIRewardedItemPossibilities> PossibilitiesRewardedItemTemplate;
    Ref<UIRewardedItemRandomSkin> RandomSkinRewardedItemTemplate;
    Ref<UIRewardedItemRandomBigSkinTorvek> RandomTorvekSkinRewardedItemTemplate;
    Ref<UIRewardedItemRandomEquipment> RandomEquipmentRewardedItemTemplate;
    bool DisplayItemContainers = true;  // whether new tiles have their ground

    const std::vector<Ref<UIRewardedItem>>& Items() const { return _items; }
    void Clear();

    // ---- the one tile of each currency: made, changed or removed. The same value again costs nothing. ----
    UIRewardedItem* SetRuvizaz(int value, bool playGainAnimation);
    UIRewardedItem* SetRez(int value, bool playGainAnimation);
    UIRewardedItem* SetXP(int value, bool playGainAnimation);

    // ---- one more tile; a currency that has its one tile gets that overwritten ----
    UIRewardedItem* AddRuvizaz(int value) {
        return CreateOrSetRewardItem(RuvizazRewardedItemTemplate, value, _ruvizaz);
    }
    UIRewardedItem* AddRez(int value) { return CreateOrSetRewardItem(RezRewardedItemTemplate, value, _rez); }
    UIRewardedItem* AddXP(int value) { return CreateOrSetRewardItem(XPRewardedItemTemplate, value, _xp); }
    UIRewardedItemEquipment* AddEquipment(int equipmentID, int duplicates, UIEquipmentItem::SlotType context);
    UIRewardedItemSkin* AddSkin(int skinID, int duplicates, int ruvizazSubstitute);
    UIRewardedItem* AddLootBox(Data::LootBoxRarity lootBoxRarity);
    UIRewardedItemPossibilities* AddPossibilities();
    UIRewardedItemRandomEquipment* AddRandomEquipment(int rarity, int duplicates);
    UIRewardedItemRandomEquipment* AddRandomEquipment(int duplicates);
    UIRewardedItemRandomSkin* AddRandomSkin(int rarity, Data::CelebrationType celebration, int duplicates);
    UIRewardedItemRandomSkin* AddRandomSkin(int duplicates);
    UIRewardedItemRandomBigSkinTorvek* AddRandomTorvekSkin(int rarity);

private:
    UIRewardedItem* CreateOrSetRewardItem(const UIRewardedItem* original, int value, UIRewardedItem* existing);
    UIRewardedItem* SetCurrency(Ref<UIRewardedItem>& tile, const UIRewardedItem* original, std::string_view titleKey,
                                int value, bool playGainAnimation);
    template <class Tile>
    Tile* Append(const Ref<Tile>& original, int value) {
        return static_cast<Tile*>(CreateOrSetRewardItem(original.Get(), value, nullptr));
    }

    Ref<UIRewardedItem> _ruvizaz, _rez, _xp;
    std::vector<Ref<UIRewardedItem>> _items;
};
