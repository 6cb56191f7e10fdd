/*
 * Shows the day's objectives in a row of slots that is built at the first showing and reused
 * afterwards. The slots are filled from ObjectiveManager on each showing and again whenever it
 * reports an update. That subscription lasts from OnShow to OnHide, so the two have to stay
 * paired.
 */
#include "screens/main/objectives/PopupDailyObjectives.h"

#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/progress/ObjectiveManager.h"
#include "presentation/animation/pulses/AnimationPulsePosition.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "screens/main/objectives/PopupDailyObjectivesItem.h"

COMPONENT(PopupDailyObjectives, PopupBase, DailyObjectivesItemTemplate, TutorialHighlightCloseButton,
          BlockRefreshObjectives)

namespace {

constexpr float SlotInterval = 0.1f;  // seconds from one slot's entry to the next
constexpr float PunchDelay = 0.25f;   // after its entry

}  // namespace

void PopupDailyObjectives::OnShow() {
    PopupBase::OnShow();
    // The number of slots is fixed here by the configuration of the first showing.
    if (_items.empty()) CreateItems();
    UpdateItems();
    // BlockRefreshObjectives is read here and cleared in OnHide, so whoever wants it must set it
    // before each showing.
    ShowRezCurrency = !BlockRefreshObjectives;
    ObjectiveManager::Instance()->OnUpdateObjectives.Add(this, &PopupDailyObjectives::UpdateItems);
}

void PopupDailyObjectives::OnHide() {
    PopupBase::OnHide();
    BlockRefreshObjectives = false;
    ObjectiveManager::Instance()->OnUpdateObjectives.RemoveAll(this);
}

// What he has claimed may be enough for the next level.
void PopupDailyObjectives::OnHidden() { UserManager::Instance()->TryLevelUp(); }

PopupDailyObjectivesItem* PopupDailyObjectives::GetObjectiveItemByIndex(int index) const {
    return Meta::EntryOf(_items, index);
}

void PopupDailyObjectives::CreateItems() {
    // The template itself stays hidden; UpdateItems switches the slots on.
    DailyObjectivesItemTemplate->Node().SetActive(false);
    // Runs up to and including DailyCount: with 3 there are slots 0 to 3, and the last is the one
    // for the video.
    for (int slot = 0; slot <= Meta::Config().Objectives.DailyCount; ++slot) {
        PopupDailyObjectivesItem* item =
            Clone(DailyObjectivesItemTemplate, DailyObjectivesItemTemplate->Node().Parent());
        // Slot 2 slides in after 0.2 s and its punch follows at 0.45 s.
        const float entry = float(slot) * SlotInterval;
        item->AnimationSlide->StartDelayIn = entry;
        item->AnimationPunchDescription->StartDelay = entry + PunchDelay;
        item->AnimationPunchWatchAd->StartDelay = entry + PunchDelay;
        _items.push_back(item);
    }
}

void PopupDailyObjectives::UpdateItems() {
    const Data::Objective::ObjectivesUserData& objectives = ObjectiveManager::Instance()->Objectives();
    for (int slot = 0; slot < ObjectiveItemCount(); ++slot) {
        const bool isAdSlot = slot == ObjectiveItemCount() - 1;
        // With fewer objectives than slots the rest get null and are shown vacant.
        const auto objective = isAdSlot ? objectives.AdObjective : objectives.DailyObjectives.ValueOr(slot, nullptr);
        PopupDailyObjectivesItem& item = *_items[size_t(slot)];
        item.Node().SetActive(true);
        // A record without a valid ID still goes to the vacant slot, since its NextPayRefillTime
        // tells when a refill may be had.
        if (objective && objective->ID > 0)
            item.InitObjective(objective, slot, isAdSlot);
        else
            item.InitVacant(objective, slot, isAdSlot);
    }
}
