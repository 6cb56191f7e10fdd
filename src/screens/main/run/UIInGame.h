#pragma once
#include "presentation/windows/UIWindow.h"

class ActionButton;
class AnimationFade;
class AnimationTextAppear;
class BaseMode;
class ButtonExtension;
class InputWheel;
class UIActionButton;
class UIClockTime;
class UIDistance;
class UIEventSpecification;
class UIKicksCount;
class UILifetime;
class UIMedal;
class UITemplateSpawner;
class Vazi;

// The screen that accompanies a run: it shows itself while a level is loaded and nothing covers it, opens the pause
// and the results, and is the way to all gauges and controls.
class UIInGame : public UIWindow {
public:
    static constexpr std::string_view GoString = "GO";

    Ref<RichTextLabel> LabelTime, LabelCountdown;
    Ref<AnimationUnit> AnimationCountdown;
    Ref<RichTextLabel> LabelSubtitle;
    Ref<AnimationTextAppear> AnimationSubtitle;
    Ref<SceneObject> PauseButton;  // the back key works only while it shows
    Ref<UIEventSpecification> EventSpecification;
    Ref<::UIDistance> UIDistance;
    Ref<UIKicksCount> KicksCount;
    Ref<UIActionButton> ActionButtons;
    Ref<Rectangle> LabelsContainer;
    Ref<UIClockTime> ClockTime;

    Ref<SceneObject> InGameMessage;  // holds the game while it is active
    Ref<Button> InGameMessageButton;
    Ref<RichTextLabel> LabelInGameMessage;
    Ref<AnimationFade> LabelTapAnywhereAnimationFade;

    Ref<SceneObject> WrongWayWarning;
    float TimeBeforeDisplayingWrongWay = 2;   // seconds without getting on
    float TimeBeforeRemovingWrongWay = 0.5f;  // seconds without going back
    float DistanceBeforeWrongWay = 150;       // behind the farthest point

    Ref<SceneObject> ObjectiveMarker, ObjectiveMarkerRotation;
    Ref<RichTextLabel> LabelObjectiveMarker;
    Ref<Image> ObjectiveMarkerIcon;
    std::shared_ptr<Sprite> ChestObjectiveSprite, RaceObjectiveSprite;

    Ref<::Vazi> Vazi;
    Ref<UIMedal> Medal;
    Ref<UILifetime> LifetimeGauge;
    Ref<UITemplateSpawner> HighlightLifetimeGauge;  // each highlight shows while its object is switched on
    Ref<SceneObject> PressedTorvekSprite, UnpressedTorvekSprite;
    Ref<UITemplateSpawner> HighlightTorvek, HighlightKick, HighlightWheel;
    Ref<ActionButton> LeftButton, RightButton;
    Ref<InputWheel> Wheel;
    Ref<ButtonExtension> SkipButton;
    float WinWaitTime = 3;  // seconds in which a won run rolls on
    Ref<RichTextLabel> ReplayText;
    float ClockTimeYOffset = 0, ClockTimeKickYOffset = 0;
    float KickLabelsYOffset = 0, ClockTimeLabelsYOffset = 0, KickClockTimeLabelsYOffset = 0;

    bool CanShowMovementControls = true;

    static BaseMode* Mode();
    void OpenInGameMessage(std::string_view text);
    void OnInGameMessageClick() { InGameMessage->SetActive(false); }
    void SetObjectiveMarkerText(std::string_view text) { LabelObjectiveMarker->SetText(text); }
    void OnLevelStarted();

    void Back() override;
    void OnWake() override;
    void OnFrame() override;

private:
    void UpdateOnScreenInputs();
    void UpdateObjectiveMarker();
    void ChooseObjective();
    void UpdateGameOver();
    void UpdateWrongWay();
    void UpdateLabels();
    void UpdateFace();
    void UpdateCountdown();
    void UpdateOffsets();

    Ref<SceneObject> _markerTarget;
    int _oldMarkerTargetDistance = -1;  // in hundredths
    float _lastDistance = -1;
    double _lastTimeGoingRightWay = 0, _lastTimeGoingWrongWay = 0;
    int _lastCountdownValue = -1;
    float _winWaitTime = 0;  // left
};
