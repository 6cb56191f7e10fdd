/*
 * Lets a watchdog look at the running game once a frame and asks whether it is still content. It
 * must notice a screen that waits too long, a wallet that differs from the backend's, and faults.
 */
#include "app/soak/Watchdog.h"

#include "backend/user/Currencies.h"
#include "screens/UIController.h"
#include "services/StandIn.h"
#include "support/StartedGame.h"

class WatchdogTest : public StartedGame {
protected:
    // Each call has a new watchdog, so nothing seen in an earlier call counts. Seconds are frames
    // of 1/60.
    bool IsContentFor(int seconds, bool areServicesWell = true) {
        Watchdog watchdog;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            watchdog.Look(areServicesWell);
            Frames(1);
        }
        return watchdog.IsContent();
    }
};

TEST_F(WatchdogTest, BarksAtAGameThatIsStuckOrWrong) {
    Boot();
    EXPECT_TRUE(IsContentFor(70));

    UIController::Instance()->UIWaitForServer->Show();
    // A wait of 55 seconds is still accepted and one of 70 is not, though 70 seconds of a healthy
    // game are.
    EXPECT_TRUE(IsContentFor(55));
    EXPECT_FALSE(IsContentFor(70));
    UIController::Instance()->UIWaitForServer->Hide();

    const int rez = Currencies::Rez();
    Currencies::UpdateCurrency(CurrencyType::Rez, rez + 1, CurrencyUpdateReason::Cheats);
    EXPECT_FALSE(IsContentFor(40));
    Currencies::UpdateCurrency(CurrencyType::Rez, rez, CurrencyUpdateReason::Cheats);
}

TEST_F(WatchdogTest, ForgivesFailuresWhileServicesAreUpset) {
    auto later = [](auto log) { StandIn::Later(0, log); };
    // A logged error is excused while services are unwell; an exception is not.
    later([] { Log::Error("no friends today"); });
    EXPECT_TRUE(IsContentFor(1, false));
    later([] { throw std::runtime_error("a fault of the game itself"); });
    EXPECT_FALSE(IsContentFor(1, false));
}
