/*
 * Builds a reward tile around a clone of the inventory's card template, so the inventory menu has
 * to exist by then. PreviewOf supplies the item, and Init puts it into the card and derives the
 * tile's title, subtitle and rarity text from it.
 */
#include "screens/store/rewards/UIRewardedItemEquipment.h"

#include "foundation/TextHelper.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "screens/UIController.h"
#include "screens/store/equipment/UIInventory.h"

COMPONENT(UIRewardedItemEquipment, UIRewardedItem, RarityLabel)

namespace {
constexpr Vector2 ItemCardInChest{0, -15};
}

std::shared_ptr<Equipment> UIRewardedItemEquipment::PreviewOf(int equipmentID) {
    if (!Equipment::FindDefinition(equipmentID)) return nullptr;
    Equipment::Record record = EquipmentManager::EquipmentsData().ValueOr(equipmentID, nullptr);
    // An item the player has no record of is shown at level 1. The new record is not added to
    // EquipmentsData here, so looking at a reward does not make it owned.
    if (!record) {
        record = std::make_shared<Data::Equipment::EquipmentData>();
        record->EquipmentID = equipmentID;
        record->Level = 1;
    }
    return std::make_shared<Equipment>(record);
}

void UIRewardedItemEquipment::Init(int equipmentID, UIEquipmentItem::SlotType context) {
    _equipmentItemPreview = Clone(UIController::Instance()->InventoryMenu->EquipmentTemplate, &Node());
    SceneObject& card = _equipmentItemPreview->Node();
    card.SetActive(true);
    // First among the tile's children, so that the number of copies lies over the card.
    card.MoveToFirst();
    card.SetLocalPosition(context == UIEquipmentItem::SlotType::Chest ? ItemCardInChest : Vector2(0, 0));

    const std::shared_ptr<Equipment> item = PreviewOf(equipmentID);
    _equipmentItemPreview->SetEquipmentData(item, context);
    if (!item) return;  // an empty socket

    const std::string owner = EquipmentManager::GetCategoryName(item->Category());
    const Color rarityColor = EquipmentManager::Instance()->GetRarityColor(item->Rarity());
    Title = item->Name();
    Subtitle = fmt::format("{} - {}", Meta::Translate("UIMainMenu_Inventory"), owner);
    RarityText = TextHelper::ColorizeText(rarityColor, Meta::Translate("UIEquipment_" + NameOf(item->Rarity())));
    RarityLabel->SetText(RarityText);
    // OnFrame repeats this, so ShowRarityText can still be changed after Init.
    RarityLabel->Node().SetActive(ShowRarityText);
}
