/*
 * Runs the scripted lessons of the tutorial levels. FindLevels ties levels to sections, and when a
 * level starts, OnStartLevel has TutorialManager start the tutorial; StartRoutine then picks the
 * script by the level's section. Watchers run beside the script, among them Death, which restarts
 * the level after a failure. Complete, Death and a new level start all go through Reset, which
 * stops the tasks and gives controls, countdown and HUD back, so a script may be cut off at any of
 * its waits.
 */
#include "tutorial/game/GameTutorial.h"

#include "level/run/Level.h"
#include "metagame/Meta.h"
#include "platform/Analytics.h"
#include "presentation/widgets/ButtonExtension.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "screens/UIController.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/dialogue/DialogueManager.h"

RECORD(GameTutorial, void, JoystickWaitTime, JoystickDotRotationSpeed, SweatWaitTime, OrbWaitTime, OrbLastLineWaitTime,
       InGameMessageWaitTime, RagdollAfterMessageWaitTime, RagdollKickWaitTime, NearDeathPercent)

::Vazi& GameTutorial::Vazi() { return *GameManager::Instance()->Vazi(); }
::UIInGame& GameTutorial::UIInGame() { return *UIController::Instance()->InGameMenu; }

void GameTutorial::Say(TalkingPerson speaker, const std::string& text) {
    DialogueManager::Instance()->ShowInGameDialogue(speaker, text);
}

void GameTutorial::Report(const std::string& step) { GameAnalytics::TutorialStep(Section::Game1, step); }

void GameTutorial::Init() {
    Notice<>& onStartLevel = LevelManager::Instance()->OnStartLevel;
    // Init may run more than once; without this each further call would add a handler and start
    // the script twice. It removes whatever else is registered under the manager as well.
    onStartLevel.RemoveAll(TutorialManager::Instance());
    onStartLevel.Add(TutorialManager::Instance(), [this] { OnStartLevel(); });
    StartHints();
    FindLevels();
}

// ---- its levels ----

void GameTutorial::FindLevels() {
    LevelList levels = LevelManager::Instance()->AllLevels();
    std::erase_if(levels, [](const auto& level) { return level->Theme != ThemeManager::ThemeType::Tutorial; });
    std::ranges::sort(levels, {}, &LevelData::Name);
    // Sections go by the order of the names: the first level by name gets LevelSections[0], the
    // second LevelSections[1]. Renaming a level can therefore change its lesson. Levels beyond the
    // last section are left out.
    for (size_t i = 0; i < std::min(levels.size(), std::size(LevelSections)); ++i)
        _tutorialLevels[LevelSections[i]] = levels[i]->GUID;
}

TutorialBase::Section GameTutorial::SectionOf(const std::string& levelGUID) const {
    for (const auto& [section, guid] : _tutorialLevels)
        if (guid == levelGUID) return section;
    return {};
}

TutorialBase::Section GameTutorial::CurrentSection() const {
    const auto& level = Level::Instance()->LevelData;
    return level ? SectionOf(level->GUID) : Section{};
}

bool GameTutorial::CanStart() const { return Level::Instance()->Theme() == ThemeManager::ThemeType::Tutorial; }

// ---- the scripts ----

void GameTutorial::OnStartLevel() {
    if (IsActive) Reset();  // its level was taken away under it
    // Game1 stands for all the game lessons here, as StartRoutine finds the real section from the
    // level.
    if (CanStart()) TutorialManager::Instance()->StartTutorial(Section::Game1, true);
}

Task GameTutorial::StartRoutine() {
    const Section section = CurrentSection();
    GameAnalytics::TutorialStarted(section);
    // Both watchers start before the script, because the awaits below last as long as the lesson
    // does.
    StartAlongside(NearDeath());
    StartAlongside(Death());
    DialogueManager::Instance()->ClearInGameDialogue();
    UIInGame().LabelTime->Node().SetActive(false);

    if (section == Section::Game1) co_await StartFirstGameTutorial();
    if (section == Section::Game2) co_await StartSecondGameTutorial();
    if (section == Section::Game3) co_await StartThirdGameTutorial();
    // However far a script has come, the manager completes it when the results show.
}

Task GameTutorial::StartFirstGameTutorial() {
    GameAnalytics::GameplayTutorialStart();
    LevelCountdown& countdown = Level::Instance()->Countdown;
    countdown.CanShowCountdown = false;  // in time: the level starts it after this first stretch

    // Who has just failed here has heard the beginning.
    const bool isRetry = !HasCompletedTutorial() && User().Stats.AllStats.contains(int(Stat::InGameTime));
    // A first run has no InGameTime stat yet and gets everything. After a failure the stat is
    // there and the lesson is not done, so the script begins at CatchOrb. Once the lesson is done,
    // a replay counts as no retry and gets everything again.
    if (!isRetry) {
        LockControls();
        co_await Intro();
        countdown.CanShowCountdown = true;
        co_await Sweat();
        co_await Joystick();
    }
    co_await CatchOrb();
    // Needed for a retry, which skipped the same line above; after a full beginning it changes
    // nothing.
    countdown.CanShowCountdown = true;
    co_await JoystickAgain();
    co_await SweatAgain();
    // Not awaited: the script ends here while this part goes on by itself.
    StartAlongside(TimeOrb());
}

Task GameTutorial::StartSecondGameTutorial() {
    co_await NextFrame();  // for the countdown to begin
    co_await ToVictory();
}

Task GameTutorial::StartThirdGameTutorial() {
    co_await NextFrame();
    co_await SweatDescription();
}

// ---- the end of a run ----

bool GameTutorial::WillRestart() const {
    const BaseMode* mode = GameModeManager::ModeOfRun();
    // There may be no mode, as when no run is on. A section that is already done is not restarted,
    // so a failed replay ends like another run.
    return IsActive && mode && mode->HasFailed() && !IsDone(CurrentSection());
}

Task GameTutorial::Death() {
    while (!WillRestart()) co_await NextFrame();
    // Comes before the restart, so that the level begins again with no script running and with
    // controls and HUD in their normal state.
    Reset();
    LevelManager::Instance()->TutorialLevelRestart();
}

void GameTutorial::Complete() {
    const BaseMode* mode = GameModeManager::ModeOfRun();
    // Only a run that succeeded marks the lesson as done, but Reset follows in either case.
    if (mode && mode->HasSucceeded()) TutorialBase::Complete();
    Reset();
}

void GameTutorial::Reset() {
    // Everything below is undone without asking how far the script came, since it may have stopped
    // between locking something and releasing it. A script that changes more of the HUD or the
    // level needs its counterpart here.
    IsActive = false;
    StopTasks();
    DialogueManager::Instance()->ClearInGameDialogue();
    Level::Instance()->Countdown.CanShowCountdown = true;
    AllowControls(true);
    ReleaseLifetime();
    ShowSweatFinger(false);
    HideWheelFinger();
    ShowGaugeFilling(false);

    ::UIInGame& hud = UIInGame();
    hud.HighlightWheel->Node().SetActive(false);
    hud.HighlightTorvek->Node().SetActive(false);
    hud.SkipButton->Node().SetActive(false);
    hud.InGameMessage->SetActive(false);
    hud.PauseButton->SetActive(true);
    hud.LabelTime->Node().SetActive(true);
}

void GameTutorial::CompleteTutorial(const std::string& levelGUID) {
    const Section section = SectionOf(levelGUID);
    // Only the last of the three lessons ends the gameplay tutorial for the analytics; its start
    // is reported by the first script.
    if (section == Section::Game3) GameAnalytics::GameplayTutorialEnd();
    MarkDone(section);
}

void GameTutorial::GiveChest() {
    Result()->Distance = 1;
    // Every loot box mission the player has is collected into the result, with no condition on it.
    for (const auto& [id, mission] : User().LootBoxMissions) Result()->CollectLootBox(mission);
}
