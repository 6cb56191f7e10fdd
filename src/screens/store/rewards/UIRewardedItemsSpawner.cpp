/*
 * Turns rewards into tiles cloned from templates and placed under Content. Tiles are made, changed
 * and removed in one place, CreateOrSetRewardItem, which keeps _items in step with the scene; the
 * Set and Add methods choose a template and then adjust label, title or picture. Each currency can
 * also have one remembered tile, which its Set method creates and reuses and its Add method
 * overwrites if it is there. Clear forgets the list and these three together, so the next list
 * starts from nothing.
 */
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/store/rewards/UIRewardedItemEquipment.h"
#include "screens/store/rewards/UIRewardedItemPossibilities.h"
#include "screens/store/rewards/UIRewardedItemSkin.h"

COMPONENT(UIRewardedItemsSpawner, Component, Content, RuvizazRewardedItemTemplate, RezRewardedItemTemplate,
          XPRewardedItemTemplate, EquipmentRewardedItemTemplate, SkinRewardedItemTemplate, LootBoxRewardedItemTemplate,
          (PossibilitiesRewardedItemTemplate, OptionalReference), RandomSkinRewardedItemTemplate,
          RandomTorvekSkinRewardedItemTemplate, RandomEquipmentRewardedItemTemplate, DisplayItemContainers)

namespace {
// Passed on as the rarity by the overloads that name none, so it has to stay outside the range of
// real rarities.
constexpr int AnyRarity = std::numeric_limits<int>::max();

std::string Times(int count) { return fmt::format("x{}", count); }
// Copies(3) gives an x at 65% size, then a space and the 3 at full size, so it needs a label that
// reads rich-text tags.
std::string Copies(int count) { return fmt::format("<size=65%>x <size=100%>{}", count); }
}  // namespace

void UIRewardedItemsSpawner::Clear() {
    for (UIRewardedItem* tile : _items)
        if (tile) Destroy(&tile->Node());
    _items.clear();
    // These point into the list that was just destroyed, so they go with it; the next SetRez then
    // makes a new tile.
    _ruvizaz = _rez = _xp = nullptr;
}

// A value above 0 changes the existing tile or, without one, clones the original; any other value
// removes the existing tile and returns null. Callers that may pass 0 must therefore check the
// result.
UIRewardedItem* UIRewardedItemsSpawner::CreateOrSetRewardItem(const UIRewardedItem* original, int value,
                                                              UIRewardedItem* existing) {
    if (value <= 0) {
        if (!existing) return nullptr;
        std::erase_if(_items, [existing](const UIRewardedItem* tile) { return tile == existing; });
        Destroy(&existing->Node());
        return nullptr;
    }
    UIRewardedItem* tile = existing;
    if (!tile) {
        tile = Clone(original, &Content->Node());
        tile->Node().SetActive(true);
        tile->Node().SetLocalDepth(0);
        tile->Node().SetLocalScale(1);
        // Read only when a tile is made: changing DisplayItemContainers later leaves the tiles
        // already shown as they are.
        if (tile->ImageContainer) tile->ImageContainer->SetEnabled(DisplayItemContainers);
        _items.push_back(tile);
    }
    tile->Value = value;
    // The plain number is the default text. Methods that want "x3" or "?" overwrite it after this
    // returns.
    if (tile->LabelValue) tile->LabelValue->SetText(std::to_string(value));
    return tile;
}

// ---- currencies ----

UIRewardedItem* UIRewardedItemsSpawner::SetRuvizaz(int value, bool playGainAnimation) {
    return SetCurrency(_ruvizaz, RuvizazRewardedItemTemplate, "UIShop_SectionRuvizaz", value, playGainAnimation);
}

UIRewardedItem* UIRewardedItemsSpawner::SetRez(int value, bool playGainAnimation) {
    return SetCurrency(_rez, RezRewardedItemTemplate, "UIShop_SectionRez", value, playGainAnimation);
}

UIRewardedItem* UIRewardedItemsSpawner::SetXP(int value, bool playGainAnimation) {
    return SetCurrency(_xp, XPRewardedItemTemplate, "Common_XpLong", value, playGainAnimation);
}

// The tile is taken by reference because this method also keeps the spawner's memory of it up to
// date: a new tile is stored there, and a value of 0 sets it to null.
UIRewardedItem* UIRewardedItemsSpawner::SetCurrency(Ref<UIRewardedItem>& tile, const UIRewardedItem* original,
                                                    std::string_view titleKey, int value, bool playGainAnimation) {
    if (tile && tile->Value == value) return tile;
    // Has to be worked out before the call below overwrites the old value. Going from 50 to 80
    // counts as growth, as does a tile that was not there; going from 80 to 50 changes the number
    // without the animation.
    const bool hasGrown = !tile || tile->Value < value;
    tile = CreateOrSetRewardItem(original, value, tile);
    if (!tile) return nullptr;
    tile->Title = TranslationSystem::Instance().GetString(titleKey);
    if (playGainAnimation && hasGrown) tile->PlayGainAnimation();
    return tile;
}

// ---- things ----

UIRewardedItemEquipment* UIRewardedItemsSpawner::AddEquipment(int equipmentID, int duplicates,
                                                              UIEquipmentItem::SlotType context) {
    // No copies, no tile, hence the test below. AddLootBox and AddRandomTorvekSkin pass a fixed 1
    // and do without it.
    UIRewardedItemEquipment* tile = Append(EquipmentRewardedItemTemplate, duplicates);
    if (!tile) return nullptr;
    tile->Init(equipmentID, context);
    tile->LabelValue->SetText(Copies(duplicates));
    return tile;
}

// With a substitute the tile counts Ruvizaz instead of copies: a substitute of 50 leaves the plain
// "50" on the label, while 2 copies without one give the label from Copies. The substitute wins
// over duplicates, which are then ignored.
UIRewardedItemSkin* UIRewardedItemsSpawner::AddSkin(int skinID, int duplicates, int ruvizazSubstitute) {
    const bool isPaidOut = ruvizazSubstitute > 0;
    UIRewardedItemSkin* tile = Append(SkinRewardedItemTemplate, isPaidOut ? ruvizazSubstitute : duplicates);
    if (!tile) return nullptr;
    tile->Init(skinID, isPaidOut);
    if (!isPaidOut) tile->LabelValue->SetText(Copies(duplicates));
    return tile;
}

UIRewardedItem* UIRewardedItemsSpawner::AddLootBox(Data::LootBoxRarity lootBoxRarity) {
    UIRewardedItem* tile = Append(LootBoxRewardedItemTemplate, 1);
    tile->LabelValue->SetText(Times(1));
    tile->ImageReward->SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(lootBoxRarity));
    return tile;
}

UIRewardedItemPossibilities* UIRewardedItemsSpawner::AddPossibilities() {
    // This template is an optional reference, so a spawner without it yields null here; callers
    // must expect that.
    return PossibilitiesRewardedItemTemplate ? Append(PossibilitiesRewardedItemTemplate, 1) : nullptr;
}

// ---- what is drawn by lot ----

UIRewardedItemRandomEquipment* UIRewardedItemsSpawner::AddRandomEquipment(int rarity, int duplicates) {
    UIRewardedItemRandomEquipment* tile = Append(RandomEquipmentRewardedItemTemplate, duplicates);
    if (!tile) return nullptr;
    tile->LabelValue->SetText(Times(duplicates));
    tile->Init(rarity);
    return tile;
}

UIRewardedItemRandomEquipment* UIRewardedItemsSpawner::AddRandomEquipment(int duplicates) {
    return AddRandomEquipment(AnyRarity, duplicates);
}

UIRewardedItemRandomSkin* UIRewardedItemsSpawner::AddRandomSkin(int rarity, Data::CelebrationType celebration,
                                                                int duplicates) {
    UIRewardedItemRandomSkin* tile = Append(RandomSkinRewardedItemTemplate, duplicates);
    if (!tile) return nullptr;
    tile->LabelValue->SetText(Times(duplicates));
    tile->Init(rarity, celebration);
    return tile;
}

UIRewardedItemRandomSkin* UIRewardedItemsSpawner::AddRandomSkin(int duplicates) {
    return AddRandomSkin(AnyRarity, Data::CelebrationType::None, duplicates);
}

UIRewardedItemRandomBigSkinTorvek* UIRewardedItemsSpawner::AddRandomTorvekSkin(int rarity) {
    UIRewardedItemRandomBigSkinTorvek* tile = Append(RandomTorvekSkinRewardedItemTemplate, 1);
    tile->LabelValue->SetText("?");
    tile->Init(rarity);
    return tile;
}
