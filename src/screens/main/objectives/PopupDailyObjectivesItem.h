/*
 * Holds the widgets and the state of one objective slot. PopupDailyObjectives clones the slots and
 * fills them through InitObjective or InitVacant, handing over the index and kind that the slot
 * later uses in its requests. Whether there is a config decides between the two main states, and
 * progress against its count decides whether the reward can be claimed.
 */
#pragma once
#include "backend/records/Objective.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "screens/CountdownText.h"

class AnimationPulsePosition;
class AnimationSlide;
class AnimationUnit;
class PopupDailyObjectives;
class TranslatedText;
class UIRewardedItemsSpawner;

// One slot of the daily objectives: under way, ready to claim, or empty until it is refilled.
class PopupDailyObjectivesItem : public Component {
public:
    using Objective = Data::Shared<Data::Objective::ObjectiveData>;

    Ref<RichTextLabel> LabelObjectiveDescription, LabelObjectiveProgress, LabelRewards;
    Ref<RichTextLabel> LabelNewObjectiveTimer, LabelAdCooldownTimer;
    Ref<TranslatedText> LabelButtonRefreshObjective;
    Ref<Image> ImageObjectiveProgressFill, ImageInProgressContainer;
    Ref<SceneObject> PanelInProgress, PanelProgressBar, PanelReadyToClaim;
    Ref<SceneObject> PanelCompleted;                                    // an empty daily slot
    Ref<SceneObject> PanelAdObjective, PanelAdVacant, PanelAdCooldown;  // the empty slot of the video
    Ref<SceneObject> ButtonRefreshWithRez, ButtonRefreshWithAd, ButtonSkipObjective, ButtonGoTo;
    Ref<SceneObject> TutorialHighlightClaimReward;
    // In these pairs Completed stands for an objective that is ready to claim, unlike
    // PanelCompleted, which belongs to a slot already emptied.
    std::shared_ptr<Sprite> SpriteInProgressContainer, SpriteCompletedContainer;
    std::shared_ptr<Sprite> SpriteRewardInProgressContainer, SpriteRewardCompletedContainer;
    Color ColorTextTitleInProgress = White, ColorTextInProgress = White, ColorTextCompleted = White;
    std::shared_ptr<TextStyle> MaterialTextInProgress, MaterialTextCompleted;
    // The member bears the name of its type, so the type needs the leading colons; inside the
    // class the plain name means the member.
    Ref<::AnimationSlide> AnimationSlide;
    Ref<AnimationPulsePosition> AnimationPunchDescription, AnimationPunchWatchAd;
    Ref<AnimationUnit> AnimationObjectiveCompleted;
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawner;

    const Objective& ObjectiveData() const { return _objectiveData; }  // may be none while it is vacant
    const Data::ObjectiveConfigData* ConfigData() const { return _configData.get(); }
    bool IsVacant() const { return !_configData; }
    // Reaching the count is enough: 5 of 5 is ready, and so is 6 of 5. The record is not checked
    // for null, because a config is set only together with one.
    bool IsReadyToClaimReward() const { return _configData && _objectiveData->Progress >= _configData->Count; }
    bool IsAdObjective() const { return _isAdObjective; }
    int64_t UnlockTime() const { return _unlockTime; }  // of the next daily refill; -1 with an objective
    bool CanRefresh() const { return _canRefresh; }

    // Falls back to InitVacant when there is no record or its ID has no config, so the slot may be
    // vacant after this call.
    void InitObjective(Objective data, int slotIndex, bool isAdObjective);
    void InitVacant(Objective data, int slotIndex, bool isAdObjective);

    // ---- its buttons ----
    void ClaimReward();
    void SkipObjective();
    void GoToObjectives();
    void RefreshObjective();
    void WatchAd();

    void OnFrame() override;

private:
    PopupDailyObjectives& Owner() const;
    void Init();
    void ShowDescription();
    void ShowProgress();
    void ShowRewards();
    void ShowReadiness();
    void UpdateRefresh();
    void UpdateUnlockTime();

    void Vacate(const Objective& data);
    void Discard();
    void RefillForRez();
    void RefillForVideo();

    // The place in the popup's row, sent with claims, discards and paid refills so that the right
    // objective is meant.
    int _slotIndex = 0;
    Objective _objectiveData;
    // Null exactly while the slot is vacant. Set it only along with _objectiveData.
    Data::Shared<Data::ObjectiveConfigData> _configData;
    bool _isAdObjective = false;
    // Zero or less means that there is nothing to count down to.
    int64_t _unlockTime = -1;
    // Worked out again each frame while the slot is vacant and the popup visible. Both refill
    // buttons check it before they act.
    bool _canRefresh = false;
    CountdownText _countdown;
};
