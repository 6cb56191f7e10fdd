/*
 * Opens runs and checks what the screen and the speakers make of them: flying orbs, the lifetime
 * bar, warnings, the fuse and the results. Start sets up the level, and tests that need a moving
 * ball wait until it is no longer paused. They then change the ball, the camera or the run's
 * result directly instead of playing for it, and let frames pass so that the screen can follow.
 * The results screen is filled from Result() when it is shown or refreshed, so values have to be
 * set before that call.
 */
#include "hazards/sounds/SoundPlayers.h"
#include "level/run/CheckpointManager.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/audio/SoundManager.h"
#include "screens/main/run/UIClockTime.h"
#include "screens/main/run/UIControlsButtons.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/main/run/UILifetime.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/input/InputWheel.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/powerups/UICollectedTimeOrb.h"
#include "simulation/run/GameCamera.h"
#include "support/Allocations.h"
#include "support/InLevel.h"

namespace {
class RunScreensTest : public InLevel {
protected:
    static UIGameOver& Results() { return *UIController::Instance()->GameOverMenu; }
    static bool IsPauseShown() { return UIController::Instance()->PauseMenu.Get()->IsVisible(); }
    // Empty as long as no tile has been spawned, otherwise the text of the first one.
    static std::string ValueOf(const UIRewardedItemsSpawner& tiles) {
        return tiles.Items().empty() ? "" : tiles.Items().front()->LabelValue->Text();
    }
    static float UntilStep(ResultAnimationSteps step) {
        return Until([=] { return Results().AnimationStep() == step; });
    }
};
}  // namespace

TEST_F(RunScreensTest, OrbsLandAtTheEndOfTheBarAtAnyZoomAndSpeed) {
    Start();
    Until([] { return !Level::Instance()->IsPaused(); });
    // Takes three tenths of the lifetime away, so the bar ends short of full and the orb has a
    // changed end to find.
    Ball().Lifetime->ChangeLifetime(-0.3f * Ball().Lifetime->MaxLifetime(), ChangeTypes::DamageNeutral, {});
    for (float zoom : {0.7f, 1.f, 1.4f}) {
        GameCamera::Instance()->ZoomAlive = zoom;
        // Set along with ZoomAlive, so that the picture has the new size from the start of the
        // flight: 157.5 for a zoom of 0.7 and 315 for 1.4.
        Camera::Main()->Size = 225 * zoom;
        Loop::Frames(2);
        CurrencyManager::Instance()->CreateFlyingTimeOrbs(1, Ball().Position(), true, false);
        Ref<UICollectedTimeOrb> orb = Scenes::FindAll<UICollectedTimeOrb>().back();
        // A landed orb turns inactive, which ends the wait; its last position is still read below.
        for (int frame = 0; frame < 2 * Second && orb->Node().IsActive(); ++frame) {
            // Renewed in each frame, as the ground would slow the ball and the camera would no
            // longer race along while the orb flies.
            Ball().SoftBody->SetVelocityToAllBodies({700, 0});
            Loop::Frames(1);
        }
        const Rectangle& bar = *Hud().LifetimeGauge->PreviewBar;
        // The right end of the bar in its own coordinates. Measuring there keeps the limit of 45
        // the same whatever the zoom.
        Vector2 end(bar.Local().Max().x, 0);
        EXPECT_LT(glm::distance(bar.Node().ToLocal(orb->Node().Position()), end), 45) << zoom;
    }
}

TEST_F(RunScreensTest, AnOrbOnItsWayDoesNotJumpWhenTheBarOrThePictureDoes) {
    Start();
    Until([] { return !Level::Instance()->IsPaused(); });
    CurrencyManager::Instance()->CreateFlyingTimeOrbs(1, Ball().Position(), true, false);
    const UICollectedTimeOrb& orb = *Scenes::FindAll<UICollectedTimeOrb>().back();
    Loop::Frames(5);
    Vector2 before = orb.Node().Position();
    // Shake and loss come together, in the middle of the flight: one moves the picture, the other
    // the end of the bar that the orb heads for.
    GameCamera::Instance()->Shake(300, 1);
    Ball().Lifetime->ChangeLifetime(-0.5f * Ball().Lifetime->MaxLifetime(), ChangeTypes::DamageNeutral, {});
    Loop::Frames(2);
    EXPECT_LT(glm::distance(orb.Node().Position(), before), 60);
}

TEST_F(RunScreensTest, NoOrbHidesTheBallAndItsRider) {
    Start();
    Until([] { return !Level::Instance()->IsPaused(); });
    CheckpointManager::Instance()->Reached(Ball().Position(), false);
    for (int frame = 0; frame < Second / 2; ++frame, Loop::Frames(1)) {
        // A new orb every fifth frame puts orbs at many stages of their flight on the screen at
        // once.
        if (frame % 5 == 0) CurrencyManager::Instance()->CreateFlyingTimeOrbs(1, Ball().Position(), true, false);
        for (const UICollectedTimeOrb* orb : Scenes::FindAll<UICollectedTimeOrb>()) {
            // The sprite has to be behind the ball just where it could cover it, within 55. The
            // trail stretches out behind its orb and so has to be behind at any distance.
            if (glm::distance(orb->Node().Position(), Ball().Position()) < 55)
                ASSERT_LT(orb->Sprite->Order, Ball().Mesh->Order) << frame;
            ASSERT_LT(orb->Trail->Order, Ball().Mesh->Order) << frame;
        }
    }
}

TEST_F(RunScreensTest, NothingOfTheWorldSoundsOnBehindTheResults) {
    Start();
    Until([] { return !Level::Instance()->IsPaused(); });
    Ball().ActivateEffect(std::make_shared<RuvizazMagnetEffect>(5.f, EffectType::Magnet));
    SceneObject::Create("Wind")->Add<WindZoneSoundPlayer>();
    auto loops = [] {
        auto isLoop = [](AudioSource* source) { return source->Loop && source->IsPlaying(); };
        return std::ranges::count_if(SoundManager::Instance()->Node().GetAllInChildren<AudioSource>(), isLoop);
    };
    Loop::Frames(10);
    // One loop from the magnet and one from the wind, and no third that could hide a missing one.
    EXPECT_EQ(loops(), 2);
    Results().Show();
    Loop::Frames(2);
    EXPECT_EQ(loops(), 0);
}

TEST_F(RunScreensTest, ControlsOfAnySizeSteerWithinTheSameReach) {
    struct {
        int Width, Height;
        // Value is the setting at its two ends, Scale the size it must give: from 0.3 to 0.9 on
        // the squarer screen, from 0.5 to 1.2 on the wide one.
        float Value, Scale;
    } cases[] = {{1024, 768, 0, 0.3f}, {1024, 768, 1, 0.9f}, {1280, 720, 0, 0.5f}, {1280, 720, 1, 1.2f}};
    for (auto [width, height, value, scale] : cases) {
        Start({}, width, height);
        UIControlsButtons& controls = *Scenes::FindFirst<UIControlsButtons>();
        controls.OnUIScaleChanged(value);
        EXPECT_FLOAT_EQ(controls.SweatButtonVisualContainer->Node().LocalScale().x, scale);
        // The wheel's radius with its own scale, divided by the HUD's, gives the reach in HUD
        // units. It has to stay 185 although the buttons are drawn at four different sizes.
        float reach = Hud().Wheel->Radius * Hud().Wheel->Node().Scale().x / Hud().Node().Scale().x;
        EXPECT_NEAR(reach, 185, 0.01f);
    }
}

TEST_F(RunScreensTest, WithoutTheFocusARunWaitsAndKeepsItsMessage) {
    Start();
    Hud().OpenInGameMessage("Hello");
    Application::SetFocus(false);
    Loop::Frames(2);
    // The open message takes precedence: time stands still, but the pause menu holds back until
    // the message is clicked away.
    EXPECT_TRUE(Hud().IsVisible() && !IsPauseShown() && Time::Scale() == 0);
    Hud().OnInGameMessageClick();
    Loop::Frames(2);
    EXPECT_TRUE(!Hud().IsVisible() && IsPauseShown() && Time::Scale() == 0);
    // The focus belongs to the application and not to the run, so it is given back.
    Application::SetFocus(true);
}

TEST_F(RunScreensTest, TheWarningComesFarBehindTheFarthestPointAndGoesOnceHeHasTurned) {
    Start();
    Until([] { return !Level::Instance()->IsPaused(); });
    // Holds a speed for a while and tells whether the warning is up at the end.
    auto roll = [](float speed, float seconds) {
        for (int frame = 0; frame < int(seconds * Second); ++frame, Loop::Frames(1))
            Ball().SoftBody->SetVelocityToAllBodies({speed, 0});
        return Hud().WrongWayWarning->IsActive();
    };
    // Speed times time gives the way: 800 forward, then 75 back, which is too little, then 200
    // more, which makes 275. Of the way forward again, 30 does not yet end the warning, but 70
    // does.
    EXPECT_FALSE(roll(400, 2));
    EXPECT_FALSE(roll(-30, 2.5f)) << "not far enough";
    EXPECT_TRUE(roll(-200, 1));
    EXPECT_TRUE(roll(100, 0.3f));
    EXPECT_FALSE(roll(100, 0.4f));
}

TEST_F(RunScreensTest, TheFuseTicksThroughItsLastTenSecondsAlsoAfterAPauseAndBurstsOnce) {
    Start();
    std::shared_ptr<LevelData> level = LevelTrial::FindLevel("Kettle Hills");
    level->Mode = Data::Event::Mode::Timed;
    LevelManager::Instance()->TryOut(level);
    // The cast holds because the level has just been started as a timed one. With 12 seconds in
    // all, the last ten begin at 2, where the ticking is expected.
    static_cast<DistanceMode*>(UIInGame::Mode())->RaceTotalDuration = 12;
    const UIClockTime& clock = *Hud().ClockTime;
    auto isTicking = [] { return SoundManager::Instance()->IsPlaying("SFX/Game/TimedEvent_ClockTicking"); };
    auto pause = [&] {
        Press("key", "Escape");
        EXPECT_FALSE(isTicking());
        Loop::Frames(Second / 2);
        Press("key", "Return");
        Loop::Frames(1);
    };

    Until(isTicking);
    EXPECT_NEAR(Result().GameTime, 2, 0.05f);
    pause();
    EXPECT_TRUE(isTicking());
    Until([&] { return clock.EndClockAnimation->IsPlaying(); });
    EXPECT_FALSE(isTicking() || clock.Spark->Node().IsActive());
    Loop::Frames(Second);
    // A pause after the burst must bring back neither the ticking nor the animation.
    pause();
    EXPECT_FALSE(isTicking() || clock.EndClockAnimation->IsPlaying());
}

TEST_F(RunScreensTest, TheHudOfARunAtRestTakesNoMemory) {
    Start();
    Loop::Frames(6 * Second);
    // Collected before the count is taken, since building the list takes memory itself.
    std::vector<Component*> parts = Hud().Node().GetAllInChildren<Component>();
    int64_t before = CountAllocations();
    for (int frame = 0; frame < Second; ++frame)
        for (Component* part : parts) part->OnFrame();
    EXPECT_EQ(CountAllocations(), before);
}

TEST_F(RunScreensTest, TheResultsCountDistanceThenMedalsAndStartOverOnlyForAnotherDistance) {
    using enum Data::Level::CheckpointGrade;
    using enum ResultAnimationSteps;
    Start();
    Result().CheckpointPerformances = {Gold, Bronze, Silver, Bronze};
    // A hundred units make a metre: 5000 reads "50.00m", and the 20'000.5 of the reply "200.00m".
    Result().Distance = 5000;
    Result().GameTime = 7;
    Results().Show();
    EXPECT_EQ(Results().LabelTime->Text(), "07.000s") << "before any reply";
    UntilStep(Medals);
    EXPECT_EQ(Results().LabelDistance->Text(), "50.00m");

    Result().Distance = 20'000.5f;
    Result().RuvizazCollected = 100;
    Results().RefreshResultInfo(true);
    // Another distance sends the animation back from the medals to its counting step.
    EXPECT_EQ(Results().AnimationStep(), Distance);
    EXPECT_NEAR(Until([] { return Results().LabelDistance->Text() == "200.00m"; }), 1.5f, 0.05f);
    UntilStep(Medals);
    // Of the 100 collected, the medals account for 80, so 20 stand here until they have been
    // counted.
    EXPECT_EQ(ValueOf(*Results().TotalRuvizazRewards), "20");

    // Notes each change of the medals' sum. The steps of 10, 10, 20 and 40 fit two bronzes, a
    // silver and a gold, counted from the least to the best and not in the order of the run.
    std::vector<std::string> shares{""};
    for (; Results().AnimationStep() == Medals; Loop::Frames(1))
        if (std::string share = ValueOf(*Results().MedalRuvizazRewards); share != shares.back())
            shares.push_back(share);
    EXPECT_EQ(shares, (std::vector<std::string>{"", "10", "20", "40", "80"}));
    UntilStep(Done);
    EXPECT_EQ(ValueOf(*Results().TotalRuvizazRewards), "100");

    // The same distance again must leave the finished animation alone.
    Results().RefreshResultInfo(true);
    EXPECT_EQ(Results().AnimationStep(), Done) << "a second reply";
}

TEST_F(RunScreensTest, WhatFilledTheResultsOfOneRunDoesNotHoldThoseOfTheNext) {
    Start();
    Result().GameTime = 11;
    Results().RefreshResultInfo(true);
    LevelManager::Instance()->TryOut(LevelTrial::FindLevel("Kettle Hills"));
    // Result() is asked again after TryOut, so this is the result of the new run.
    Result().GameTime = 22;
    Results().RefreshResultInfo(true);
    EXPECT_EQ(Results().LabelTime->Text(), "22.000s");
}

TEST_F(RunScreensTest, OnlyABetterRankIsCheered) {
    Start();
    // The new rank is 5 and a smaller one is better: coming from 8 is a rise, from 3 a fall. A 0
    // stands for no rank so far, so any rank is a rise.
    for (auto [before, isCheered] : {std::pair(8, true), {3, false}, {0, true}}) {
        // Emptied first, or the cheer of an earlier round would still stand there.
        Results().LabelRankSection->SetText("");
        Results().PresetRank(before);
        Results().SetNewBestRank(5);
        EXPECT_EQ(Results().LabelRankSection->Text(), isCheered ? "Rank up!" : "") << before;
    }
}
