/*
 * Shows one chest from the shelf and lets the player start its lock, shorten the wait with a
 * video, pay Rez or open it. FrameUpdate keeps it current: FollowShelf swaps in the stored record
 * or hides the popup, the base class samples the times, and UpdateChoices sets the buttons. When a
 * start or a video boost fails, ChestActions::Repair gets the failure. The two force flags take
 * away the other ways on until the popup hides.
 */
#include "screens/store/chests/PopupLootBoxDetails.h"

#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/shop/Checkout.h"

COMPONENT(PopupLootBoxDetails, PopupLootBoxDetailsBase, StartUnlockGroup, UnlockInProgressGroup,
          TutorialHighlightUnlock, TutorialHighlightUnlockWithRez, OpenNowCostText, ButtonOpenNowUnstarted,
          OpenNowUnstartedCostText, ButtonStartUnlocking, StartUnlockTimeText, OtherLockNote, ButtonGoToLevel,
          ForceUnlockLootbox, ForceUnlockWithRez, OnStartUnlocking, OnOpenNowWithRez, OnGoToLootBoxLevel)

void PopupLootBoxDetails::Show(const Data::Shared<Data::LootBox::LootBoxData>& data) {
    _data = data;
    Show();
}

void PopupLootBoxDetails::Back() {
    if (!IsForced()) Hide();
}

// As the button that leads on. Where Rez are paid without a question, that takes a press on the button itself.
void PopupLootBoxDetails::Submit() {
    if (ButtonStartUnlocking->Node().IsActive()) return OnStartUnlocking();
    if (CanOpen()) return OnOpenUnlocked();
    if (HasData() && !IsForced()) OnOpenNowWithRez();
}

void PopupLootBoxDetails::OnHide() {
    PopupBase::OnHide();
    // Left set, these would take the close button from the next chest shown and make Back do
    // nothing.
    ForceUnlockLootbox = ForceUnlockWithRez = false;
}

int PopupLootBoxDetails::TimeRemaining() const { return LootBoxManager::TimeRemaining(_data); }
int PopupLootBoxDetails::AdTimeRemaining() const { return ChestActions::AdWait(); }

// ---- what it shows ----

void PopupLootBoxDetails::FrameUpdate() {
    if (!IsVisible()) return;
    // Goes first, so that the times below are sampled from the record now on the shelf.
    FollowShelf();
    PopupLootBoxDetailsBase::FrameUpdate();
    UpdateChoices();
}

// A video or a repair replaces the record, and a repair may find that the chest is gone.
void PopupLootBoxDetails::FollowShelf() {
    if (!_data) return;
    const LootBoxManager::Box* stored = LootBoxManager::Instance()->LootBoxes().Find(_data->Slot);
    // The slot alone is not enough: it may hold another chest by now, which the ID tells.
    if (!stored || (*stored)->LootBoxID != _data->LootBoxID) return Hide();
    // Takes the stored record in any case, but redraws only if it is a different one from before.
    if (std::exchange(_data, *stored) != *stored) RefreshUI();
}

void PopupLootBoxDetails::RefreshUI() {
    // Has to run before the rest, because it samples the time that CanOpen and TimeRemainingText
    // read.
    PopupLootBoxDetailsBase::RefreshUI();
    StartUnlockGroup->SetActive(HasData() && !IsUnlocking());
    UnlockInProgressGroup->SetActive(IsUnlocking() && !CanOpen());
    // Before the unlocking starts, StartUnlockTimeText tells the time instead.
    TimeText->Node().SetActive(IsUnlocking());
    UpdateChoices();
    if (!HasData()) return;
    StartUnlockTimeText->SetText(TimeRemainingText());
    OpenNowUnstartedCostText->SetText(ChestActions::RezPrice(_data));
}

// Another chest's lock may give way, and a tutorial step in, while the popup is open.
void PopupLootBoxDetails::UpdateChoices() {
    const bool isOtherLockPicked = LootBoxManager::Instance()->IsUnlockingSomeLootBox();
    ButtonStartUnlocking->Node().SetActive(HasData() && !isOtherLockPicked);
    ButtonGoToLevel->Node().SetActive(isOtherLockPicked);
    OtherLockNote->SetActive(isOtherLockPicked);
    ButtonOpenNowUnstarted->Node().SetActive(!IsForced());
    if (CloseButton()) CloseButton()->Node().SetActive(!IsForced());
}

void PopupLootBoxDetails::OnUpdateTimeText() {
    TimeText->SetText(TimeRemainingText());
    OpenNowCostText->SetText(ChestActions::RezPrice(_data));
}

void PopupLootBoxDetails::UpdateAdButton() {
    PopupLootBoxDetailsBase::UpdateAdButton();
    // The base class only makes the button inactive to presses during the cooldown; a forced step
    // hides it altogether.
    AdButton->Node().SetActive(!IsForced());
}

std::string PopupLootBoxDetails::AdPromise() const {
    // The setting is in milliseconds: 1800000 would be promised as thirty minutes.
    const TimeSpan bonus = std::chrono::milliseconds(Config().AdBoostTimeBonus);
    return TranslationSystem::Instance().FormatString("UILootbox_ReduceTimeBy", {TimeHelper::FormatTimeSpan(bonus)});
}

// ---- what the player does ----

void PopupLootBoxDetails::OnStartUnlocking() {
    if (_isStarting) return;
    auto started = [this] {
        _isStarting = false;
        RefreshUI();
    };
    auto failed = [this](const Failure& failure) {
        _isStarting = false;
        ChestActions::Repair(failure);
    };
    // Set before the call, so that a callback running within it has the last word.
    _isStarting = true;
    // A refused start is told by the return value, and the flag has to be cleared here too, or
    // each later press would be ignored.
    if (!LootBoxManager::Instance()->StartUnlockingLootBox(_data, {this, started}, {this, failed})) _isStarting = false;
}

void PopupLootBoxDetails::OnOpenNowWithRez() {
    if (!IsVisible()) return;
    // The forced way skips both the check of the balance and the question.
    if (ForceUnlockWithRez) return ChestActions::OpenLootBox(_data, true);
    if (!Checkout::CanAfford({.Rez = LootBoxManager::RemainingRezCost(_data)})) return;

    // Cost asks for the remaining price at each call instead of fixing it, as it depends on the
    // time left. The lambdas hold the record themselves, since FollowShelf may replace _data while
    // the question is up.
    const Checkout::Purchase opening{
        .Cost = [box = _data] { return Checkout::Price{.Rez = LootBoxManager::RemainingRezCost(box)}; },
        .ShowGoods = [rarity = Rarity()](UIRewardedItemsSpawner& tiles) { Checkout::AddChest(tiles, rarity); },
        .Question = "UILootbox_OpenWithRezConfirm"};
    Checkout::Confirm(opening, [box = _data] { ChestActions::OpenLootBox(box, true); });
}

void PopupLootBoxDetails::OnOpenUnlocked() {
    if (IsVisible()) ChestActions::OpenLootBox(_data, false);
}

void PopupLootBoxDetails::OnGoToLootBoxLevel() {
    UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel();
    Hide();
}

void PopupLootBoxDetails::OnAdVideoRewarded() {
    if (CanOpen()) return;  // the lock gave way during the video
    // Success needs no callback: FollowShelf finds the replaced record and redraws.
    LootBoxManager::Instance()->ApplyAdBoostLootBox({}, {this, ChestActions::Repair});
}
