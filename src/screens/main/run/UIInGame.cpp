/*
 * Keeps the screen of a run in step with the game: each frame it decides whether to show itself
 * and, while visible, passes the state of ball, level and mode on to controls, marker, warning,
 * labels and countdown. OnLevelStarted must have run first, since it fetches the ball, without
 * which the screen stays hidden and the updates don't run. Control also goes the other way: a
 * frame can open the pause menu when the focus is lost, or the results when the mode is decided.
 * While a pattern is being edited, several of the updates hold back.
 */
#include "screens/main/run/UIInGame.h"

#include "engine/core/Application.h"
#include "level/run/Checkpoint.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/animation/pulses/AnimationTextAppear.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "screens/UIController.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIClockTime.h"
#include "screens/main/run/UIDistance.h"
#include "screens/main/run/UIEventSpecification.h"
#include "screens/main/run/UIKicksCount.h"
#include "screens/main/run/UILifetime.h"
#include "screens/main/run/UIMedal.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/input/ActionButton.h"
#include "simulation/input/InputWheel.h"
#include "simulation/powerups/LootBox.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/RunUi.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(UIInGame, UIWindow, LabelTime, LabelCountdown, AnimationCountdown, LabelSubtitle, AnimationSubtitle,
          PauseButton, EventSpecification, UIDistance, KicksCount, ActionButtons, LabelsContainer, ClockTime,
          InGameMessage, InGameMessageButton, LabelInGameMessage, LabelTapAnywhereAnimationFade, WrongWayWarning,
          TimeBeforeDisplayingWrongWay, TimeBeforeRemovingWrongWay, DistanceBeforeWrongWay, ObjectiveMarker,
          ObjectiveMarkerRotation, LabelObjectiveMarker, ObjectiveMarkerIcon, ChestObjectiveSprite, RaceObjectiveSprite,
          Medal, LifetimeGauge, HighlightLifetimeGauge, PressedTorvekSprite, UnpressedTorvekSprite, HighlightTorvek,
          HighlightKick, HighlightWheel, LeftButton, RightButton, Wheel, SkipButton, WinWaitTime, ReplayText,
          ClockTimeYOffset, ClockTimeKickYOffset, KickLabelsYOffset, ClockTimeLabelsYOffset, KickClockTimeLabelsYOffset,
          CanShowMovementControls, OpenInGameMessage, OnInGameMessageClick)

namespace {
bool IsEditingPattern() { return GameManager::Instance()->IsEditing; }
// False without a mode as well as after its end, so a true answer also tells that Mode() can be
// used.
bool IsRunUndecided() { return UIInGame::Mode() && !UIInGame::Mode()->IsOver(); }

void SetAnchoredHeight(Rectangle& rectangle, float y) {
    rectangle.SetAnchoredPosition({rectangle.AnchoredPosition().x, y});
}

// None until the road of a race has been built up to it.
Checkpoint* FinishOfRace() {
    const auto& event = LevelManager::Instance()->CurrentEventData;
    if (!event || event->Mode != Data::Event::Mode::Race) return nullptr;
    const Level& level = *Level::Instance();
    // While the road is still growing this may be null or some other pattern, so its id is
    // compared with the end pattern before the checkpoint is looked for.
    Pattern* last = level.PatternGenerator->Last();
    bool isBuilt = last && last->Data->Id == level.LevelData->EndPattern;
    return isBuilt ? last->Node().GetInChildren<Checkpoint>() : nullptr;
}
}  // namespace

BaseMode* UIInGame::Mode() { return GameModeManager::ModeOfRun(); }

void UIInGame::OnWake() {
    // Added once, when the screen wakes; from then on each start of a level prepares the screen
    // anew.
    if (auto* levels = LevelManager::Instance()) levels->OnStartLevel.Add(this, &UIInGame::OnLevelStarted);
}

void UIInGame::OnLevelStarted() {
    Vazi = GameManager::Instance()->Vazi();
    // Below the distances that UpdateWrongWay compares, so the first one in a new run counts as
    // getting on.
    _lastDistance = -1;
    WrongWayWarning->SetActive(false);
    Wheel->UpdateAngle(0);
    ReplayText->Node().SetActive(LevelManager::Instance()->IsReplayMode());
    LifetimeGauge->AnimationSlide->Play();
    UIDistance->Init();
    ClockTime->Init();
    KicksCount->Init();
    Medal->Clear();
}

void UIInGame::OpenInGameMessage(std::string_view text) {
    // An active message also keeps the screen visible through a pause and keeps a lost focus from
    // opening the pause menu, see OnFrame.
    InGameMessage->SetActive(true);
    LabelInGameMessage->SetText(text);
}

void UIInGame::Back() {
    if (!IsEditingPattern() && PauseButton->IsActive() && IsRunUndecided())
        UIController::Instance()->PauseMenu.Get()->Show();
}

void UIInGame::OnFrame() {
    bool isInGame = Vazi && GameManager::Instance()->IsInGame();
    // A pause hides the screen, except under a message, which has to stay readable and clickable
    // while the game is held.
    SetVisible(isInGame && (!TimeScaleManager::Instance()->IsPaused() || InGameMessage->IsActive()));
    // The updates below use Vazi without testing it and rely on this return.
    if (!IsVisible()) return;
    // He may have turned away while it was still loading.
    if (!Application::HasFocus() && IsRunUndecided() && !InGameMessage->IsActive())
        UIController::Instance()->PauseMenu.Get()->Show();

    UpdateOnScreenInputs();
    UpdateObjectiveMarker();
    UpdateGameOver();
    UpdateWrongWay();
    UpdateLabels();
    UpdateFace();
    UpdateCountdown();
    UpdateOffsets();
}

void UIInGame::UpdateOnScreenInputs() {
    // Read anew in each frame, so a change of the control mode shows at once. Wheel and buttons
    // exclude each other, and CanShowMovementControls hides both.
    bool hasWheel = Vazi->Lunsa->JoystickMode;
    Wheel->Node().SetActive(hasWheel && CanShowMovementControls);
    LeftButton->Node().SetActive(!hasWheel && CanShowMovementControls);
    RightButton->Node().SetActive(!hasWheel && CanShowMovementControls);
}

void UIInGame::UpdateObjectiveMarker() {
    constexpr float ArrowOffset = 225;  // degrees: it is drawn up and to the right, and points against the way
    if (IsEditingPattern()) return;
    ChooseObjective();
    if (!_markerTarget) return ObjectiveMarker->SetActive(false);

    // After a death the way is measured from the ragdoll if there is one, otherwise from the
    // ball's mesh.
    const SceneObject& origin = Vazi->IsDead() && Vazi->LastRagdoll ? Vazi->LastRagdoll->Node() : Vazi->Mesh->Node();
    Vector2 way = origin.Position() - _markerTarget->Position();
    float distance = glm::length(way);
    // For a target straight to the right, the way is (-d, 0) with an angle of 180 degrees; less
    // 225 that is -45, which turns the arrow from up-right to right.
    ObjectiveMarkerRotation->SetLocalRotation(std::atan2(way.y, way.x) * RadiansToDegrees - ArrowOffset);

    // Works as an upper limit: at this distance or beyond, the marker is hidden.
    bool isNear = distance < LootBoxManager::Config().MinDistanceIndicator;
    ObjectiveMarker->SetActive(isNear);
    int hundredths = int(distance * 100);
    // The text is written anew only when the hundredths change: 12.341 and 12.348 both give 1234.
    // Out of range the old value is kept, as the exchange isn't reached.
    if (isNear && std::exchange(_oldMarkerTargetDistance, hundredths) != hundredths)
        SetObjectiveMarkerText(GameResult::GetDisplayDistance(distance, false));
}

void UIInGame::ChooseObjective() {
    if (Checkpoint* finish = FinishOfRace()) {
        ObjectiveMarkerIcon->SetSprite(RaceObjectiveSprite);
        // Once the race is decided there is no target, and the return below keeps the marker from
        // turning to a chest instead.
        _markerTarget = IsRunUndecided() ? &finish->Node() : nullptr;
        return;
    }
    const LootBoxManager* chests = LootBoxManager::Instance();
    Component* chest = chests ? chests->ClosestLootBox() : nullptr;
    // The cast gives null both for no chest and for one that is no LootBox; either way the common
    // chest sprite is set.
    const auto* pickup = dynamic_cast<const LootBox*>(chest);
    ObjectiveMarkerIcon->SetSprite(pickup ? pickup->Sprite->Sprite : ChestObjectiveSprite);
    _markerTarget = chest ? &chest->Node() : nullptr;
}

void UIInGame::UpdateGameOver() {
    if (IsEditingPattern()) return;
    UIWindow& results = *UIController::Instance()->GameOverMenu.Get();
    // Open results count as no mode here, so they are not shown again and the wait is refilled
    // below.
    const BaseMode* mode = results.IsVisible() ? nullptr : Mode();
    // A failure opens the results without a wait, unless the tutorial is about to restart the run.
    if (mode && mode->HasFailed() && !RunUi::Current().WillTutorialRestart()) return results.Show();
    if (!mode || !mode->HasSucceeded()) {
        // Refilled in each frame without a win, so that the wait starts in full at the moment of
        // winning.
        _winWaitTime = WinWaitTime;
        return;
    }
    _winWaitTime -= Time::Delta();
    // The button is gone during the wait and comes back in the frame that opens the results.
    PauseButton->SetActive(_winWaitTime <= 0);
    if (_winWaitTime <= 0) results.Show();
}

void UIInGame::UpdateWrongWay() {
    if (IsEditingPattern()) return WrongWayWarning->SetActive(false);
    float distance = Level::Instance()->VaziDistanceDone();
    double now = Time::Now();
    if (distance <= 0 || !Mode() || Mode()->HasFailed() || Vazi->Lifetime->Current() <= 0) {
        // Where there is nothing to warn of, the times are set as if he had just got on and had
        // last gone back long ago. The delays then start afresh when the run goes on.
        _lastTimeGoingWrongWay = 0;
        _lastTimeGoingRightWay = now;
        return WrongWayWarning->SetActive(false);
    }

    // Standing still moves neither time on, so it counts as turned after half a second and as
    // stuck after two, with the default delays.
    if (distance > _lastDistance) _lastTimeGoingRightWay = now;
    if (distance < _lastDistance) _lastTimeGoingWrongWay = now;
    _lastDistance = distance;

    bool hasTurned = now - _lastTimeGoingWrongWay > TimeBeforeRemovingWrongWay;
    bool isStuck = now - _lastTimeGoingRightWay > TimeBeforeDisplayingWrongWay;
    // With the default of 150, a best of 1000 and a place of 840 are 160 apart and far enough. To
    // come on, the warning needs this, two seconds without progress and a step back within the
    // last half second; to stay on, the recent step back is enough.
    bool isFarBack = Mode()->Result->Distance - distance > DistanceBeforeWrongWay;
    // Who lies still far back has turned and is stuck at once; he must not see it flicker.
    WrongWayWarning->SetActive(!hasTurned && (WrongWayWarning->IsActiveSelf() || (isStuck && isFarBack)));
}

// The mode is asked for its text only while the label is active; one that is switched off keeps
// its old text.
void UIInGame::UpdateLabels() {
    if (IsEditingPattern())
        LabelTime->SetText("");
    else if (Mode() && LabelTime->Node().IsActive())
        LabelTime->SetText(Mode()->TextToShow());
}

void UIInGame::UpdateFace() {
    PressedTorvekSprite->SetActive(Vazi->IsUsingSweatPack());
    UnpressedTorvekSprite->SetActive(!Vazi->IsUsingSweatPack());
}

void UIInGame::UpdateCountdown() {
    constexpr std::string_view NumberSound = SoundIDs::UI::Countdown_Numbers, GoSound = SoundIDs::UI::Countdown_Go;
    const LevelCountdown& countdown = Level::Instance()->Countdown;
    bool isShown = !IsEditingPattern() && countdown.CanUpdateCountdown && (countdown.IsRunning() || countdown.GoTime());
    // Must stand before the label is switched on, because its old state tells that the countdown
    // is only now appearing.
    if (isShown && !LabelCountdown->Node().IsActiveSelf()) SoundManager::Instance()->PlaySound(NumberSound);
    LabelCountdown->Node().SetActive(isShown);
    // The exchange is reached only while the countdown shows. Text, sound and pulse then come once
    // for each new value, not in every frame.
    if (!isShown || std::exchange(_lastCountdownValue, countdown.TimeInt()) == countdown.TimeInt()) return;

    LabelCountdown->SetText(countdown.GoTime() ? GoString : countdown.TimeString());
    SoundManager::Instance()->PlaySound(countdown.GoTime() ? GoSound : NumberSound);
    AnimationCountdown->Play();
}

// The labels make room for the clock, and both for the kicks.
void UIInGame::UpdateOffsets() {
    bool isDead = Vazi->IsDead();
    // The heights are whole positions, not amounts to be added up: alive and without the clock the
    // labels stand at 0, and each other case has a height of its own.
    float withClock = isDead ? KickClockTimeLabelsYOffset : ClockTimeLabelsYOffset;
    float withoutClock = isDead ? KickLabelsYOffset : 0;
    SetAnchoredHeight(*LabelsContainer, ClockTime->Node().IsActiveSelf() ? withClock : withoutClock);
    SetAnchoredHeight(*ClockTime->RectTransform, isDead ? ClockTimeKickYOffset : ClockTimeYOffset);
}
