/*
 * Refreshes a chest slot at intervals, from what the derived class answers about its chest. Each
 * refresh samples the remaining time, then sets the layout and then the time label, and that order
 * matters because CanOpen of a derived class may read the sample. RefreshAtOnce makes the next
 * FrameUpdate do all of it without waiting.
 */
#include "screens/store/chests/UILootBoxItemBase.h"

#include "foundation/TimeHelper.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/animation/pulses/AnimationPulsePosition.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(UILootBoxItemBase, Component, EmptyLayout, UnlockingLayout, OpenLayout, TutorialHighlight,
          (AdNotification, OptionalReference), ImageLootBox, LootBox, PanelContainer, LabelTime, ColorLabelUnlocking,
          MaterialLabelUnlocking, ColorLabelNotUnlocking, MaterialLabelNotUnlocking, AnimationLootboxToOpen,
          OnOpenLootBox, HasData, CanOpen)

void UILootBoxItemBase::OnWake() {
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &UILootBoxItemBase::RefreshAtOnce);
}

void UILootBoxItemBase::FrameUpdate() {
    constexpr float RefreshInterval = 0.5f;
    _nextUpdate -= Time::Delta();
    if (_nextUpdate > 0) return;
    _cachedTimeRemaining = std::max(TimeRemaining(), 0);
    UpdateLayout();
    UpdateTime();
    _nextUpdate = RefreshInterval;
}

void UILootBoxItemBase::RefreshAtOnce() {
    _nextUpdate = 0;
    // No sampled time gives -1, so the label is rewritten even if the seconds are the same, as
    // after a change of language.
    _oldTimeSeconds = -1;
}

void UILootBoxItemBase::UpdateLayout() {
    const bool hasChest = HasData();
    const bool isReady = hasChest && CanOpen();
    EmptyLayout->SetActive(!hasChest);
    UpdateReadyToOpen(isReady);
    UnlockingLayout->SetActive(hasChest && !isReady);
    LootBox->SetActive(hasChest);
    // Rarity is asked just for a chest that is there; UILootBoxItem reads it straight from its
    // data, which may be null.
    if (hasChest) ImageLootBox->SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(Rarity()));
}

// While loading, _wasReady is left alone, so a chest that is ready by then chimes at the first
// refresh afterwards.
void UILootBoxItemBase::UpdateReadyToOpen(bool isReady) {
    // Behind the loading screen nobody would know what the chime is for.
    if (IsLoadingCompleted() && std::exchange(_wasReady, isReady) != isReady && isReady)
        SoundManager::Instance()->PlaySound(SoundIDs::UI::LootChest_Ready);
    OpenLayout->SetActive(isReady);

    // By the clock, so that all ready chests hop together.
    const bool isTimeToHop = int64_t(Time::RealNow()) % 3 == 0;
    // Second 9 qualifies, 10 and 11 do not. Two refreshes can fall into one such second, and the
    // second must not restart a hop.
    if (isReady && isTimeToHop && !AnimationLootboxToOpen->IsPlaying()) AnimationLootboxToOpen->Play();
}

void UILootBoxItemBase::UpdateTime() {
    // Rounds up, so 1 ms still counts as 1 second and 1001 ms as 2; just 0 gives 0.
    const int64_t seconds = (int64_t(_cachedTimeRemaining) + 999) / 1000;
    if (std::exchange(_oldTimeSeconds, seconds) == seconds) return;
    const bool isUnlocking = HasStartedUnlocking();
    LabelTime->SetText(TimeHelper::FormatRemainingTimeMs(_cachedTimeRemaining));
    LabelTime->SetColor(isUnlocking ? ColorLabelUnlocking : ColorLabelNotUnlocking);
    LabelTime->SetStyle(isUnlocking ? MaterialLabelUnlocking : MaterialLabelNotUnlocking);
    UpdateTimeText();
}

bool UILootBoxItemBase::IsLoadingCompleted() {
    const LoadingFlowManager* loading = LoadingFlowManager::Instance();
    return loading && loading->IsLoadingCompleted();
}
