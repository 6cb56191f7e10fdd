#pragma once
#include "backend/records/Statistic.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class UIRewardedItemsSpawner;

// The row of one statistic: its next milestone, how far the player is, and the reward to claim.
class UIAchievement : public Component {
public:
    using Record = ::Data::Shared<::Data::Statistic::AchievementData>;

    Ref<RichTextLabel> Description, ProgressText;
    Ref<Image> ProgressFill;
    Ref<Button> ClaimButton;
    Ref<Image> Background;
    Ref<UIRewardedItemsSpawner> RewardsItemSpawner;
    Ref<SceneObject> ClaimButtonPanel, ClaimableIcon;
    std::shared_ptr<TextStyle> DescriptionClaimableMaterial, DescriptionRegularMaterial;
    std::shared_ptr<Sprite> BackgroundClaimableSprite, BackgroundRegularSprite;
    std::shared_ptr<Sprite> RewardBackgroundClaimable, RewardBackgroundRegular;
    Color ProgressFillClaimableColor = White, ProgressFillRegularColor = White;

    const Record& Data() const { return _data; }
    void SetData(Record record);          // none is ignored
    float GetProgressPercentage() const;  // 0 to 1
    bool IsFinished() const;              // at its last milestone, with nothing to claim
    void ClaimReward();

    void OnFrame() override;

private:
    void SetClaimable();
    void ShowRewards();
    void UpdateMilestones();
    void UpdateProgress();
    void SetDescription();
    double ShownMilestone() const;

    Record _data;
    ::Data::Statistic::Stat _statType{};
    double _statValue = 0;  // when the progress was drawn
    double _progress = 0;   // beyond the milestones that are claimed
    double _lowerBracket = 0, _upperBracket = 0;
    bool _hasReward = false;
};
