/*
 * Shows what the run has gained so far and handles giving it up. On show, a normal run fills three
 * panels from the run's result and the checkpoint performance: fan chest, medals and level chest.
 * A replay hides those panels and skips the reading altogether. Quitting goes through a
 * confirmation, and only its answer ends the run and picks the next screen.
 */
#include "screens/main/run/UIPause.h"

#include "backend/user/UserManager.h"
#include "level/run/CheckpointManager.h"
#include "level/run/LevelManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/objectives/PopupDailyObjectives.h"
#include "screens/main/run/FoundChest.h"
#include "screens/Share.h"
#include "simulation/run/GameModeManager.h"
#include "tutorial/TutorialManager.h"

COMPONENT(UIPause, UIWindow, ButtonQuit, ButtonObjectives, PanelProgressDetails, PanelFanChest, LabelFanProgress,
          LabelFanProgressGain, SliderFanProgress, SliderFanProgressGain, MedalBronze, MedalSilver, MedalGold,
          LabelMedalEmpty, LabelMedalBronze, LabelMedalSilver, LabelMedalGold, PanelChest, ChestEmpty, ChestAcquired,
          LabelChestAcquired, BubbleChestAcquired, Resume, ShowDailyObjectives, ShowSettings, Quit)

bool UIPause::MayGiveUp() {
    // Without a user manager there is no lesson to wait for, so giving up is allowed.
    return !UserManager::Instance() || TutorialBase::IsDone(Data::Tutorial::TutorialSection::Game1);
}

void UIPause::OnShow() {
    bool isReplay = LevelManager::Instance()->IsReplayMode();
    PanelProgressDetails->SetActive(!isReplay);
    if (!isReplay) UpdateProgress();
    ButtonQuit->SetActive(MayGiveUp());
    ButtonObjectives->SetActive(false);
}

void UIPause::UpdateProgress() {
    const GameResult& result = *GameModeManager::ModeOfRun()->Result;
    UpdateFanChest(result);
    UpdateMedals();
    UpdateChest(result);
}

void UIPause::UpdateFanChest(const GameResult& result) {
    const LootBoxManager* chests = LootBoxManager::Instance();
    PanelFanChest->SetActive(chests && !chests->FanChests().empty());
    // The chest is read from the front of the map below, which needs the map to exist and hold an
    // entry.
    if (!PanelFanChest->IsActiveSelf()) return;

    // The statistic has no entry until something was counted, and a missing one is taken as a gain
    // of 0.
    const double* fansHit = result.Stats.Find(int(Data::Statistic::Stat::FansHit));
    int gain = fansHit ? int(*fansHit) : 0;
    // The stored progress doesn't hold this run's gain yet, so the label and the second slider add
    // it.
    int progress = chests->FanChests().begin()->second->Progress;
    float total = LootBoxManager::Config().FanChestTotal;
    LabelFanProgress->SetText(fmt::format("{}/<size=80%>{}", progress + gain, int(total)));
    LabelFanProgressGain->SetText(gain >= 1 ? fmt::format("+{}", gain) : "");
    // With 40 stored, a gain of 30 and a total of 100, the sliders stand at 0.4 and 0.7. The
    // longer one is then moved to first among the siblings, so that it lies behind and only its
    // extra length shows. With 80 stored the sum is 110, and the other slider goes behind instead.
    SliderFanProgress->SetValue(SafeShare(float(progress), total));
    SliderFanProgressGain->SetValue(SafeShare(float(progress + gain), total));
    // A chest that this run fills is of one colour.
    (total > float(progress + gain) ? SliderFanProgressGain : SliderFanProgress)->Node().MoveToFirst();
}

void UIPause::UpdateMedals() {
    using enum Data::Level::CheckpointGrade;
    // Returns the count as well, so that the sum over the three grades can decide whether the
    // empty label is shown.
    auto show = [](Data::Level::CheckpointGrade grade, SceneObject& medal, RichTextLabel& label) {
        int count = GameResult::GetMedalCount(CheckpointManager::Instance()->CheckpointPerformance(), grade);
        medal.SetActive(count > 0);
        label.SetText(std::to_string(count));
        return count;
    };
    int total = show(Bronze, *MedalBronze, *LabelMedalBronze);
    total += show(Silver, *MedalSilver, *LabelMedalSilver);
    total += show(Gold, *MedalGold, *LabelMedalGold);
    LabelMedalEmpty->Node().SetActive(total == 0);
}

void UIPause::UpdateChest(const GameResult& result) {
    const LevelManager& levels = *LevelManager::Instance();
    const LootBoxManager* chests = LootBoxManager::Instance();
    // The null test has to come first, as the later conditions call into the manager.
    bool hasChest = chests && chests->IsFeatureActive() && levels.PlayMode == LevelManager::PlayModes::Normal &&
                    chests->HasMissionsForLevel(levels.CurrentLevelGUID());
    PanelChest->SetActive(hasChest);
    if (!hasChest) return;

    // One result drives all three objects, so the empty chest never shows together with the found
    // one.
    bool isFound = ShowFoundChest(result, *ChestAcquired, *LabelChestAcquired);
    ChestEmpty->SetActive(!isFound);
    ChestAcquired->Node().SetActive(isFound);
    BubbleChestAcquired->SetActive(isFound);
}

void UIPause::ShowDailyObjectives() {
    PopupDailyObjectives& objectives = *UIPopupContainer::Instance()->PopupDailyObjectives;
    // Set before Show, so that the popup already finds it when it opens.
    objectives.BlockRefreshObjectives = true;
    objectives.Show();
}

void UIPause::ShowSettings() {
    if (PopupBase* settings = UIPopupContainer::Instance()->PopupSettings.Get()) settings->Show();
}

void UIPause::Quit() {
    bool isReplay = LevelManager::Instance()->IsReplayMode();
    std::string question = TranslationSystem::Instance().GetString(isReplay ? "UIPause_StopReplay" : "UIPause_GiveUp");
    UIPopupContainer::Instance()->PopupConfirmation->Show(question, [this] { ConfirmQuit(); });
}

// The window closes first, then a running game tutorial is ended, then the run itself. The next
// screen comes last, once the run is over: the main menu after a replay, the game over menu
// otherwise.
void UIPause::ConfirmQuit() {
    Hide();
    TutorialManager* tutorials = TutorialManager::Instance();
    if (tutorials && tutorials->GameTutorial.IsActive) tutorials->EndGameTutorial();
    LevelManager& levels = *LevelManager::Instance();
    levels.EndGame(LevelManager::FinishReasons::Quit);
    if (levels.IsReplayMode())
        levels.ReturnToMainMenu();
    else
        UIController::Instance()->GameOverMenu.Get()->Show();
}
