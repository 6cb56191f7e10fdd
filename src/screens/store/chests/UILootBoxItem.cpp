/*
 * Runs one slot of the chest row: what it shows, what a tap does and how a new chest arrives.
 * UILootBox hands in the box through SetData. Each frame the slot first looks for a new arrival,
 * then lets the base refresh time and layout when due, and last slides its panel to where the
 * layout wants it.
 */
#include "screens/store/chests/UILootBoxItem.h"

#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/UILootBox.h"
#include "tutorial/TutorialManager.h"

COMPONENT(UILootBoxItem, UILootBoxItemBase, FilledLayout, RezUnlockLayout, LabelRezUnlockCost, AnimationGainChest,
          ImagePanelNotStarted, ImagePanelUnlocking, ImagePanelReadyToOpen, PanelYOffset, PanelSlideSpeed)

void UILootBoxItem::SetData(const Data::Shared<Data::LootBox::LootBoxData>& data) {
    // Compares pointers, so a change inside the same box does not pass here but shows at the next
    // regular refresh.
    if (data == _data) return;
    _data = data;
    RefreshAtOnce();  // the time that was sampled is another chest's
}

int UILootBoxItem::TimeRemaining() const { return LootBoxManager::TimeRemaining(_data); }
int UILootBoxItem::RezPrice() const { return LootBoxManager::RemainingRezCost(_data); }

bool UILootBoxItem::IsInFlight() const {
    // Without the first test an empty slot would match the null that stands for no flight.
    return _data && _data == UIController::Instance()->LootBoxMenu->CurrentLootboxGainAnimated;
}

void UILootBoxItem::OnOpenLootBox() {
    if (!_data)
        UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel();
    else if (!CanOpen())
        UIPopupContainer::Instance()->PopupLootBoxDetails->Show(_data);
    else
        ChestActions::OpenLootBox(_data, false);
}

// ---- twice a second ----

void UILootBoxItem::UpdateLayout() {
    UILootBoxItemBase::UpdateLayout();
    // The base has sampled the remaining time just before this call, so this is up to date.
    const bool isReady = CanOpen();
    const bool isCountingDown = HasStartedUnlocking() && !isReady;
    const TutorialManager& tutorials = *TutorialManager::Instance();
    const bool isPointedAt = tutorials.MenuATutorial.IsActive || tutorials.MenuBTutorial.IsActive;
    const bool mayStart = _data && !LootBoxManager::Instance()->HasCurrentlyOpeningLootBox();
    FilledLayout->SetActive(mayStart && !IsInFlight() && !isPointedAt);
    // SlidePanel reads this switch each frame to decide whether the panel belongs up or down.
    RezUnlockLayout->SetActive(isCountingDown);
    if (isReady)
        PanelContainer->SetSprite(ImagePanelReadyToOpen);
    else
        PanelContainer->SetSprite(isCountingDown ? ImagePanelUnlocking : ImagePanelNotStarted);
}

void UILootBoxItem::UpdateTimeText() { LabelRezUnlockCost->SetText(ChestActions::RezPrice(_data)); }

// ---- each frame ----

void UILootBoxItem::FrameUpdate() {
    CatchNewChest();  // first, so that the layout knows of a flight that begins
    UILootBoxItemBase::FrameUpdate();
    SlidePanel();
    const bool isInLesson = TutorialManager::Instance()->IsMenuTutorialPlaying();
    AdNotification->SetActive(HasStartedUnlocking() && !isInLesson && ChestActions::AdWait() < 1);
}

void UILootBoxItem::SlidePanel() {
    SceneObject& panel = PanelContainer->Node();
    const Vector2 target = _defaultPanelPosition + Vector2(0, RezUnlockLayout->IsActive() ? PanelYOffset : 0);
    // At speed 10 a frame of 0.02 s covers a fifth of the way that is left. The cap at 1 keeps a
    // frame longer than 0.1 s from overshooting.
    const float share = std::min(Time::RealDelta() * PanelSlideSpeed, 1.f);
    // Taking a share of the rest would never quite arrive, so the last hundredth is skipped.
    const bool isThere = glm::distance(panel.LocalPosition(), target) < 0.01f;
    panel.SetLocalPosition(isThere ? target : glm::mix(panel.LocalPosition(), target, share));
}

void UILootBoxItem::CatchNewChest() {
    const bool isNew = HasData() && !_lastHasData;
    // Updated even if no flight follows, so a chest that came during loading or a menu tutorial is
    // not flown in later.
    _lastHasData = HasData();
    if (isNew && IsLoadingCompleted() && !TutorialManager::Instance()->IsMenuTutorialPlaying())
        UIController::Instance()->LootBoxMenu->AnimateChestGain(Node(), _data);

    const bool isAwaiting = !_data || IsInFlight();
    ImageLootBox->SetEnabled(!isAwaiting);
    // Plays when the wait ends, be it after a flight or for a chest that came without one. A slot
    // that is filled from its first frame has not waited and plays nothing.
    if (_lastIsAnimatingChestGain && !isAwaiting) AnimationGainChest->Play();
    _lastIsAnimatingChestGain = isAwaiting;
}
