/*
 * Checks what settling a run at the program's end does to the player's wallet. One test flies
 * 40000, settles, kills and relaunches the game and must find more Ruvizaz than before. The other
 * settles at ever later moments of a start and asks the backend each time for the daily tickets.
 */
#include "app/RunAtExit.h"

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "devtools/autopilot/LevelTrial.h"
#include "level/run/LevelManager.h"
#include "metagame/events/EventManager.h"
#include "services/StandIn.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/GameResult.h"
#include "support/StartedGame.h"

class RunAtExit : public StartedGame {};

TEST_F(RunAtExit, PaysWhatHasBeenFlown) {
    Boot();
    const int coins = Currencies::Ruvizaz();
    LevelManager::Instance()->StartGame(LevelTrial::FindLevel("Kettle Hills")->GUID);
    ASSERT_TRUE(Until([] { return LevelManager::Instance()->InPlay; }));
    GameModeManager::CurrentResult()->Distance = 40000;
    Wait(60);
    SettleRunAtExit();

    Kill();
    Launch();
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_GT(Currencies::Ruvizaz(), coins);
}

TEST_F(RunAtExit, TakesNoTicketForARunThatWasOnlyStarting) {
    Boot();
    LevelManager& levels = *LevelManager::Instance();
    const int tickets = Currencies::DailyTickets();
    StandIn::Set("Backend.Level_Begin", {.Late = 0.15f});
    bool hasBegun = false;
    // The answer to Level_Begin comes 0.15 s late, so passes of 4, 12, 20 and more frames settle
    // before and after it. The pass that first gets into play ends the loop, and its tickets are
    // checked too.
    for (int frames = 4; !hasBegun; frames += 8) {
        levels.TryStartEvent(EventManager::Instance()->GetCurrentEvents().front()->GUID);
        Frames(frames);
        hasBegun = levels.InPlay;
        SettleRunAtExit();
        Frames(1);
        EXPECT_EQ(Ask(Backend::Request::User::Load()).ServerData->Currencies.DailyTicket, tickets) << frames;
        levels.ReturnToMainMenu();
        levels.IsGameLoading = false;
        Wait(1);
    }
}
