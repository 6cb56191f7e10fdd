/*
 * Tests the countdown before a run and what a pause does to it, counted in frames at 60 a second.
 * Covers stands in for the screens, and its flags let a test put a banner or the pause menu over
 * the run. Gravity is on here, so that a ball which is not held shows it by falling.
 */
#include "level/run/BareRoad.h"
#include "support/NoScreens.h"

class LevelCountdownTest : public BareRoad {
protected:
    struct Covers : NoScreens {
        bool IsPaused = false, HasBanner = false;
        bool IsPauseMenuVisible() const override { return IsPaused; }
        bool IsEventBannerVisible() const override { return HasBanner; }
    };

    void SetUp() override {
        // The base class switches off countdown and gravity, so both are set after it and before
        // Start.
        BareRoad::SetUp();
        RunUi::Use(Screens);
        AddRegularPatterns();
        Countdown().CanShowCountdown = true;
        Physics::SetGravity({0, -300});
        Start();
    }
    void TearDown() override {
        RunUi::Use(nullptr);
        BareRoad::TearDown();
    }
    void PauseAndResume() {
        for (bool isPaused : {true, false}) {
            Screens->IsPaused = isPaused;
            // Gives the game time to notice the pause as well as its end.
            Loop::Frames(2);
        }
    }

    std::shared_ptr<Covers> Screens = std::make_shared<Covers>();
};

TEST_F(LevelCountdownTest, HoldsTheBallUntilGo) {
    Screens->HasBanner = true;
    Loop::Frames(100);
    Screens->HasBanner = false;
    // Half a second in, so that the samples fall in the middle of each second: 0.5, 1.5, 2.5 and
    // 3.5. By the fourth the ball has been falling for half a second.
    Loop::Frames(30);
    std::string shown;
    for (int second = 0; second < 4; ++second, Loop::Frames(60)) {
        shown += Countdown().TimeString();
        EXPECT_EQ(Countdown().GoTime(), second == 3);
        EXPECT_EQ(Ball->Position().y < -1, second == 3);
    }
    EXPECT_EQ(shown, "3210");
    EXPECT_FALSE(Countdown().GoTime());
}

TEST_F(LevelCountdownTest, APauseBeginsItAnewOrFreezesTheRunForASecond) {
    // After 1.5 seconds the countdown would stand at 2; the pause takes it back to 3.
    Loop::Frames(90);
    PauseAndResume();
    EXPECT_EQ(Countdown().TimeInt(), 3);

    // More than the 180 frames of the countdown, so the run is under way and a pause now freezes
    // it instead. With the two frames after resuming, 52 have passed at the first check and 64 at
    // the second, on either side of the 60.
    Loop::Frames(200);
    PauseAndResume();
    Loop::Frames(50);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FALSE(Countdown().CanBoost());
    Loop::Frames(12);
    EXPECT_EQ(Time::Scale(), 1);

    PauseAndResume();
    LevelManager::Instance()->ReturnToMainMenu();
    Loop::Frames(2);
    EXPECT_EQ(Time::Scale(), 1);  // or the menu would stand still
}
