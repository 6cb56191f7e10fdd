#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "metagame/equipment/Equipment.h"

// One stat as a row: symbol, name, value and bar, with what the next level would make of it.
class UIEquipmentStat : public Component {
public:
    using Stats = Data::Equipment::Stats;

    Ref<RichTextLabel> StatName, StatValue;
    Ref<RichTextLabel> NextLevelDifference;  // the next level's whole value
    Ref<Image> StatFill, StatFillColor, UpgradeFill;
    Ref<Image> StatIcon, ModifierIcon;
    bool ShowPlus = false;

    Stats StatType{};

    void SetValues(Stats statType, float statValue, float maxStatValue, StatApplication statAffectType);
    // After SetValues; 0 shows none.
    void SetPreviewValues(Stats statType, float upgradedStatValue, StatApplication statAffectType);
    std::string GetStatValue(Stats statType, float statValue, StatApplication statAffectType) const;
    void ShowStatInfo();

private:
    float ShareOfBest(float value) const { return _maxStatValue == 0 ? 0 : value / _maxStatValue; }

    float _maxStatValue = 0, _currentStatValue = 0;
    std::string _percentageFormat, _timeFormat;
};
