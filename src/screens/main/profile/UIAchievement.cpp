/*
 * Draws one statistic's row and keeps it up to date. SetData takes a record and rebuilds
 * everything from it: first the claim state, then the bracket, progress and description that
 * depend on it. OnFrame compares the live statistic with the value last drawn and picks between a
 * light progress update and a full rebuild. ClaimReward sends the claim, and the record in the
 * reply comes back through SetData.
 */
#include "screens/main/profile/UIAchievement.h"

#include "backend/request/UserRequests.h"
#include "backend/user/FailurePopup.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(UIAchievement, Component, Description, ProgressText, ProgressFill, ClaimButton, Background,
          RewardsItemSpawner, ClaimButtonPanel, ClaimableIcon, DescriptionClaimableMaterial, DescriptionRegularMaterial,
          BackgroundClaimableSprite, BackgroundRegularSprite, RewardBackgroundClaimable, RewardBackgroundRegular,
          ProgressFillClaimableColor, ProgressFillRegularColor, ClaimReward)

void UIAchievement::SetData(Record record) {
    if (!record) return;
    _data = std::move(record);
    _statType = _data->StatType;
    // Has to come before UpdateMilestones, because the shown milestone and the fill both depend on
    // _hasReward.
    SetClaimable();
    UpdateMilestones();
}

void UIAchievement::OnFrame() {
    // A row with a waiting reward stands still until SetData brings a new state.
    if (_hasReward || !_data) return;
    const double* value = PlayerStatsManager::Instance()->UserServerData().Stats.AllStats.Find(int(_statType));
    if (!value) return;

    // _hasReward is a copy from the last SetData, while the record is shared and may have been
    // marked since. That, or a value that fell, calls for a full rebuild; a value that only grew
    // needs just the bar and its text.
    if (_data->HasUnclaimedReward || *value < _statValue)
        SetData(_data);
    else if (*value > _statValue)
        UpdateProgress();
}

bool UIAchievement::IsFinished() const {
    return _data && !_data->HasUnclaimedReward && PlayerStatsManager::Instance()->IsAtMaxMilestone(_statType);
}

// ---- the reward ----

void UIAchievement::SetClaimable() {
    _hasReward = _data->HasUnclaimedReward;
    ClaimButtonPanel->SetActive(_hasReward);
    ClaimableIcon->SetActive(_hasReward);
    ClaimButton->Interactable = _hasReward;
    Description->SetStyle(_hasReward ? DescriptionClaimableMaterial : DescriptionRegularMaterial);
    Background->SetSprite(_hasReward ? BackgroundClaimableSprite : BackgroundRegularSprite);
    ProgressFill->SetColor(_hasReward ? ProgressFillClaimableColor : ProgressFillRegularColor);
    ShowRewards();
}

void UIAchievement::ShowRewards() {
    int rez = 0;
    int ruvizaz = 0;
    // Several rewards are added up: entries of 10 and 20 Rez show as 30.
    for (const auto& reward : PlayerStatsManager::Instance()->GetNextRewardData(_statType)) {
        rez += reward.RezReward;
        ruvizaz += reward.RuvizazReward;
    }
    RewardsItemSpawner->SetRuvizaz(ruvizaz, false);
    RewardsItemSpawner->SetRez(rez, false);
    for (UIRewardedItem* tile : RewardsItemSpawner->Items())
        tile->ImageContainer->SetSprite(_hasReward ? RewardBackgroundClaimable : RewardBackgroundRegular);
}

void UIAchievement::ClaimReward() {
    auto onClaimed = [this](const PlayerStatsManager::AchievementRewardResponse& response) {
        UIController::Instance()->UIWaitForServer->Hide();
        // The reply can list several statistics; this row takes only its own.
        for (const Record& record : response.ClaimedAchievements)
            if (record && record->StatType == _statType) SetData(record);
    };
    auto onFailed = [](const Failure& failure) {
        UIController::Instance()->UIWaitForServer->Hide();
        PopupTryRepair(failure, FailureRepairType::UserServerData);
    };
    UIController::Instance()->UIWaitForServer->Show();
    PlayerStatsManager::Instance()->ClaimReward(_statType, {this, onClaimed}, {this, onFailed});
    ClaimButton->Interactable = false;
}

// ---- the way there ----

void UIAchievement::UpdateMilestones() {
    const PlayerStatsManager::Bracket bracket = PlayerStatsManager::Instance()->GetCurrentMilestoneBracket(_statType);
    // Set before the two calls below, which read the bracket through ShownMilestone and
    // GetProgressPercentage.
    _lowerBracket = bracket.Previous;
    _upperBracket = bracket.Next;
    UpdateProgress();
    SetDescription();
}

// The one whose reward waits, else the one ahead. The bracket never moves past the last one.
double UIAchievement::ShownMilestone() const {
    // With milestones 100 and 200 and the reward for 100 waiting, the bracket is already 100 to
    // 200, so the lower end is shown. At the last milestone the upper end is still the right one.
    const bool hasMovedOn = _hasReward && !PlayerStatsManager::Instance()->IsAtMaxMilestone(_statType);
    return hasMovedOn ? _lowerBracket : _upperBracket;
}

void UIAchievement::UpdateProgress() {
    const PlayerStatsManager& stats = *PlayerStatsManager::Instance();
    // OnFrame measures later changes against this value.
    _statValue = stats.GetStatProgress(_statType);
    _progress = stats.GetProgressToNext(_statType);
    ProgressFill->SetFillAmount(GetProgressPercentage());
    ProgressText->SetText(IsFinished() ? TranslationSystem::Instance().GetString("UIAchievements_Complete")
                                       : FormatNumber(_progress, "0") + "<size=7>/" + FormatNumber(ShownMilestone()));
}

float UIAchievement::GetProgressPercentage() const {
    using enum ::Data::Statistic::Stat;
    // An upper end of 0 would make the division below divide by zero.
    if (!_data || _upperBracket == 0) return 0;
    if (_hasReward) return 1;
    // Levels are measured from the lower end, other statistics from 0. In a bracket of 10 to 20, a
    // progress of 15 gives 0.5 for a level and 0.75 for the rest.
    const double start = _statType == Level || _statType == ParagonLevel ? _lowerBracket : 0;
    return float((_progress - start) / (_upperBracket - start));
}

void UIAchievement::SetDescription() {
    const auto config = PlayerStatsManager::Instance()->Configs().ValueOr(int(_statType), nullptr);
    // Without a configured name the label keeps the text it had.
    if (!config || config->Name.empty()) return;
    Description->SetText(TranslationSystem::Instance().FormatString(config->Name, {ShownMilestone()}));
}
