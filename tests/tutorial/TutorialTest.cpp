/*
 * Plays the tutorials in the running game: the tests boot a player, feed taps and keys, and wait
 * until a line, a screen or a run appears. Most of what they check is the text on screen, the
 * state of the dialogue and tutorial managers, and the user's record. A lesson or hint is first
 * taken out of the record where a test wants it told again. Nearly every step takes frames to
 * show, so checks follow a wait, and the order of waits and presses matters.
 */
#include <gmock/gmock.h>

#include "backend/request/UserRequests.h"
#include "devtools/autopilot/Autopilot.h"
#include "devtools/autopilot/LevelTrial.h"
#include "foundation/FlagExtensions.h"
#include "level/run/Level.h"
#include "metagame/Meta.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/UIFanChest.h"
#include "screens/store/chests/UIFanChestItem.h"
#include "services/StandIn.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"
#include "tutorial/Pupil.h"
#include "tutorial/dialogue/UIMenuDialogue.h"

namespace {

using Data::Statistic::Stat;

class Lessons : public Pupil {
protected:
    static Vazi& Ball() { return *GameManager::Instance()->Vazi(); }
    static bool AreResultsShown() { return UIController::Instance()->GameOverMenu->IsVisible(); }
    // Looks for the translated line anywhere in the label, so other text around it does no harm.
    static bool IsSaid(const std::string& key) {
        return TextOf("LabelSubtitle").find(Meta::Translate(key)) != std::string::npos;
    }
    static void RunDry() { Ball().Lifetime->ChangeLifetime(-1000, ChangeTypes::NeutralDecrease, LevelObjectType{}); }
    // The entry leaves the record before the reset, and tests call this before they start the run.
    static void ForgetHint(Stat stat) {
        std::erase(Record().Tutorials.CompletedStatTutorials, int(stat));
        Tutorials().OnTrueReset();
    }

    // Waits for the game time to move as well, since being in play alone does not show that the
    // run's clock has started.
    void StartRun(const std::string& level) {
        LevelManager::Instance()->StartGame(LevelTrial::FindLevel(level)->GUID);
        ASSERT_TRUE(Until([] { return IsInPlay() && GameModeManager::CurrentResult()->GameTime > 0; }));
    }

    // As far as the line that offers to open the first chest.
    void StartFirstChest() {
        Boot(Player::Pupil);
        Record().DisplayName = "Wobbler7";
        // Booting leads into the first flight by itself. The taps after flights 1 and 2 start the
        // next one, and after the third the menu has its say instead.
        for (int flight = 1; flight <= 3; ++flight) {
            ASSERT_TRUE(Until([] { return IsInPlay() && GameModeManager::CurrentResult()->GameTime > 0; }));
            Tutorials().SkipGameTutorial();
            LeaveResults();
            if (flight < 3) Tap("PopupTutorialLevels/TutorialHighlight");
        }
        HearOut();
        Tap("LootBoxMenu/TutorialHighlight");
        Tap("TutorialHighlightUnlock");
        ASSERT_TRUE(Until([] { return !Speech().IsMenuDialogueCompleted(); }));
        Wait(1);
    }

    // Waits for the dialogue to begin before waiting for its end. Without the first wait, the
    // silence beforehand would pass for a finished dialogue. Escape is pressed only while the
    // cursor flashes, and as often as it takes.
    void HearOut() {
        ASSERT_TRUE(Until([] { return !Speech().IsMenuDialogueCompleted(); }));
        ASSERT_TRUE(Until([this] {
            if (IsShown("FlashingCursor")) Press("Escape");
            return Speech().IsMenuDialogueCompleted();
        }));
        Wait(1);
    }

    // Closes the message about time as soon as it may.
    bool PlayUntil(const std::function<bool()>& condition, float mostSeconds = 60) {
        // The message is closed before the condition is asked, so the answer already reflects the
        // press.
        auto goOn = [&] {
            if (IsShown("InGameMessage")) Press("X");
            return condition();
        };
        return Until(goOn, mostSeconds);
    }
};

TEST_F(Lessons, ALevelThatWasNeverWonBeginsAnewAndOneThatWasCanBeLost) {
    Boot(Player::Pupil);
    // Holding the first result keeps its memory in use, so a later result cannot get the same
    // address and the comparison of pointers below stays meaningful.
    const std::shared_ptr<GameResult> first = GameModeManager::ModeOfRun()->Result;
    Wait(2);
    RunDry();
    // Stops at whichever comes first, the results or a new run; the next line tells which it was.
    ASSERT_TRUE(PlayUntil([&] { return AreResultsShown() || GameModeManager::CurrentResult() != first.get(); }));
    ASSERT_FALSE(AreResultsShown());
    EXPECT_TRUE(IsInPlay());

    Wait(2);
    EXPECT_TRUE(IsSaid("TutorialGame_CatchOrb_L"));
    EXPECT_LT(Ball().Lifetime->Current(), Ball().Lifetime->MaxLifetime());
    Autopilot& pilot = Autopilot::Engage(*Pilot::Find("poor"));
    ASSERT_TRUE(PlayUntil(AreResultsShown, 120));
    // The pilot goes before the level is played again, so that the second run is ended by RunDry
    // and not by its flying.
    Destroy(&pilot.Node());
    LeaveResults();
    // Compares the whole set and not one flag, so any further lesson marked as done would fail
    // here too.
    EXPECT_EQ(Record().Tutorials.CompletedTutorials, Section::Game1);

    Tap("PopupTutorialLevels/ButtonPlay");
    ASSERT_TRUE(Until([] { return IsSaid("TutorialGame_Intro1_T"); }));
    // The same drain as at the start of the test, but now the first lesson is in the record, and
    // the run ends in results instead of a new beginning.
    RunDry();
    EXPECT_TRUE(PlayUntil(AreResultsShown));
}

TEST_F(Lessons, TheFirstLevelOutlastsItsLinesAtTopSpeed) {
    Boot(Player::Pupil);
    Autopilot::Engage(*Pilot::Find("good"));
    // The late line must be heard first, because a silence earlier in the level could also count
    // as completed dialogue.
    ASSERT_TRUE(PlayUntil([] { return IsSaid("TutorialGame_Sweat12_L"); }));
    ASSERT_TRUE(PlayUntil([] { return Speech().IsGameDialogueCompleted(); }));
    EXPECT_TRUE(IsInPlay());
}

TEST_F(Lessons, TheThirdLevelSpeaksOfItsChestUntilThatIsHome) {
    StartFirstChest();
    // StartFirstChest stops in the middle of a menu dialogue, which has to be out of the way
    // before the level starts.
    Tutorials().SkipCurrentMenuTutorials();
    LevelManager::Instance()->StartTutorial(Tutorials().GameTutorial.TutorialLevels().at(Section::Game3));
    ASSERT_TRUE(Until([] { return IsInPlay() && GameModeManager::CurrentResult()->GameTime > 0; }));
    // This wait is meant to run out: three seconds without any game dialogue are the success.
    EXPECT_FALSE(Until([] { return !Speech().IsGameDialogueCompleted(); }, 3));
}

TEST_F(Lessons, LunsasGiftLeavesAnotherRewardInTheWallet) {
    StartFirstChest();
    // Taken after the first chest's lessons, so that only what comes from here on is counted.
    const int before = Currencies::Rez();
    for (const char* way : {"Header/ButtonSettings", "PopupSettings/ButtonLink", "PopupLinkSettings/ButtonFacebook"}) {
        Tap(way);
        Wait(1);
    }
    ASSERT_TRUE(Until([] { return IsShown("PopupMessage"); }));
    // The popups are closed in the reverse of the order in which they opened, each with as many
    // presses as it needs.
    for (const char* popup : {"PopupMessage", "PopupLinkSettings", "PopupSettings"})
        while (IsShown(popup)) Press("Escape");
    HearOut();
    // Both amounts must arrive. If the link gave 20 and the tutorial 30, a wallet of 100 would
    // have to hold 150.
    EXPECT_EQ(Currencies::Rez(), before + Meta::Config().Player.LinkReward + Meta::Config().Tutorial.FreeRezAmount);
}

TEST_F(Lessons, AChestThatBecameReadyMeanwhileCostsNothing) {
    StartFirstChest();
    // The time passes while the game is not running, so the chest is found ready at the next boot.
    Kill();
    Skip(3600);
    Boot(Player::Pupil);
    Record().DisplayName = "Wobbler7";
    const int before = Currencies::Rez();
    ASSERT_TRUE(Until([] { return IsShown("LootBoxMenu/TutorialHighlight"); }));
    // The highlight is there without a spoken offer, and a single tap on it has to lead to the
    // rewards.
    EXPECT_TRUE(Speech().IsMenuDialogueCompleted());
    Tap("LootBoxMenu/TutorialHighlight");
    ASSERT_TRUE(Until([] { return IsShown("PopupOpenRewards"); }));
    EXPECT_EQ(Currencies::Rez(), before);
}

TEST_F(Lessons, QuittingTheFirstRunGivesTheMenuBack) {
    Boot(Player::Pupil);
    Tutorials().SkipAllGameTutorial();
    TutorialBase::MarkDone(Section::MenuB);
    Record().DisplayName = "Wobbler7";
    LeaveResults();
    ASSERT_TRUE(Until([] { return IsShown("TutorialHighlightButtonPlay"); }));
    // While the play button is highlighted the events button is hidden. This makes its return
    // after the run, checked below, mean something.
    EXPECT_FALSE(IsShown("ButtonEvents"));
    Wait(1);
    Tap("LevelsMenu/ButtonPlay");
    ASSERT_TRUE(Until(IsInPlay));

    Wait(1);
    Tap("PauseButton");
    Tap("PauseMenu/ButtonQuit");
    Tap("PopupConfirmation/OkButton");
    LeaveResults();
    for (const char* button : {"ButtonEvents", "ButtonFriends", "ButtonDailyObjectives"})
        EXPECT_TRUE(IsShown(button)) << button;
    EXPECT_FALSE(Tutorials().IsMenuTutorialPlaying());
}

TEST_F(Lessons, SubtitlesTakeTurnsAndABlockedOneNeverComes) {
    Boot();
    StartRun("Kettle Hills");
    const std::vector<std::string> keys = {"TutorialGame_Orb1_T", "TutorialGame_Orb2_L", "TutorialGame_Sweat4_T"};
    // All three are accepted at once although only one can be read at a time; the loop below finds
    // them in this order.
    for (const std::string& key : keys) EXPECT_TRUE(Speech().ShowInGameDialogue(TalkingPerson::Torvek, key));
    Speech().BlockNewInGameDialogue = true;
    EXPECT_FALSE(Speech().ShowInGameDialogue(TalkingPerson::Lunsa, "TutorialGame_Sweat5_L"));
    Speech().BlockNewInGameDialogue = false;

    // Stops the drain on the ball, as the waits below may add up to 3 × (8 + 1.5) + 8 = 36.5
    // seconds.
    Ball().CurrentLifetimeDepletionRate = 0;
    for (const std::string& key : keys) {
        ASSERT_TRUE(Until([&] { return IsSaid(key); }, 8)) << key;
        Wait(1.5f);
        EXPECT_TRUE(IsSaid(key)) << "time to read it";
    }
    ASSERT_TRUE(Until([&] { return !IsSaid(keys.back()); }, 8));
    // Nothing is left after the third line, so the blocked one was not kept for later.
    EXPECT_TRUE(Speech().IsGameDialogueCompleted());
}

TEST_F(Lessons, ABubbleTakesOneTapToFillAndOneToGoOn) {
    using enum MenuDialogue::SpeakerPosition;
    Boot();
    // Name, number and speaker make up the key: "Level2Reached", 1 and Torvek give
    // "TutorialMenu_Level2Reached1_T".
    Speech().ShowMenuDialogue(TalkingPerson::Torvek, "Level2Reached", 1, Left, false);
    Speech().ShowMenuDialogue(TalkingPerson::Torvek, "Level2Reached", 2, Left, false);
    Speech().ShowMenuDialogue(TalkingPerson::Lunsa, "Level2Reached", 3, Right, true);
    UIMenuDialogue& window = *UIController::Instance()->UIMenuDialogue;
    auto speaker = [&] { return window.GetExistingDialogueItem(Speech().GetNextMenuDialogue()); };
    auto line = [] { return Speech().GetNextMenuDialogue()->Message; };
    Wait(0.6f);
    const UIMenuDialogueItem* torvek = speaker();

    // The first tap leaves the same line in place, and only the second moves to the next.
    Tap("UIMenuDialogue/LabelMessage");
    EXPECT_EQ(line(), "TutorialMenu_Level2Reached1_T");
    Tap("UIMenuDialogue/LabelMessage");
    Frames(1);
    EXPECT_EQ(line(), "TutorialMenu_Level2Reached2_T");
    // Two lines in a row by one speaker share one item, and its bubble does not open anew between
    // them.
    EXPECT_EQ(speaker(), torvek);
    EXPECT_FALSE(torvek->AnimationBubble->IsPlaying());

    for (int press = 0; press < 2; ++press) Press("Escape");
    EXPECT_EQ(line(), "TutorialMenu_Level2Reached3_L");
    EXPECT_TRUE(torvek->IsVisible() && torvek->IsBubbleClosed());
    for (int press = 0; press < 2; ++press) Press("Escape");
    EXPECT_TRUE(window.IsVisible()) << "while they slide away";
    Wait(1);
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Lessons, WhatTheMenuWasSayingWaitsForTheEndOfARun) {
    Boot();
    Speech().ShowMenuDialogue(TalkingPerson::Torvek, "Level2Reached", 1, MenuDialogue::SpeakerPosition::Left, false);
    const auto line = Speech().GetNextMenuDialogue();
    ASSERT_TRUE(Until([] { return IsShown("UIMenuDialogue/LabelMessage"); }));
    StartRun("Kettle Hills");
    EXPECT_FALSE(IsShown("UIMenuDialogue/LabelMessage"));

    RunDry();
    ASSERT_TRUE(Until(AreResultsShown));
    LeaveResults();
    EXPECT_TRUE(IsShown("UIMenuDialogue/LabelMessage"));
    // It is the same dialogue as before the run, neither dropped nor moved on.
    EXPECT_EQ(Speech().GetNextMenuDialogue(), line);
}

TEST_F(Lessons, AWordAboutAScreenIsSaidThereUntilItIsHeardAndThenNeverAgain) {
    Boot(Player::New);
    Wait(1);  // the menu opens the level screen
    Forget(Section::Friends);
    const UIController& windows = *UIController::Instance();
    auto isSpeaking = [] { return IsShown("UIMenuDialogue/LabelMessage"); };
    // Leaving without hearing the line must not count as having heard it, so the second visit has
    // to bring it again.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_FALSE(isSpeaking());
        windows.FriendsMenu.Get()->Show();
        ASSERT_TRUE(Until(isSpeaking, 2));
        windows.LevelsMenu.Get()->Show();
        Wait(1);
    }
    windows.FriendsMenu.Get()->Show();
    Wait(1);
    for (int press = 0; press < 2; ++press) Press("Escape");
    Wait(1);
    EXPECT_FALSE(Tutorials().IsMenuTutorialPlaying());
    // Asks the backend and not the local record, so the lesson has to have been saved as well.
    const Section learnt = Ask(Backend::Request::User::Load()).ServerData->Tutorials.CompletedTutorials;
    EXPECT_TRUE(HasOneFlag(learnt, Section::Friends));
}

TEST_F(Lessons, TheEventsAreExplainedToWhoCanFlyOne) {
    Boot();
    Forget(Section::Event);
    Record().Level = 4;
    // The case without a ticket comes first, so no tutorial started by this loop is playing when
    // it is refused.
    for (int tickets : {0, 1}) {
        Record().Currencies.DailyTicket = tickets;
        EXPECT_EQ(Tutorials().StartTutorial(Section::Event, false), tickets > 0);
    }
}

TEST_F(Lessons, TheFirstUpgradeLetsHimLookAtTheOtherPageAndPointsTheWayBack) {
    Boot();
    Wait(1);  // the menu opens the level screen
    Forget(Section::EquipmentUpgrade);
    ShowGearThatWasNeverUpgraded();
    HearOut();
    Tap("InventoryMenu/TabLunsa");
    Wait(1);
    EXPECT_TRUE(IsShown("InventoryMenu/LunsaTitle"));
    // The way back is a highlight on the tab of the page that was left.
    Tap("TabTorvek/TutorialHighlight");
    Wait(1);
    EXPECT_TRUE(IsShown("TorvekList/TutorialHighlight") || IsShown("TorvekList/UpgradeTutorialHighlight"));
}

TEST_F(Lessons, AHintWaitsForSilenceAndComesOnce) {
    const std::string hint = "TutorialGame_SlowCloud1_T";
    auto meetCloud = [&] {
        // Raises the statistic directly instead of flying into a cloud, then gives the game three
        // frames to react.
        GameModeManager::CurrentResult()->IncrementStat(Stat::SlowCloudHit, 1);
        Frames(3);
    };
    Boot();
    ForgetHint(Stat::SlowCloudHit);
    StartRun("Kettle Hills");

    // In an event the hint has to stay away; the frame in between lets the change of mode be
    // noticed.
    LevelManager::Instance()->PlayMode = LevelManager::PlayModes::Event;
    Frames(1);
    meetCloud();
    EXPECT_FALSE(IsSaid(hint));
    LevelManager::Instance()->PlayMode = LevelManager::PlayModes::Normal;

    Speech().ShowInGameDialogue(TalkingPerson::Torvek, "TutorialGame_Orb1_T");
    Frames(1);
    meetCloud();
    // Ends on silence or on the hint, and the next line rules out the hint. A cloud met during
    // another line is thus not made up for later; it takes a new one.
    ASSERT_TRUE(Until([&] { return Speech().IsGameDialogueCompleted() || IsSaid(hint); }));
    EXPECT_FALSE(IsSaid(hint));
    meetCloud();
    EXPECT_TRUE(IsSaid(hint));

    Speech().ClearInGameDialogue();
    // Unlike ForgetHint, this leaves the record alone, so the hint stays away although the manager
    // was reset.
    Tutorials().OnTrueReset();  // as at the next start
    meetCloud();
    EXPECT_FALSE(IsSaid(hint));
}

TEST_F(Lessons, TheFirstFallHoldsTheRunWhileTorvekExplains) {
    Boot();
    ForgetHint(Stat::RagdollCreated);
    StartRun("Kettle Hills");
    RunDry();
    ASSERT_TRUE(Until([] { return IsSaid("TutorialGame_LunsaKick1_T"); }));
    EXPECT_TRUE(IsShown("HighlightKick"));
    // While the fall is being explained, other lines are turned away and not queued.
    EXPECT_FALSE(Speech().ShowInGameDialogue(TalkingPerson::Lunsa, "TutorialGame_Orb2_L"));

    ASSERT_TRUE(Until([] { return Speech().IsGameDialogueCompleted(); }));
    // The two checks bracket the moment of release: 2.5 seconds after the last line the value is
    // still above 1000, and one second later it is below.
    Wait(2.5f);
    EXPECT_TRUE(IsInPlay());
    EXPECT_GT(Ball().LastRagdoll->StoppedWaitTimeWithKicks, 1000);
    Wait(1);
    EXPECT_LT(Ball().LastRagdoll->StoppedWaitTimeWithKicks, 1000);
    EXPECT_TRUE(Until(AreResultsShown));
}

TEST_F(Lessons, TheFanChestIsExplainedAlsoWhenALevelUpFails) {
    Boot();
    Forget(Section::FanChest);
    // The request for the level-up fails, and the XP set next is one more than the next level
    // takes, so that a level-up is due.
    StandIn::Set("Backend.User_RequestLevelUp", {.Fail = "unlucky"});
    Record().XP = UserManager::GetNextLevelXP(Record().Level) + 1;
    UIController::Instance()->UIFanChest->FanChestItem->OnOpenLootBox();
    // The play button has to be gone at once, and must be back when the tutorial ends.
    EXPECT_FALSE(IsShown("LevelsMenu/ButtonPlay"));
    ASSERT_TRUE(Until([] { return !Speech().IsMenuDialogueCompleted(); }, 2));
    ASSERT_TRUE(Until(
        [&] {
            Press("Escape");
            return !Tutorials().IsMenuTutorialPlaying();
        },
        5));
    EXPECT_TRUE(IsShown("LevelsMenu/ButtonPlay"));
}

}  // namespace
