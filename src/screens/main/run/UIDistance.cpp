/*
 * Writes the distance of the run and measures it against a best score that is fixed in Init.
 * OnFrame first updates the number, then, outside the tutorial, drives the rest: pulses at round
 * distances, a hint with the gap to the best, and the label for a new best. The hint has to be
 * gone before that label may appear, so the two stages are tied together by the active flag of the
 * hint's icon. Init must run before each run, as it resets the counters and timers that they
 * share.
 */
#include "screens/main/run/UIDistance.h"

#include "backend/user/UserManager.h"
#include "level/run/LevelManager.h"
#include "metagame/events/EventManager.h"
#include "presentation/animation/AnimationPulse.h"
#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/animation/transitions/AnimationMove.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/UIPlaceAroundLabel.h"
#include "presentation/widgets/UIRainbowText.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "tutorial/TutorialManager.h"

COMPONENT(UIDistance, ObjectBase, NewBestLabel, NewBestLabelAnimationGroup, NewBestLabelAnimationFade,
          TimeToShowNewBest, ShowNewBestCount, AnchorMiddlePulse, AnchorRightPulse, DistanceLabel, RainbowDistanceLabel,
          DistanceLabelAnimationFade, DistanceForPulse, ColorNormal, ColorOnBestScore, MaterialNormal,
          MaterialBestScore, BestDistanceLabel, BestDistanceLabelAnimation, BestDistanceIcon, BestDistanceIconAnimation,
          BestDistanceIconPlaceAround, DistanceToShowBestDistance, Sparkles, Stars, SmallStars, CurrentBestScore)

namespace {
bool IsChallengeRun() { return LevelManager::Instance()->PlayMode == LevelManager::PlayModes::Challenge; }

// 0: there is none.
float BestOfEvent(const Data::Event::EventData& event) {
    // The score of a race is a time, so it cannot serve as a distance to beat.
    if (event.Mode == Data::Event::Mode::Race) return 0;
    const auto* standing = EventManager::Instance()->EventPlayerInfos().Find(event.GUID);
    return standing ? float(standing->Score) : 0;
}

float BestOfLevel(const std::string& levelGUID) {
    const UserManager* users = UserManager::Instance();
    const auto* best = users ? users->User->Server->BestScores.Find(levelGUID) : nullptr;
    return best ? float(best->Distance) : 0;
}
}  // namespace

bool UIDistance::InEvent() {
    using enum LevelManager::PlayModes;
    LevelManager::PlayModes mode = LevelManager::Instance()->PlayMode;
    return mode == Event || mode == ReplayEvent;
}

float UIDistance::Distance() {
    const GameResult* result = GameModeManager::CurrentResult();
    return result ? result->Distance : 0;
}

float UIDistance::GetBestScore() {
    using enum LevelManager::PlayModes;
    const LevelManager& levels = *LevelManager::Instance();
    // The higher of the two scores is the mark to pass: 3000 and 4500 give 4500. This path returns
    // without the fallback to NoBest.
    if (levels.PlayMode == Challenge)
        return float(std::max(levels.CurrentChallengeData->ScoreFrom, levels.CurrentChallengeData->ScoreTo));
    float best = 0;
    if (levels.PlayMode == Event) best = BestOfEvent(*levels.CurrentEventData);
    if (levels.PlayMode == Normal) best = BestOfLevel(levels.CurrentLevelGUID());
    // NoBest is the largest float: no distance exceeds it, and the gap to it stays far above
    // DistanceToShowBestDistance, so neither hint nor cheers come up. Replays of events end here
    // too.
    return best > 0 ? best : NoBest;
}

void UIDistance::Init() {
    // Lies below a distance of 0, so the first frame already counts as progress and writes the
    // label.
    _oldDistance = _oldBestDistance = -1;
    _timeToShowNewBest = 0;
    _nextDistanceCheck = DistanceForPulse;
    _showNewBestCount = 0;
    _currentBestScore = GetBestScore();

    NewBestLabelAnimationGroup->Stop();
    DistanceLabelAnimationFade->Stop();
    BestDistanceIconAnimation->Stop();
    BestDistanceLabelAnimation->Stop();
    BestDistanceIconPlaceAround->RealignOnTextChange = true;
    RainbowDistanceLabel->RainbowColor = false;
    DistanceLabel->SetColor(ColorNormal);
    DistanceLabel->SetStyle(MaterialNormal);
    DistanceLabel->SetText("");
    NewBestLabel->SetAlpha(0);
    SetHintActive(false);
    MoveToAnchor();
}

void UIDistance::MoveToAnchor() {
    SceneObject& anchor = (InEvent() ? AnchorRightPulse : AnchorMiddlePulse)->Node();
    DistanceLabel->SetAlignment(InEvent() ? TextAlignment::Right : TextAlignment::Center);
    NewBestLabel->SetAlignment(InEvent() ? TextAlignment::TopRight : TextAlignment::Top);
    // As a child of the anchor the label moves with its pulse. The icon's flight and the sparkles
    // are tied to the same anchor below, so they must change along with it.
    DistanceLabel->Node().SetParent(&anchor, Placement::KeepLocal);
    UITemplateSpawner::RefreshRectTransformPosition(DistanceLabel->Rectangle());
    BestDistanceIconAnimation->MoveInInfo.EndPosition.TransformPosition = &anchor;
    Sparkles->SetParent(&anchor, Placement::KeepLocal);
    Sparkles->SetLocalPosition(Vector2(0, 0));
}

void UIDistance::OnFrame() {
    if (!GameModeManager::ModeOfRun() || GameManager::Instance()->IsEditing) return;
    float distance = Distance();
    // The text is rewritten only when the distance grows, so it does not run backwards if the
    // rider does.
    if (_oldDistance < distance) {
        DistanceLabel->SetText(distance > 0 ? GameResult::GetDisplayDistance(distance, false) : "");
        _oldDistance = distance;
    }
    const TutorialManager* tutorials = TutorialManager::Instance();
    if (tutorials && tutorials->GameTutorial.IsActive) return;  // no records are chased at school

    BestDistanceIconPlaceAround->AlwaysAlign =
        BestDistanceLabelAnimation->IsIn && BestDistanceLabelAnimation->IsPlaying();
    RainbowDistanceLabel->RainbowColor = IsBestScore();
    _timeToShowNewBest -= Time::Delta();
    if (HasNewDistance()) Pulse();
    UpdateHint();
    if (_timeToShowNewBest <= 0) UpdateNewBest();
}

void UIDistance::Pulse() {
    // The next multiple above the present distance: at 12300 with steps of 5000, floor gives 2 and
    // the mark becomes 15000. A jump over several marks thus causes a single pulse.
    _nextDistanceCheck = DistanceForPulse * (std::floor(Distance() / DistanceForPulse) + 1);
    AnchorMiddlePulse->Play();
    AnchorRightPulse->Play();
    if (IsBestScore()) BurstStars();
}

void UIDistance::BurstStars() {
    Stars->Play();
    SmallStars->Play();
}

// ---- the way to the best ----

void UIDistance::UpdateHint() {
    float gap = _currentBestScore - Distance();
    if (gap <= 0) return OnBestReached();
    // With a best of 8000 and the default 2500, the hint comes up at 5500; a challenge shows it
    // from the start.
    if (gap > DistanceToShowBestDistance && !IsChallengeRun()) return;
    SetHintActive(true);
    if (std::exchange(_oldBestDistance, gap) != gap)
        BestDistanceLabel->SetText(GameResult::GetDisplayDistance(gap, false));
}

// The flag flies onto the distance.
void UIDistance::OnBestReached() {
    // An inactive icon means that the hint was not shown or has already landed, so there is
    // nothing left to fly.
    if (!BestDistanceIcon->Node().IsActiveSelf()) return;
    // Otherwise the 0 written next could realign the icon to the label and disturb its flight.
    BestDistanceIconPlaceAround->RealignOnTextChange = false;
    if (std::exchange(_oldBestDistance, 0.f) != 0) BestDistanceLabel->SetText(GameResult::GetDisplayDistance(0, false));

    // This runs on successive frames: one starts the flight, the following ones wait, and once the
    // icon is within 1 unit of the anchor and the label has finished sliding, both are hidden.
    // That opens the way for UpdateNewBest.
    Vector2 end = BestDistanceIconAnimation->MoveInInfo.EndPosition.TransformPosition->LocalPosition();
    bool hasArrived = glm::distance(BestDistanceIcon->Node().LocalPosition(), end) < 1;
    if (hasArrived && !BestDistanceLabelAnimation->IsPlaying()) return SetHintActive(false);
    if (BestDistanceIconAnimation->IsPlaying()) return;
    BestDistanceIconAnimation->HasInitiated = false;  // it starts from where the label has just put it
    BestDistanceIconAnimation->Play();
    BestDistanceLabelAnimation->Play(false);
}

void UIDistance::SetHintActive(bool isActive) {
    BestDistanceIcon->Node().SetActive(isActive);
    BestDistanceLabel->Node().SetActive(isActive);
}

// ---- beyond it ----

void UIDistance::UpdateNewBest() {
    // The labels' alphas serve as the state: a cheer that is fully shown is taken down; failing
    // that, the next one is shown if it is due and the hint has gone; failing that, a distance
    // that has faded out comes back.
    if (NewBestLabel->Alpha() == NewBestLabelAnimationFade->ToAlpha)
        HideNewBest();
    else if (_showNewBestCount < ShowNewBestCount && IsBestScore() && !BestDistanceIcon->Node().IsActiveSelf())
        ShowNewBest();
    else if (DistanceLabel->Alpha() == 0)
        DistanceLabelAnimationFade->Play();
}

void UIDistance::ShowNewBest() {
    // Stars and the new style come with the first cheer alone; the count then limits the repeats.
    if (_showNewBestCount++ == 0) {
        BurstStars();
        DistanceLabel->SetColor(ColorOnBestScore);
        DistanceLabel->SetStyle(MaterialBestScore);
    }
    _timeToShowNewBest = TimeToShowNewBest;
    NewBestLabel->SetText(
        TranslationSystem::Instance().GetString(IsChallengeRun() ? "UIGameOver_TitleRaceSuccess" : "UIInGame_NewBest"));
    NewBestLabelAnimationGroup->Play();
    if (!DistanceLabelAnimationFade->IsPlaying() && DistanceLabel->Alpha() != 0)
        DistanceLabelAnimationFade->Play(false);
}

void UIDistance::HideNewBest() {
    // No pause is needed after the last cheer, since the count has closed the way to ShowNewBest
    // by then.
    if (_showNewBestCount < ShowNewBestCount) _timeToShowNewBest = TimeToShowNewBest;
    NewBestLabelAnimationFade->Play(false);
    DistanceLabelAnimationFade->Play();
}
