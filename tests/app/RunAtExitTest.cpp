#include "app/RunAtExit.h"

#include "backend/user/Currencies.h"
#include "devtools/autopilot/LevelTrial.h"
#include "level/run/LevelManager.h"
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
