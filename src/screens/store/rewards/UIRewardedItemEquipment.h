#pragma once
#include "screens/store/equipment/UIEquipmentItem.h"
#include "screens/store/rewards/UIRewardedItem.h"

// The tile of one item: its card below the number of copies.
class UIRewardedItemEquipment : public UIRewardedItem {
public:
    Ref<RichTextLabel> RarityLabel;

    // With the player's level and copies, or as it would come to him; none for an item that the game does not know.
    static std::shared_ptr<Equipment> PreviewOf(int equipmentID);

    void Init(int equipmentID, UIEquipmentItem::SlotType context);
    UIEquipmentItem* EquipmentItem() const { return _equipmentItemPreview; }

    void OnFrame() override { RarityLabel->Node().SetActive(ShowRarityText); }

private:
    Ref<UIEquipmentItem> _equipmentItemPreview;
};
