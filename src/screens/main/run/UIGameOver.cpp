/*
 * Fills and runs the window after a run: title, distance, time, rank, friend's distance, chest and
 * ad boost, or a bare version for replays. Data comes in through RefreshResultInfo, first from the
 * local result in OnShow, then with fromBackend set; _hasBackendResults locks it after that until
 * a level starts or the window is left. OnFrame advances the counting and brings out the quit
 * button once the distance is done. Quit starts a transition, which calls Leave to return to the
 * menu.
 */
#include "screens/main/run/UIGameOver.h"

#include "backend/request/RewardRequests.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/GameConfigurationManager.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/events/EventManager.h"
#include "metagame/social/FriendManager.h"
#include "presentation/animation/transitions/AnimationMove.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/UIParticleSpawner.h"
#include "screens/ResultTime.h"
#include "screens/UIController.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/main/run/FoundChest.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "simulation/run/GameModeManager.h"
#include "startup/services/AdManager.h"
#include "screens/social/friends/PopupChallengeFriend.h"

ENUMERATION(ResultAnimationSteps, Distance, DistanceCollect, Medals, MedalsCollect, Done)
COMPONENT(UIGameOver, UIWindow, LabelTitle, SpriteContainerNormalScore, SpriteContainerBestScore,
          ColorTextSectionNormal, ColorTextSectionBest, VaziHappy, VaziSad, PanelReplay, PanelDistance, BestDistance,
          ImageContainerDistance, ImageIconDistance, LabelDistance, LabelDistanceSection, SpriteDistanceIconNormal,
          SpriteDistanceIconBest, AnimationDistanceLabel, DistanceRuvizazRewards, DistanceXPRewards,
          AnimationDistanceRuvizaz, AnimationDistanceXP, PanelTime, BestTime, ImageContainerTime, ImageIconTime,
          LabelTime, LabelTimeSection, SpriteTimeIconNormal, SpriteTimeIconBest, PanelMedals, LabelMedalsEmpty,
          BronzeMedal, SilverMedal, GoldMedal, AnimationGainBronze, AnimationGainSilver, AnimationGainGold,
          LabelBronzeMedal, LabelSilverMedal, LabelGoldMedal, MedalRuvizazRewards, MedalXPRewards,
          AnimationMedalRuvizaz, AnimationMedalXP, PanelRank, ImageContainerRank, ImageIconRank, LabelRankSection,
          LabelRank, SpriteRankIconNormal, SpriteRankIconBest, AnimationNewRank, PanelFriendDistance,
          ImageContainerFriendDistance, ImageIconFriendDistance, LabelFriendDistance, LabelFriendDistanceSection,
          LabelAdBoostRuvizazAmount, AnimationAdButtonSlide, ButtonAdBoostContainer, ButtonAdParticle,
          ButtonChallengeFriend, ChallengeButtonText, ChallengeNotification, AnimationQuitButton, PanelRewards,
          TotalRuvizazRewards, TotalXPRewards, PanelLootboxReward, ImageLootboxReward, LabelLootBox, Quit, OnUseAdBoost,
          OnChallengeFriend, (AnimationStep, Ignored), UpdateTotalRewards)

namespace {
// None in a run that is not of an event.
const Data::Event::EventData* PlayedEvent() {
    // The replay of an event has a PlayMode of its own and so gives null as well.
    const LevelManager& levels = *LevelManager::Instance();
    return levels.PlayMode == LevelManager::PlayModes::Event ? levels.CurrentEventData.get() : nullptr;
}

Data::Event::Mode PlayedModeType() {
    return PlayedEvent() ? PlayedEvent()->Mode : LevelManager::Instance()->CurrentLevelData->Mode;
}

// The player's in the event, from before this run.
double StoredEventScore() {
    // PlayedEvent is dereferenced, so callers must be sure of an event first. The score is a time
    // in a race and a distance otherwise, and 0 stands for no standing.
    const auto* standing = EventManager::Instance()->EventPlayerInfos().Find(PlayedEvent()->GUID);
    return standing ? standing->Score : 0;
}

// ChallengeData must be set; the player is the one with ToID, the friend the one whose score is
// ScoreFrom.
bool HasWonChallenge(const GameResult& result) { return result.ChallengeData->Winner == result.ChallengeData->ToID; }
bool IsTutorialLevel() { return Level::Instance()->Theme() == ThemeManager::ThemeType::Tutorial; }
}  // namespace

BaseMode* UIGameOver::GameMode() { return GameModeManager::ModeOfRun(); }

void UIGameOver::OnWake() {
    ButtonAdParticle->OnParticleEnded = [this](int amount) { OnAdParticleEnd(amount); };
    // Unlocks RefreshResultInfo, which the results of the previous run would otherwise keep shut.
    if (auto* levels = LevelManager::Instance()) levels->OnStartLevel.Add(this, [this] { _hasBackendResults = false; });
    // A challenge may have been sent from the popup, so the button is judged anew when it closes.
    if (PopupChallengeFriend* popup = Node().GetInParents<UIController>()->UIPopupContainer->PopupChallengeFriend)
        popup->OnClose.Add(this, &UIGameOver::RefreshChallengeButton);
}

void UIGameOver::OnShow() {
    SoundManager::Instance()->StopAllSoundLoops();  // time stands still from here on: nothing else would end them
    AnimationQuitButton->Node().SetActive(false);
    RefreshChallengeButton();
    // Does nothing if the backend's results have come before the window was shown, so local ones
    // do not overwrite them.
    RefreshResultInfo(false);
    // Set after the refresh, so the count starts from zero even when the refresh has returned
    // early.
    _currentDistance = 0;
}

void UIGameOver::OnHide() {
    _currentDistance = _targetDistance = 0;
    SoundManager::Instance()->StopSound(CountingSound);
}

void UIGameOver::OnFrame() {
    if (!IsVisible() || IsAnimating()) return;
    UpdateResultAnimation();
    // Counting means the Distance step with some way still to go. Once shown, the button stays
    // through the later steps, until OnShow turns it off for the next result.
    const bool isCounting =
        _currentResultAnimStep == ResultAnimationSteps::Distance && _currentDistance < _targetDistance;
    if (!isCounting) AnimationQuitButton->Node().SetActive(true);
}

void UIGameOver::Submit() {
    // Nothing happens while the distance is being counted or the button is still animating.
    if (AnimationQuitButton->Node().IsActive() && !AnimationQuitButton->IsPlaying()) Quit();
}

// ---- filling it ----

void UIGameOver::RefreshResultInfo(bool fromBackend) {
    // Once the backend's results are in, later calls change nothing, whichever source they have;
    // without a mode there is no result to read.
    if (_hasBackendResults || !GameMode()) return;
    _hasBackendResults = fromBackend;

    bool isReplay = LevelManager::Instance()->IsReplayMode();
    for (SceneObject* panel : {PanelDistance, PanelTime, PanelRewards, PanelMedals, PanelFriendDistance})
        panel->SetActive(!isReplay);
    PanelReplay->SetActive(isReplay);
    if (isReplay) return FillForReplay();

    const GameResult& result = *GameMode()->Result;
    FillTitle(result);
    // The reply completes what is being counted; only another distance than the run's own is counted anew.
    if (!fromBackend || !IsVisible() || result.Distance != _targetDistance) ResetCountUp(result);
    FillRewards(result);
    FillDistance(result);
    FillTime(result);
    FillRank();
    FillFriendDistance(result, fromBackend);
    PanelLootboxReward->SetActive(ShowFoundChest(result, *ImageLootboxReward, *LabelLootBox));
    FillAdBoost(result);
}

void UIGameOver::FillForReplay() {
    LabelTitle->Text = "UIGameOver_EndReplay";
    for (SceneObject* part : {VaziHappy, VaziSad, PanelRank, PanelLootboxReward, ButtonAdBoostContainer})
        part->SetActive(false);
    // In this step nothing counts as counting, so OnFrame brings out the quit button.
    SetAnimationStep(ResultAnimationSteps::Done);
}

std::string UIGameOver::GetTitleString(Data::Event::Mode modeType, const BaseMode& mode) {
    // The result is a key for translation, not the text itself. Success matters to a race alone; a
    // timed run has one title for both outcomes.
    if (modeType == Data::Event::Mode::Race)
        return mode.HasSucceeded() ? "UIGameOver_TitleRaceSuccess" : "UIGameOver_TitleRaceFail";
    return modeType == Data::Event::Mode::Timed ? "UIGameOver_TitleTimed" : "UIGameOver_Title";
}

void UIGameOver::FillTitle(const GameResult& result) {
    // Outside events a run is happy whatever its result; in an event the mode's success decides,
    // and a challenge overrides both below. Face and music follow this one flag.
    bool isHappy = !PlayedEvent() || GameMode()->HasSucceeded();
    LabelTitle->Text = GetTitleString(PlayedModeType(), *GameMode());
    if (result.ChallengeData) {
        isHappy = HasWonChallenge(result);
        LabelTitle->Text = isHappy ? "UIGameOver_TitleChallengeWon" : "UIGameOver_TitleChallengeLost";
    }
    VaziHappy->SetActive(isHappy);
    VaziSad->SetActive(!isHappy);
    MusicManager::Instance()->PlayMusic(isHappy ? "Results_Victory" : "Results_Defeat");
}

void UIGameOver::Highlight(Image& container, RichTextLabel& caption, bool isBest) const {
    container.SetSprite(isBest ? SpriteContainerBestScore : SpriteContainerNormalScore);
    caption.SetColor(isBest ? ColorTextSectionBest : ColorTextSectionNormal);
}

void UIGameOver::FillDistance(const GameResult& result) {
    // In an event the score from before this run has to be exceeded: with 4000 stored, 4000 is no
    // best and 4001 is.
    bool isFarthest = PlayedEvent() ? result.Distance > StoredEventScore() : result.IsBest;
    // The stored score of a race is a time, so the comparison above has no meaning there and is
    // dropped.
    _isNewBestDistance = isFarthest && PlayedModeType() != Data::Event::Mode::Race;
    Highlight(*ImageContainerDistance, *LabelDistanceSection,
              result.ChallengeData ? HasWonChallenge(result) : _isNewBestDistance);
    ImageIconDistance->SetSprite(_isNewBestDistance ? SpriteDistanceIconBest : SpriteDistanceIconNormal);
    ChallengeNotification->SetActive(_isNewBestDistance);
    // The badge is held back while the distance is still being counted, so it does not give away
    // the outcome; a refresh in a later step shows it at once.
    BestDistance->SetActive(_isNewBestDistance && _currentResultAnimStep != ResultAnimationSteps::Distance);
}

void UIGameOver::FillTime(const GameResult& result) {
    LabelTime->SetText(ResultTimeText(result.GameTime));
    bool hasWonRace = PlayedEvent() && PlayedModeType() == Data::Event::Mode::Race && GameMode()->HasSucceeded();
    // Less is better here. hasWonRace has to stand first, as it guarantees the event that
    // StoredEventScore needs.
    bool isBest = hasWonRace && result.GameTime < StoredEventScore();
    Highlight(*ImageContainerTime, *LabelTimeSection, isBest);
    ImageIconTime->SetSprite(isBest ? SpriteTimeIconBest : SpriteTimeIconNormal);
    BestTime->SetActive(isBest);
}

void UIGameOver::FillRank() {
    PanelRank->SetActive(PlayedEvent() != nullptr);
    if (!PlayedEvent()) return;
    // Back to the plain look, which undoes the highlight of an earlier run; SetNewBestRank puts it
    // on again if the rank has improved.
    Highlight(*ImageContainerRank, *LabelRankSection, false);
    ImageIconRank->SetSprite(SpriteRankIconNormal);
    LabelRankSection->SetText(TranslationSystem::Instance().GetString("Common_Rank"));
}

void UIGameOver::FillFriendDistance(const GameResult& result, bool fromBackend) {
    // The friend's panel belongs to the backend's results: a local refresh hides it even in a
    // challenge.
    PanelFriendDistance->SetActive(result.ChallengeData && fromBackend);
    if (!PanelFriendDistance->IsActiveSelf()) return;
    LabelFriendDistance->SetText(GameResult::GetDisplayDistance(result.ChallengeData->ScoreFrom, true));
    // The reverse of the player's own panel in FillDistance, so just one of the two is
    // highlighted.
    Highlight(*ImageContainerFriendDistance, *LabelFriendDistanceSection, !HasWonChallenge(result));
}

// ---- the rank in an event ----

void UIGameOver::PresetRank(int64_t rank) {
    // Kept as the base for the next comparison in SetNewBestRank.
    _lastRank = rank;
    LabelRank->SetText(EventManager::GetRankString(rank));
}

void UIGameOver::SetNewBestRank(int64_t rank) {
    PanelRank->SetActive(true);
    // A lower number is better, and one below 1 means no earlier rank: 12 to 8 is celebrated and
    // so is 0 to 500, but 8 to 8 is not.
    if (_lastRank < 1 || rank < _lastRank) {
        Highlight(*ImageContainerRank, *LabelRankSection, true);
        ImageIconRank->SetSprite(SpriteRankIconBest);
        LabelRankSection->SetText(TranslationSystem::Instance().GetString("UIGameOver_RankUp"));
        AnimationNewRank->Play();
    }
    // Must come last, because it overwrites the _lastRank that the comparison needs.
    PresetRank(rank);
}

// ---- more for a video ----

void UIGameOver::FillAdBoost(const GameResult& result) {
    AnimationAdButtonSlide->Stop();  // back from the last boost
    ButtonAdParticle->Clear();
    ButtonAdBoostContainer->SetActive(result.IsAdBoostAllowed);
    LabelAdBoostRuvizazAmount->SetText(fmt::format("+{}", result.AdExtraRuvizaz));
}

void UIGameOver::OnUseAdBoost() {
    // Starts a chain: the video, a request to the backend, the button sliding away with a burst of
    // particles, and the total raised as they end.
    AdManager::Instance()->ShowRewardedVideo({this, [this] { OnAdVideoRewarded(); }},
                                             AdManager::AdContext::SessionResultAd);
}

void UIGameOver::OnAdVideoRewarded() {
    using Reply = Backend::Request::AdBoost::AdBoostSessionResultResponse;
    // The video by itself adds nothing: the amount is taken from the reply. A failure goes to a
    // popup and leaves the total as it was.
    LevelManager::Instance()->ApplyAdBoostSessionResult(
        {this, [this](const Reply& reply) { OnAdBoostSuccess(reply.RuvizazAwarded); }},
        {this, [](const Failure& failure) { PopupTryRepair(failure, FailureRepairType::UserServerData); }});
}

void UIGameOver::OnAdBoostSuccess(int ruvizazAwarded) {
    // Slides the button away, so the boost is not offered again for this result; Stop in
    // FillAdBoost brings it back for the next.
    AnimationAdButtonSlide->Play(false);
    ButtonAdParticle->SpawnParticles(ruvizazAwarded);
}

void UIGameOver::OnAdParticleEnd(int amount) {
    // Moves the target by what has just arrived, so the total grows with the particles rather than
    // in one leap.
    _targetRuvizaz += amount;
    UpdateTotalRewards();
}

// ---- daring a friend ----

bool UIGameOver::CanChallenge() const {
    const FriendManager* friends = FriendManager::Instance();
    // Has to come first, as the lines below dereference the friends and the mode.
    if (!friends || !GameMode() || !UIPopupContainer::Instance()->PopupChallengeFriend) return false;
    if (LevelManager::Instance()->PlayMode != LevelManager::PlayModes::Normal || IsTutorialLevel()) return false;
    // IsActiveSelf asks for the button's own flag, so it does not matter whether the menu around
    // it is shown at the moment.
    if (!UIController::Instance()->MainMenu->Header->ButtonFriends->Node().IsActiveSelf()) return false;
    // The friend would not get that pattern, and so another road.
    if (Level::Instance()->PatternGenerator->HasSpawnedPowerupTutorial) return false;
    const auto configuration = GameConfigurationManager::Instance();
    // The minimum itself is enough: if it is 1000, a run of 1000 qualifies.
    return configuration->Challenges.IsActive && friends->ChallengesRemaining() > 0 &&
           GameMode()->Result->Distance >= configuration->Challenges.MinDistance;
}

void UIGameOver::RefreshChallengeButton() { ButtonChallengeFriend->Node().SetActive(CanChallenge()); }

void UIGameOver::OnChallengeFriend() {
    // Opening the popup answers the notice that FillDistance puts up for a new best.
    ChallengeNotification->SetActive(false);
    UIPopupContainer::Instance()->PopupChallengeFriend->ShowChallenge();
}

// ---- leaving ----

void UIGameOver::Quit() {
    UIGameplayTransition& transition = *UIController::Instance()->UIGameplayTransition;
    // A visible transition means that leaving is already under way, so a second press does not
    // cause a second Leave.
    if (!transition.IsVisible()) transition.Show([this] { Leave(); });
}

void UIGameOver::Leave() {
    // Read before ReturnToMainMenu, since the answer depends on the theme of the level being left.
    bool wasTutorial = IsTutorialLevel();
    LevelManager::Instance()->ReturnToMainMenu();
    Hide();
    // Lets the local result of the next run fill the window again.
    _hasBackendResults = false;
    PopupBase* tutorialLevels = UIPopupContainer::Instance()->PopupTutorialLevels.Get();
    // An ordinary run ends at the menu; a tutorial goes on to the popup with its levels, if there
    // is one.
    if (!wasTutorial || !tutorialLevels) return;
    UIController::Instance()->MainMenu.Get()->Show();  // first: what is shown last gets the back key
    tutorialLevels->Show();
}
