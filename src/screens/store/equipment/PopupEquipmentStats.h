#pragma once
#include "backend/records/Equipment.h"
#include "presentation/windows/PopupBase.h"

class AnimationInOut;
class Equipment;

// One stat, in words.
class PopupEquipmentStatsItem : public Component {
public:
    Ref<RichTextLabel> StatName, StatDescription;
    Ref<Image> StatIcon, ModifierIcon;
    Ref<AnimationInOut> AnimationSlide;

    void Init(Data::Equipment::Stats stat);
};

// Explains all stats of an item, or a single one.
class PopupEquipmentStats : public PopupBase {
public:
    Ref<PopupFullFrame> Frame;
    Ref<PopupEquipmentStatsItem> EquipmentStatsItemTemplate;  // inactive, in the list that gets the rows

    using PopupBase::Show;
    void Show(std::shared_ptr<Equipment> equipment);
    void Show(Data::Equipment::Stats stat);

protected:
    void OnShow() override;

private:
    void CreateItems();
    void CreateItem(size_t index);

    std::vector<Ref<PopupEquipmentStatsItem>> _items;
    std::shared_ptr<Equipment> _equipment;  // none: only _stat
    Data::Equipment::Stats _stat{};
};
