/*
 * Fills one stat row with its name, value, bar and icons, plus a preview of the next level.
 * SetValues must come before SetPreviewValues, because it stores the stat, the maximum and the
 * text formats that the preview reads. Both turn numbers into text through GetStatValue.
 */
#include "screens/store/equipment/UIEquipmentStat.h"

#include "engine/data/TextFormat.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "screens/UIPopupContainer.h"
#include "screens/store/equipment/PopupEquipmentStats.h"
#include "simulation/run/GameManager.h"

COMPONENT(UIEquipmentStat, Component, StatName, StatValue, NextLevelDifference, StatFill, StatFillColor, UpgradeFill,
          StatIcon, ModifierIcon, ShowPlus, ShowStatInfo)

void UIEquipmentStat::SetValues(Stats statType, float statValue, float maxStatValue, StatApplication statAffectType) {
    StatType = statType;
    _currentStatValue = statValue;
    _maxStatValue = maxStatValue;
    const std::string prefix = ShowPlus ? "+" : "";
    _percentageFormat = prefix + "0<size=5pt>%</size>";
    _timeFormat = prefix + "0.0<size=5pt>s</size>";

    const EquipmentManager& manager = *EquipmentManager::Instance();
    StatName->SetText(Meta::Translate(Meta::EntryOf(EquipmentGenerator::Instance()->NamesPerStatList, StatType)));
    StatValue->SetText(GetStatValue(StatType, _currentStatValue, statAffectType));
    // For stats that lower something, value and maximum are both negative, so -5 of -20 still
    // fills 0.25. A maximum of 0 gives an empty bar.
    StatFill->SetFillAmount(ShareOfBest(_currentStatValue));
    StatFillColor->SetColor(manager.GetStatColor(StatType));
    StatIcon->SetSprite(manager.GetStatSprite(StatType, true));
    ModifierIcon->SetSprite(manager.GetStatModifierIcon(StatType));
}

// The stat argument is ignored in favour of the one from SetValues. A value of 0 hides the label
// and empties the preview bar.
void UIEquipmentStat::SetPreviewValues(Stats, float upgradedStatValue, StatApplication statAffectType) {
    const bool hasPreview = upgradedStatValue != 0;
    UpgradeFill->SetFillAmount(ShareOfBest(upgradedStatValue));
    NextLevelDifference->Node().SetActive(hasPreview);
    NextLevelDifference->SetText(hasPreview ? GetStatValue(StatType, upgradedStatValue, statAffectType) : "");
}

std::string UIEquipmentStat::GetStatValue(Stats statType, float statValue, StatApplication statAffectType) const {
    // What lowers damage or slowing is named for its gain: 5% less from flames is "Fireproof +5%".
    const float gain = _maxStatValue < 0 ? std::abs(statValue) : statValue;
    // The base scales two of the three kinds. With a base of 8 and a gain of 0.25, Time formats 2,
    // while TotalPercentage formats 0.25 itself.
    const float base = GameManager::Instance()->BaseGameplayValues[statType];
    switch (statAffectType) {
        case StatApplication::TotalPercentage: return FormatNumber(gain, _percentageFormat);
        case StatApplication::AdditivePercentage: return FormatNumber(base * gain, _percentageFormat);
        case StatApplication::Time: return FormatNumber(base * gain, _timeFormat);
    }
    return "";
}

void UIEquipmentStat::ShowStatInfo() { UIPopupContainer::MakeWay().PopupEquipmentStats->Show(StatType); }
