#pragma once
#include <limits>

#include "level/objects/ObjectBase.h"

class AnimationContainerGroup;
class AnimationFade;
class AnimationMove;
class AnimationPulse;
class AnimationSlide;
class UIPlaceAroundLabel;
class UIRainbowText;

// How far the run has come, how far it still is to the best one, and the cheers once that is passed.
class UIDistance : public ObjectBase {
public:
    Ref<RichTextLabel> NewBestLabel;
    Ref<AnimationContainerGroup> NewBestLabelAnimationGroup;
    Ref<AnimationFade> NewBestLabelAnimationFade;
    float TimeToShowNewBest = 1;  // seconds; it takes turns with the distance
    int ShowNewBestCount = 3;
    Ref<AnimationPulse> AnchorMiddlePulse, AnchorRightPulse;  // in events the time has the middle
    Ref<RichTextLabel> DistanceLabel;
    Ref<UIRainbowText> RainbowDistanceLabel;
    Ref<AnimationFade> DistanceLabelAnimationFade;
    float DistanceForPulse = 5000;
    Color ColorNormal = White, ColorOnBestScore = White;
    std::shared_ptr<TextStyle> MaterialNormal, MaterialBestScore;
    Ref<RichTextLabel> BestDistanceLabel;
    Ref<AnimationSlide> BestDistanceLabelAnimation;
    Ref<Image> BestDistanceIcon;  // a sibling of the anchors, to which it flies
    Ref<AnimationMove> BestDistanceIconAnimation;
    Ref<UIPlaceAroundLabel> BestDistanceIconPlaceAround;
    float DistanceToShowBestDistance = 2500;
    Ref<SceneObject> Sparkles;
    Ref<ParticleSystem> Stars, SmallStars;

    void Init();  // at the start of each run
    float CurrentBestScore() const { return _currentBestScore; }
    bool IsBestScore() const { return Distance() > _currentBestScore; }
    bool HasNewDistance() const { return Distance() > _nextDistanceCheck; }
    static bool InEvent();

    void OnFrame() override;

private:
    static constexpr float NoBest = std::numeric_limits<float>::max();

    static float Distance();
    static float GetBestScore();
    void MoveToAnchor();
    void Pulse();
    void UpdateHint();
    void OnBestReached();
    void SetHintActive(bool isActive);
    void UpdateNewBest();
    void ShowNewBest();
    void HideNewBest();
    void BurstStars();

    float _currentBestScore = NoBest;
    float _oldDistance = -1, _oldBestDistance = -1;  // as last written
    float _timeToShowNewBest = 0;
    float _nextDistanceCheck = 0;
    int _showNewBestCount = 0;
};
