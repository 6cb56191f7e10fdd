/*
 * Runs what the chest popups share: the picture and contents, the countdown, and the button for a
 * video. RefreshUI redraws everything, while FrameUpdate samples the times each frame and rewrites
 * a label only when its whole second changes. Derived classes supply the record, the times and the
 * texts through virtual methods, and their CanOpen may rely on the sampled values.
 */
#include "screens/store/chests/PopupLootBoxDetailsBase.h"

#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/rewards/UILootBoxRewardSpawner.h"
#include "startup/services/AdManager.h"

COMPONENT(PopupLootBoxDetailsBase, PopupBase, CommonUnlockGroup, OpenUnlockedGroup, TitleText, ChestImage, TimeText,
          RewardSpawner, LabelAdTimer, AdButton, AdNotification, HighlightColor, OnOpenUnlocked, OnUseAd)

namespace {

// Rounds up, so a countdown reaches 0 only when nothing is left: 1 and 1000 give 1, 1001 gives 2,
// 0 gives 0. The wider type keeps the addition from overflowing.
int SecondsBegun(int milliseconds) { return int((int64_t(milliseconds) + 999) / 1000); }

}  // namespace

const Data::GameConfiguration::LootBoxConfig& PopupLootBoxDetailsBase::Config() { return LootBoxManager::Config(); }

void PopupLootBoxDetailsBase::Show() {
    PopupBase::Show();
    RefreshUI();
}

void PopupLootBoxDetailsBase::RefreshUI() {
    CommonUnlockGroup->SetActive(CanShowDetails());
    // Comes before CanOpen, which may read the sampled time.
    SampleTimes();
    OpenUnlockedGroup->SetActive(CanShowDetails() && CanOpen());
    if (!CanShowDetails()) return;

    TitleText->SetText(ChestActions::Title(Rarity()));
    ChestImage->SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(Rarity()));
    ChestImage->SetNativeSize();
    RewardSpawner->CreateItems(Rarity());
    UpdateTime();
    UpdateAdButton();
    UpdateNextAdTimer(true);
}

void PopupLootBoxDetailsBase::FrameUpdate() {
    if (!CanShowDetails() || !IsVisible()) return;
    SampleTimes();
    const int seconds = SecondsBegun(_cachedTimeRemaining);
    // At zero the groups change as well as the text. RefreshUI stores the new second through
    // UpdateTime, so this happens once.
    if (seconds != _oldTimeSeconds && seconds < 1)
        RefreshUI();
    else if (seconds != _oldTimeSeconds)
        UpdateTime();
    UpdateAdButton();
    UpdateNextAdTimer(false);
}

// ---- the time ----

void PopupLootBoxDetailsBase::SampleTimes() {
    _cachedTimeRemaining = std::max(TimeRemaining(), 0);
    _cachedAdTimeRemaining = std::max(AdTimeRemaining(), 0);
}

std::string PopupLootBoxDetailsBase::TimeRemainingText() const {
    return TimeHelper::FormatRemainingTimeMs(_cachedTimeRemaining);
}

void PopupLootBoxDetailsBase::UpdateTime() {
    _oldTimeSeconds = SecondsBegun(_cachedTimeRemaining);
    OnUpdateTimeText();
    // Follows the virtual call in order to replace the text it set.
    if (CanOpen()) TimeText->SetText(TranslationSystem::Instance().GetString("UILootbox_ReadyToOpen"));
}

// ---- the video ----

void PopupLootBoxDetailsBase::UpdateAdButton() {
    const bool isOffered = _cachedAdTimeRemaining < 1;
    AdButton->Interactable = isOffered;
    AdNotification->SetActive(isOffered);
}

void PopupLootBoxDetailsBase::UpdateNextAdTimer(bool force) {
    const int seconds = SecondsBegun(_cachedAdTimeRemaining);
    // The exchange stands first so that the second is stored even when forced. Force is needed on
    // a redraw: with 0 before and 0 now, the label would otherwise keep its old text.
    if (std::exchange(_oldAdTimeSeconds, seconds) != seconds || force) OnUpdateAdTimeText();
}

void PopupLootBoxDetailsBase::OnUpdateAdTimeText() {
    if (_cachedAdTimeRemaining < 1)
        LabelAdTimer->Text = "\\<Common_WatchAd>\n" + AdPromise();
    else
        LabelAdTimer->Text = "\\<Common_AdCooldown>\n" + TimeHelper::FormatRemainingTimeMs(_cachedAdTimeRemaining);
    LabelAdTimer->Refresh();
}

void PopupLootBoxDetailsBase::OnUseAd() {
    AdManager::Instance()->ShowRewardedVideo({this, [this] { OnAdVideoRewarded(); }}, AdManager::AdContext::LootBoxAd);
}
