/*
 * Fills a popup with one explanatory row per stat, for a whole item or a single stat. Both Show
 * overloads first store what to explain and the title, then call the plain Show, and OnShow builds
 * the content from those members. Rows are kept and reused between showings, and the popup's
 * height follows the number in use.
 */
#include "screens/store/equipment/PopupEquipmentStats.h"

#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "presentation/animation/AnimationInOut.h"
#include "presentation/windows/PopupFullFrame.h"

COMPONENT(PopupEquipmentStatsItem, Component, StatName, StatDescription, StatIcon, ModifierIcon, AnimationSlide)
COMPONENT(PopupEquipmentStats, PopupBase, Frame, Rows, EquipmentStatsItemTemplate)

namespace {

constexpr float SecondsBetweenStatRows = 0.1f;

std::string NameKeyOfStat(Data::Equipment::Stats stat) {
    return Meta::EntryOf(EquipmentGenerator::Instance()->NamesPerStatList, stat);
}

}  // namespace

void PopupEquipmentStatsItem::Init(Data::Equipment::Stats stat) {
    const EquipmentManager& manager = *EquipmentManager::Instance();
    StatName->SetText(Meta::Translate(NameKeyOfStat(stat)));
    StatDescription->SetText(manager.GetStatDescription(stat));
    StatIcon->SetSprite(manager.GetStatSprite(stat, true));
    ModifierIcon->SetSprite(manager.GetStatModifierIcon(stat));
}

void PopupEquipmentStats::Show(std::shared_ptr<Equipment> equipment) {
    _equipment = std::move(equipment);
    // Reads the member because the parameter has been moved from. The item must not be null.
    FrameTitleTextID = _equipment->NameID();
    Show();
}

void PopupEquipmentStats::Show(Data::Equipment::Stats stat) {
    // Drops the item of an earlier showing, since CreateItems prefers an item to _stat.
    _equipment = nullptr;
    _stat = stat;
    FrameTitleTextID = NameKeyOfStat(stat);
    Show();
}

void PopupEquipmentStats::OnShow() {
    PopupBase::OnShow();
    Frame->SetTitle(FrameTitleTextID, FrameTitleSprite);
    CreateItems();
}

void PopupEquipmentStats::CreateItems() {
    size_t count = 0;
    auto explain = [&](Data::Equipment::Stats stat) {
        // count never exceeds the number of rows, so one new row is enough. After an item with 5
        // stats, one with 3 reuses the first three and the rest are switched off below.
        if (count == _items.size()) CreateItem(count);
        _items[count++]->Init(stat);
    };
    if (_equipment)
        for (const auto& [stat, value] : _equipment->Stats()) explain(stat);
    else
        explain(_stat);
    for (size_t i = 0; i < _items.size(); ++i) _items[i]->Node().SetActive(i < count);
    FitHeight(count);
}

void PopupEquipmentStats::FitHeight(size_t rowCount) {
    Rectangle& popup = Rectangle::Of(Node());
    // Rows stretches with the popup, so this difference stays the same however often the height is
    // set. With a popup of 500 and rows of 300 it is 200; three rows of 60 with spacing 10 then
    // give 200 + 210 = 410.
    const float margin = popup.Height() - Rectangle::Of(Rows->Node()).Height();
    const float rowStep = Rectangle::Of(EquipmentStatsItemTemplate->Node()).Height() + Rows->Spacing;
    popup.SetSize({popup.Width(), margin + float(rowCount) * rowStep});
}

void PopupEquipmentStats::CreateItem(size_t index) {
    _items.push_back(Clone(EquipmentStatsItemTemplate, &Rows->Node()));
    // Set once, as a row keeps its index: the first starts at once, the fourth after 0.3 s.
    _items.back()->AnimationSlide->StartDelayIn = float(index) * SecondsBetweenStatRows;
}
