// What Torvek says once in a player's life: when he first meets something, and when Lunsa first falls off.
#include "backend/user/UserManager.h"
#include "level/run/LevelManager.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"
#include "tutorial/dialogue/DialogueManager.h"
#include "tutorial/game/GameTutorial.h"

namespace {

constexpr std::pair<Data::Statistic::Stat, const char*> FirstTimeHints[] = {
    {Data::Statistic::Stat::BoostPadUsed, "TutorialGame_Boost1_T"},
    {Data::Statistic::Stat::SlowCloudHit, "TutorialGame_SlowCloud1_T"},
    {Data::Statistic::Stat::WindZoneHit, "TutorialGame_WindZone1_T"},
    {Data::Statistic::Stat::MagnetCollected, "TutorialGame_Magnet1_T"},
    {Data::Statistic::Stat::GhostCollected, "TutorialGame_Ghost1_T"},
    {Data::Statistic::Stat::SweatNovaCollected, "TutorialGame_SweatNova1_T"},
    {Data::Statistic::Stat::ElectricFenceHit, "TutorialGame_ElectricFence1_T"},
};

// The result of the run that is being played, if it is neither an event, a challenge nor a replay.
std::shared_ptr<GameResult> NormalRun() {
    const LevelManager& levels = *LevelManager::Instance();
    if (!levels.InPlay || levels.PlayMode != LevelManager::PlayModes::Normal) return nullptr;
    return GameModeManager::ModeOfRun() ? GameModeManager::ModeOfRun()->Result : nullptr;
}

}  // namespace

void GameTutorial::StartHints() {
    DialogueManager* dialogue = DialogueManager::Instance();
    dialogue->StopTasks();
    dialogue->BlockNewInGameDialogue = false;  // by a coaching that has just been cut short
    for (const auto& [stat, text] : FirstTimeHints)
        dialogue->StartTask(CheckStat(stat, [line = text] { ShowTorvekInGameDialogue(line); }, false));
    dialogue->StartTask(CheckStat(Stat::RagdollCreated, [=, this] { dialogue->StartTask(RagdollTutorial()); }, true));
}

Task GameTutorial::CheckStat(Stat stat, std::function<void()> trigger, bool skipCurrentDialogue) {
    auto isListed = [stat] { return std::ranges::count(User().Tutorials.CompletedStatTutorials, int(stat)) > 0; };
    while (!UserManager::BackendIsAuthenticated()) co_await NextFrame();
    if (isListed()) co_return;

    // A power-up lists itself when it is picked up, and so has its line whoever is speaking.
    while (!isListed()) {
        while (!NormalRun()) co_await NextFrame();
        const std::shared_ptr<GameResult> run = NormalRun();
        const double before = run->Stats[int(stat)];
        while (NormalRun() == run && run->Stats[int(stat)] == before) co_await NextFrame();

        if (NormalRun() != run) {
            if (isListed()) co_return;  // elsewhere: there is nothing left to point at
        } else if (!isListed() && (skipCurrentDialogue || DialogueManager::Instance()->IsGameDialogueCompleted())) {
            User().Tutorials.CompletedStatTutorials.push_back(int(stat));
        }
    }
    trigger();
}

// ---- the first fall ----

Task GameTutorial::RagdollTutorial() {
    if (!Vazi().LastRagdoll) co_return;
    DialogueManager::Instance()->ClearInGameDialogue();
    ShowTorvekInGameDialogue("TutorialGame_LunsaKick1_T");
    DialogueManager::Instance()->StartTask(RagdollWaitTime());
    co_await RagdollKickHighlight();
}

// The run does not end before he has had his say, and the player a moment to try it.
Task GameTutorial::RagdollWaitTime() {
    static constexpr std::array WaitTimes = {&LunsaRagdoll::StoppedWaitTime, &LunsaRagdoll::StoppedWaitTimeWithKicks,
                                             &LunsaRagdoll::GoingBackwardWaitTime,
                                             &LunsaRagdoll::GoingBackwardWaitTimeWithKicks};
    const Ref<LunsaRagdoll> ragdoll = Vazi().LastRagdoll;
    std::array<float, WaitTimes.size()> saved{};
    for (size_t i = 0; i < saved.size(); ++i)
        saved[i] = std::exchange((*ragdoll).*WaitTimes[i], std::numeric_limits<float>::max());

    DialogueManager::Instance()->BlockNewInGameDialogue = true;
    co_await WaitForInGameDialogue([] { return LevelManager::Instance()->InPlay; });
    DialogueManager::Instance()->BlockNewInGameDialogue = false;
    co_await Seconds(RagdollAfterMessageWaitTime);

    for (size_t i = 0; ragdoll && i < saved.size(); ++i) (*ragdoll).*WaitTimes[i] = saved[i];
}

Task GameTutorial::RagdollKickHighlight() {
    const Ref<LunsaRagdoll> ragdoll = Vazi().LastRagdoll;
    SceneObject& highlight = UIInGame().HighlightKick->Node();
    int kicksLeft = ragdoll->KickCountLeft();
    float sinceKick = RagdollKickWaitTime;
    while (ragdoll && ragdoll == Vazi().LastRagdoll && ragdoll->HasKickLeft()) {
        if (std::exchange(kicksLeft, ragdoll->KickCountLeft()) != ragdoll->KickCountLeft()) sinceKick = 0;
        highlight.SetActive(sinceKick >= RagdollKickWaitTime);
        co_await NextFrame();
        sinceKick += Time::Delta();
    }
    highlight.SetActive(false);
}
