/*
 * Shows the outcome of an event and claims its reward at once. Show stores the reward, looks up
 * its event, fills the labels and tiles and starts the claim; the reply is kept in _rewardResponse
 * until the button passes it to the popup that unwraps it. The event may be missing, in which case
 * the parts that need it are hidden or fall back to plain text. The leaderboard is fetched on
 * request, and its reply counts only while the same event is still on show.
 */
#include "screens/social/events/PopupEventResults.h"

#include "backend/request/RewardRequests.h"
#include "backend/user/FailurePopup.h"
#include "foundation/TimeHelper.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/ResultTime.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/events/EventHeader.h"
#include "screens/social/events/PopupEventRewardsItem.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "simulation/run/GameResult.h"

COMPONENT(PopupEventResults, PopupBase, ButtonClaim, ButtonLeaderboards, LabelEventType, LabelRank, LabelTier,
          LabelScore, LabelScoreType, RewardsSpawner, RewardLayout, PanelScore, Lootbox, PanelLevelInfo,
          OnClaimRewardButtonClicked, OpenLeaderboard)

using namespace SocialScreens;

void PopupEventResults::Show(RewardManager::Reward rewardData) {
    // Both fields must be set first, because the text helpers, ShowChest and Claim read them
    // instead of taking parameters.
    _currentRewardData = std::move(rewardData);
    const Data::User::RewardData& reward = *_currentRewardData;
    _eventData = EventManager::Instance()->FindEvent(reward.ReferenceID);

    PanelLevelInfo->SetEventLevelInfo(_eventData.get());
    PanelScore->SetActive(_eventData && reward.Score > 0);
    ButtonLeaderboards->SetActive(_eventData != nullptr);
    LabelEventType->SetText(GetEventTypeString());
    // This label is given a translation key, while the labels around it get finished text.
    LabelScoreType->Text = GetScoreTypeString();
    LabelScore->SetText(GetScoreString());
    LabelTier->SetText(GetTierString(reward));
    LabelRank->SetText(EventManager::GetRankString(reward.Rank));

    ShowChest();
    SetRewardVisuals(*RewardsSpawner, reward.Reward, reward.CelebrationType);
    // Counts the tiles that SetRewardVisuals has just made, so it has to follow it: four tiles
    // give 4, five give 3.
    RewardLayout->FixedRows = RewardsSpawner->Items().size() < 5 ? 4 : 3;
    Claim();
    Show();
}

// ---- what it says ----------------------------------------------------------------------------------

std::string PopupEventResults::GetEventTypeString() const {
    using enum Data::User::RewardType;
    // Two reward types are daily; every other type is called weekly.
    const bool isDaily =
        _currentRewardData->Type == DailyEventRank || _currentRewardData->Type == CelebrationDailyEventRank;
    const std::string type = Meta::Translate(isDaily ? "UIEvent_Daily" : "UIEvent_Weekly");
    if (!_eventData) return type;
    return type + " - " + DateAndTime(TimeHelper::FromMilliseconds(double(_eventData->StartDate)).ToLocal());
}

std::string PopupEventResults::GetScoreTypeString() const {
    return _eventData && _eventData->Mode == Data::Event::Mode::Race ? "UIGameOver_Time" : "UIGameOver_Distance";
}

// Scores are stored as scaled whole numbers. With a compensator of 100, a stored 12345 becomes
// 123.45; the cast to double keeps the fraction.
double PopupEventResults::FinalScore() const {
    return double(_currentRewardData->Score) / Meta::Config().Events.LeaderboardPrecisionCompensator;
}

// Race scores are read as a time, and other modes that have a score as a distance. Survival, or an
// event that was not found, gives "---".
std::string PopupEventResults::GetScoreString() const {
    if (!_eventData || _eventData->Mode == Data::Event::Mode::Survival) return "---";
    if (_eventData->Mode == Data::Event::Mode::Race) return ResultTimeText(float(FinalScore()));
    return GameResult::GetDisplayDistance(FinalScore(), true);
}

// A negative lower bound marks a reward for an exact rank, so the rank itself is shown. A lower
// bound of 0 needs just the upper one: 0 to 10 is formatted with 10, while 10 to 25 is formatted
// with both numbers.
std::string PopupEventResults::GetTierString(const Data::User::RewardData& rewardData) {
    const int from = rewardData.Reward.FromPercentileRank, to = rewardData.Reward.ToPercentileRank;
    if (from < 0) return EventManager::GetRankString(rewardData.Rank);
    if (from == 0) return Format("UIEventRewards_RankTop", {to});
    return Format("UIEventRewards_TierPercentiles", {from, to});
}

void PopupEventResults::ShowChest() {
    // No chest is called "None": without a celebration it is that of events.
    const auto* chest = LootBoxManager::Instance()->FindEventChest(NameOf(_currentRewardData->CelebrationType));
    if (chest && !chest->ImageClosed.empty()) Lootbox->SetSprite(chest->ImageClosed.front());
}

// ---- claiming --------------------------------------------------------------------------------------

void PopupEventResults::Claim() {
    // Locked until the reply is in, since a click before that would find nothing to unwrap. Submit
    // respects the same lock.
    ButtonClaim->Interactable = false;
    // Drops what an earlier reward may have left, so that it cannot be unwrapped under this one.
    _rewardResponse.reset();
    const std::string& reward = _currentRewardData->RewardID;
    // The popup may show another reward by the time a reply arrives. The capture copies the id
    // although reward is a reference, so it still names the claimed reward after
    // _currentRewardData has been replaced.
    auto isStillMeant = [this, reward] { return _currentRewardData->RewardID == reward; };
    auto onClaimed = [this, isStillMeant](const RewardManager::ClaimRewardsResponse& reply) {
        if (!isStillMeant()) return;
        ButtonClaim->Interactable = true;
        if (reply.RewardResult) _rewardResponse = *reply.RewardResult;
    };
    auto onFailed = [this, isStillMeant] {
        Log::Warning("Failed to claim event rewards");
        // A failure closes the window if it still belongs to this reward; the button would
        // otherwise stay locked.
        if (isStillMeant()) Hide();
    };
    RewardManager::Instance()->ClaimReward(reward, {this, onClaimed}, {this, onFailed});
}

void PopupEventResults::OnClaimRewardButtonClicked() {
    Hide();
    // Taking the result out leaves the field empty, so one claim is unwrapped once. If the reply
    // brought no result, the click merely closes the window.
    const std::optional<Data::User::RewardResult> result = std::exchange(_rewardResponse, std::nullopt);
    if (!result) return;
    Popups().PopupOpenRewards->ShowEventReward(_currentRewardData->CelebrationType, result->RuvizazAwarded,
                                               result->RezAwarded, 0, result->Equipments,
                                               result->SkinsDropped.value_or(PopupOpenRewards::Skins()));
}

// A missing event and a failed request share onFailed, which puts this popup on the display stack
// before the failure is shown.
void PopupEventResults::OpenLeaderboard() {
    auto onFailed = [this](const Failure& failure) {
        Popups().AddPopupToDisplayStack(this);
        Popup(failure);
    };
    if (!_eventData) return onFailed({FailureCodes::LevelLeaderboard_FailedToFindEntry, {}});
    if (_eventData->Mode == Data::Event::Mode::Survival) return;  // these have no board

    auto open = [this, event = _eventData](const EventManager::Rows& rows) {
        // Comes before the check, so that a reply that is no longer wanted still removes the wait
        // window.
        WaitWindow().Hide();
        if (!IsVisible() || event != _eventData) return;
        // His own row may lie beyond those that were fetched.
        const LeaderboardEntry standing{.Rank = _currentRewardData->Rank, .Score = FinalScore()};
        // The stored standing is what CompleteBoard falls back on when the rows lack the player,
        // so it is set before the board opens.
        EventManager::Instance()->UpdateEventPlayerInfo(event->GUID, standing, 0);
        UIPopupContainer::MakeWay(this).OpenLeaderboard(rows, event);
    };
    WaitWindow().Show();
    EventManager::Instance()->RequestLeaderboard(*_eventData, false, {this, open}, {this, onFailed});
}
