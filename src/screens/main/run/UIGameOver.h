/*
 * Declares the results window: panels and labels to be filled from a GameResult, and the state of
 * a counting sequence that runs over them. ResetCountUp puts the sequence at its first step and
 * takes the run's distance and medals; each call of UpdateResultAnimation then carries the current
 * step a little further. The reward targets come separately through FillRewards, so amounts that
 * arrive late can be taken up while the count is running. The steps share one running weight, from
 * which both the tiles of a step and the totals get their part of the targets.
 */
#pragma once
#include "presentation/windows/UIWindow.h"
#include "presentation/audio/SoundIDs.h"

namespace Data::Event {
enum class Mode;
}
class AnimationMove;
class AnimationSlide;
class BaseMode;
class GameResult;
class TranslatedText;
class UIParticleSpawner;
class UIRewardedItemsSpawner;

// A counting step ends when its number is complete and a rest has passed; a collecting step ends
// when both of its flights have. In Done the animation changes nothing more.
enum class ResultAnimationSteps { Distance, DistanceCollect, Medals, MedalsCollect, Done };

// How a run has ended and what it has brought, counted up in real time. It opens before the backend has answered,
// and is filled once more when the answer is there.
class UIGameOver : public UIWindow {
public:
    Ref<TranslatedText> LabelTitle;
    std::shared_ptr<Sprite> SpriteContainerNormalScore, SpriteContainerBestScore;
    Color ColorTextSectionNormal = White, ColorTextSectionBest = White;
    Ref<SceneObject> VaziHappy, VaziSad;
    Ref<SceneObject> PanelReplay;  // in the place of all the rest, after a run that was only watched

    Ref<SceneObject> PanelDistance, BestDistance;
    Ref<Image> ImageContainerDistance, ImageIconDistance;
    Ref<RichTextLabel> LabelDistance, LabelDistanceSection;
    std::shared_ptr<Sprite> SpriteDistanceIconNormal, SpriteDistanceIconBest;
    Ref<AnimationUnit> AnimationDistanceLabel;
    Ref<UIRewardedItemsSpawner> DistanceRuvizazRewards, DistanceXPRewards;
    Ref<AnimationMove> AnimationDistanceRuvizaz, AnimationDistanceXP;

    Ref<SceneObject> PanelTime, BestTime;
    Ref<Image> ImageContainerTime, ImageIconTime;
    Ref<RichTextLabel> LabelTime, LabelTimeSection;
    std::shared_ptr<Sprite> SpriteTimeIconNormal, SpriteTimeIconBest;

    Ref<SceneObject> PanelMedals;
    Ref<RichTextLabel> LabelMedalsEmpty;
    Ref<SceneObject> BronzeMedal, SilverMedal, GoldMedal;
    Ref<AnimationUnit> AnimationGainBronze, AnimationGainSilver, AnimationGainGold;
    Ref<RichTextLabel> LabelBronzeMedal, LabelSilverMedal, LabelGoldMedal;
    Ref<UIRewardedItemsSpawner> MedalRuvizazRewards, MedalXPRewards;
    Ref<AnimationMove> AnimationMedalRuvizaz, AnimationMedalXP;

    Ref<SceneObject> PanelRank;
    Ref<Image> ImageContainerRank, ImageIconRank;
    Ref<RichTextLabel> LabelRankSection, LabelRank;
    std::shared_ptr<Sprite> SpriteRankIconNormal, SpriteRankIconBest;
    Ref<AnimationUnit> AnimationNewRank;

    Ref<SceneObject> PanelFriendDistance;
    Ref<Image> ImageContainerFriendDistance, ImageIconFriendDistance;
    Ref<RichTextLabel> LabelFriendDistance, LabelFriendDistanceSection;

    Ref<RichTextLabel> LabelAdBoostRuvizazAmount;
    Ref<AnimationSlide> AnimationAdButtonSlide;
    Ref<SceneObject> ButtonAdBoostContainer;
    Ref<UIParticleSpawner> ButtonAdParticle;
    Ref<Button> ButtonChallengeFriend;
    Ref<TranslatedText> ChallengeButtonText;
    Ref<SceneObject> ChallengeNotification;
    Ref<AnimationUnit> AnimationQuitButton;  // it comes with the whole distance: who still kicks must not leave

    Ref<SceneObject> PanelRewards;
    Ref<UIRewardedItemsSpawner> TotalRuvizazRewards, TotalXPRewards;
    Ref<SceneObject> PanelLootboxReward;
    Ref<Image> ImageLootboxReward;
    Ref<RichTextLabel> LabelLootBox;

    static BaseMode* GameMode();
    static std::string GetTitleString(Data::Event::Mode modeType, const BaseMode& mode);  // its key
    void RefreshResultInfo(bool fromBackend);  // after the backend's, a run takes no other
    void RefreshChallengeButton();
    void PresetRank(int64_t rank);  // 0: none
    void SetNewBestRank(int64_t rank);

    void Quit();
    void OnUseAdBoost();
    void OnChallengeFriend();

    // ---- counting up, in UIGameOverCountUp.cpp ----
    ResultAnimationSteps AnimationStep() const { return _currentResultAnimStep; }
    // Restarts the step's clock as well, from which CountMedals measures its opening pause.
    void SetAnimationStep(ResultAnimationSteps step);
    // Shows what the running weight has reached, so that weight must be up to date before the
    // call.
    void UpdateTotalRewards();

    void Back() override { Quit(); }
    void Submit() override;
    void OnWake() override;
    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    static constexpr std::string_view CountingSound = SoundIDs::UI::Results_DistanceIncrement;

    void FillForReplay();
    void FillTitle(const GameResult& result);
    void FillDistance(const GameResult& result);
    void FillTime(const GameResult& result);
    void FillRank();
    void FillFriendDistance(const GameResult& result, bool fromBackend);
    void FillAdBoost(const GameResult& result);
    void Highlight(Image& container, RichTextLabel& caption, bool isBest) const;
    bool CanChallenge() const;
    void OnAdVideoRewarded();
    void OnAdBoostSuccess(int ruvizazAwarded);
    void OnAdParticleEnd(int amount);
    void Leave();

    // Leaves the reward targets as they are; FillRewards has to bring those of the new run.
    void ResetCountUp(const GameResult& result);
    // May be repeated during the count, as it replaces the targets and leaves the step and the
    // weight alone.
    void FillRewards(const GameResult& result);
    void UpdateResultAnimation();
    void CountDistance();
    void CountMedals();
    void RevealMedals(int count);
    bool HasCollected(AnimationMove& ruvizazFlight, AnimationMove& xpFlight);
    // The weight is measured against the total weight of the run; 0 empties the pair.
    void SetCurrentRewards(UIRewardedItemsSpawner& ruvizaz, UIRewardedItemsSpawner& xp, float weight);

    bool _hasBackendResults = false;
    bool _isNewBestDistance = false;
    // Done at first, so that UpdateResultAnimation has no effect before ResetCountUp has set the
    // targets.
    ResultAnimationSteps _currentResultAnimStep = ResultAnimationSteps::Done;
    // Real time, like the two other times below, so the count doesn't depend on the game's own
    // clock.
    double _currentStepStartTime = 0;
    // In the units of the result, not in shown metres. The current one is capped at the target.
    float _currentDistance = 0, _targetDistance = 0;
    // The last pulse of the label. It stands still once the target is reached, and so also marks
    // where the closing rest begins.
    double _lastDistanceLabelAnimTime = 0;
    // The rewards come in shares: the distance weighs 1, and each medal by its grade.
    float _currentRewardAnimationWeight = 0, _totalRewardAnimationWeight = 1;
    int64_t _lastRank = 0;
    // Rewards of the whole run; what is on screen during the count is a share of them.
    int _targetRuvizaz = 0, _targetXP = 0;
    int _bronzeMedalCount = 0, _silverMedalCount = 0, _goldMedalCount = 0, _totalMedalCount = 0;
    int _currentMedalIndex = 0;  // ends one past the total
    double _lastMedalGainTime = 0;
};
