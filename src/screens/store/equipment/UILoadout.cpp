/*
 * Keeps one card in each socket and fills, empties, finds or dims it by category. Initialize has
 * to come first, since it makes the cards; until then GetSlotContents gives null, Equip hands that
 * null on and Unequip does nothing. A socket keeps the same card object from then on, and only the
 * card's data changes.
 */
#include "screens/store/equipment/UILoadout.h"

#include "metagame/equipment/Equipment.h"
#include "presentation/widgets/UIToggleGroup.h"

RECORD(UIEquipmentSlotInfo, void, SlotShape, SlotParent, SlotImage)
COMPONENT(UILoadout, Component, Slots, InventoryGroup, HiddenCategoryAlphaValue)

void UILoadout::Initialize(const UIEquipmentItem* cardTemplate) {
    for (UIEquipmentSlotInfo& slot : Slots) {
        // Cloned only while the socket has no card, so a later call keeps the existing one and
        // just empties it.
        if (!slot.SlotUI) slot.SlotUI = Clone(cardTemplate, slot.SlotParent);
        slot.SlotUI->Category = slot.SlotShape;
        slot.SlotUI->SetEquipmentData(nullptr, UIEquipmentItem::SlotType::Loadout);
        InventoryGroup->AddToggle(slot.SlotUI);
    }
}

UIEquipmentItem* UILoadout::Equip(const UIEquipmentItem::Item& equipment) {
    UIEquipmentItem* card = GetSlotContents(equipment->Category());
    if (card) card->EquipInSlot(equipment);
    return card;
}

void UILoadout::Unequip(StatCategory category) {
    if (UIEquipmentItem* card = GetSlotContents(category))
        card->SetEquipmentData(nullptr, UIEquipmentItem::SlotType::Loadout);
}

UIEquipmentItem* UILoadout::GetSlotContents(StatCategory category) const {
    auto slot = std::ranges::find(Slots, category, &UIEquipmentSlotInfo::SlotShape);
    return slot == Slots.end() ? nullptr : slot->SlotUI.Get();
}

UIEquipmentItem* UILoadout::GetFirstEquipped() const {
    for (const UIEquipmentSlotInfo& slot : Slots)
        if (slot.SlotUI && slot.SlotUI->EquipmentData) return slot.SlotUI;
    return nullptr;
}

void UILoadout::ShowCategory(StatCategory category) {
    // With the default of 0.25, showing Stat sets its socket to 1 and the other to a quarter.
    for (const UIEquipmentSlotInfo& slot : Slots)
        SetSlotAlphaColor(slot, slot.SlotShape == category ? 1 : HiddenCategoryAlphaValue);
}

void UILoadout::SetSlotAlphaColor(const UIEquipmentSlotInfo& slot, float value) {
    slot.SlotImage->SetAlpha(value);
    if (!slot.SlotUI) return;
    for (const Ref<Graphic>& graphic : slot.SlotUI->ColoredObjects) graphic->SetAlpha(value);
}
