#pragma once
#include "screens/store/equipment/UIEquipmentItem.h"

struct UIEquipmentSlotInfo {
    Data::Equipment::StatCategory SlotShape{};
    Ref<SceneObject> SlotParent;
    Ref<Image> SlotImage;
    Ref<UIEquipmentItem> SlotUI;  // made when the inventory first opens
};

// What the ball and the rider wear: one socket for each.
class UILoadout : public Component {
public:
    using StatCategory = Data::Equipment::StatCategory;

    std::vector<UIEquipmentSlotInfo> Slots;
    Ref<UIToggleGroup> InventoryGroup;
    float HiddenCategoryAlphaValue = 0.25f;

    void Initialize(const UIEquipmentItem* cardTemplate);  // all sockets are empty afterwards
    UIEquipmentItem* Equip(const UIEquipmentItem::Item& equipment);
    void Unequip(StatCategory category);
    UIEquipmentItem* GetSlotContents(StatCategory category) const;
    UIEquipmentItem* GetFirstEquipped() const;
    void ShowCategory(StatCategory category);  // and dims the other

private:
    static void SetSlotAlphaColor(const UIEquipmentSlotInfo& slot, float value);
};
