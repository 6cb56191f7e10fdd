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
    Ref<ColumnLayout> Rows;                                   // stretches with the popup
    Ref<PopupEquipmentStatsItem> EquipmentStatsItemTemplate;  // inactive

    using PopupBase::Show;
    void Show(std::shared_ptr<Equipment> equipment);
    void Show(Data::Equipment::Stats stat);

protected:
    void OnShow() override;

private:
    void CreateItems();
    void CreateItem(size_t index);
    void FitHeight(size_t rowCount);

    std::vector<Ref<PopupEquipmentStatsItem>> _items;
    std::shared_ptr<Equipment> _equipment;  // none: only _stat
    Data::Equipment::Stats _stat{};
};
