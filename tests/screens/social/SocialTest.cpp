/*
 * Tries friends, challenges and event boards in a started game. SetUp boots a seasoned player and
 * closes the greeting popups; the tests then call the methods of rows and popups, wait for the
 * replies and read the lists again. Rows and challenges made up here go straight to the client,
 * while other tests let the backend answer, fail or serve a second player. Managers and screens
 * are fetched at each use, because a restart within a test replaces the game around them. Rows are
 * looked up anew too, as lists are rebuilt when data comes in.
 */
#include <gmock/gmock.h>

#include "backend/request/EventRequests.h"
#include "backend/user/Currencies.h"
#include "devtools/autopilot/Autopilot.h"
#include "engine/data/Files.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "metagame/Meta.h"
#include "metagame/social/ChallengeManager.h"
#include "metagame/social/FriendManager.h"
#include "screens/UIController.h"
#include "screens/social/events/BoardEntries.h"
#include "screens/social/events/PopupEventRewards.h"
#include "screens/social/events/PopupLeaderboards.h"
#include "screens/social/events/UILeaderboardEntry.h"
#include "screens/social/friends/PopupChallengeFriend.h"
#include "screens/social/friends/PopupFriendSendRequest.h"
#include "screens/social/friends/UIFriends.h"
#include "services/StandIn.h"
#include "services/backend/BackendTest.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/VaziPlaybackPlayer.h"
#include "simulation/run/GameModeManager.h"
#include "support/StartedGame.h"

namespace {

using Data::Challenge::ChallengeState;
using Data::Event::Mode;
using testing::ElementsAre;

class Social : public StartedGame {
protected:
    // In milliseconds, as the challenges' dates are, whereas Skip is given seconds throughout.
    static constexpr int64_t Minute = 60'000, Day = 24 * 60 * Minute;

    void SetUp() override { Start(Player::Seasoned); }
    // Apart from SetUp, so that a test can start the game again as another player after a Kill.
    void Start(Player player) {
        Boot(player);
        ClosePopups();
    }
    void ClosePopups() {
        // Waits before each look, as closing one popup may let the next one in.
        for (Wait(0.5f); Popups().HasVisiblePopup(); Wait(0.5f)) Popups().CloseCurrentPopup();
    }

    static UIFriends& Window() { return *UIController::Instance()->FriendsMenu; }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    static FriendManager& Friends() { return *FriendManager::Instance(); }
    static ChallengeManager& Challenges() { return *ChallengeManager::Instance(); }
    static LevelManager& Levels() { return *LevelManager::Instance(); }
    static EventManager& Events() { return *EventManager::Instance(); }

    static std::vector<FriendEntry*> RowsIn(Component& screen) { return screen.Node().GetAllInChildren<FriendEntry>(); }
    // Null when nobody of this name is listed. Tests rely on that to see that a row is gone, and
    // must be sure of the row before they use it.
    static FriendEntry* RowOf(Component& screen, std::string_view name) {
        return Find(RowsIn(screen), [&](auto* row) { return row->FriendPublicData.DisplayName == name; });
    }
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (FriendEntry* row : RowsIn(Window())) names.push_back(row->FriendPublicData.DisplayName);
        return names;
    }

    // With the player's friend of this name; only the client knows it.
    static ChallengeManager::Challenge Forge(std::string_view name, ChallengeState state, bool isSender) {
        // Takes the friend's ID from his row, so the friends' window has to be filled first. The
        // challenge's ID is made of friend and state: two states of one friend are two challenges,
        // the same state twice would share an ID.
        const std::string id = RowOf(Window(), name)->FriendPublicData.BackendPlayerID, me = Meta::PlayerID();
        return std::make_shared<Data::Challenge::Entry>(
            Data::Challenge::Entry{.ChallengeID = id + NameOf(state),
                                   .FromID = isSender ? me : id,
                                   .ToID = isSender ? id : me,
                                   .ExpireDate = Meta::ServerNow() + 40 * Day,
                                   .State = state});
    }
    // The name serves as the user's ID as well, so a row can be found again by either.
    static EventManager::Rows::value_type BoardRow(const std::string& name, int64_t rank) {
        return {.Rank = rank, .UserId = name, .UserName = name, .Score = 1'000'000, .Level = 3};
    }
    // Turns the request into a plain call by waiting for its reply. Without one, the test is
    // marked as failed and gets an empty board.
    EventManager::Rows BoardOf(const Data::Event::EventData& event) {
        std::optional<EventManager::Rows> board;
        Events().RequestLeaderboard(event, false, [&](const EventManager::Rows& rows) { board = rows; }, {});
        EXPECT_TRUE(Until([&] { return board.has_value(); }));
        return board.value_or(EventManager::Rows());
    }
    // Null until a ghost is really playing, which makes it fit to wait on.
    static Vazi* Ghost() {
        for (VaziPlaybackPlayer* player : Scenes::FindAll<VaziPlaybackPlayer>())
            if (player->IsGhost() && player->IsPlaying()) return player->Get<Vazi>();
        return nullptr;
    }
};

// Spaces around the code and small letters are forgiven, but there must be eight characters, with
// the dash, if there is one, right in the middle. "abc-12345" has eight and fails by its dash.
TEST(FriendCode, IsTakenWithOrWithoutItsDash) {
    for (const char* typed : {"abcd1234", "abcd-1234", " ABCD-1234 "})
        EXPECT_EQ(PopupFriendSendRequest::ReadFriendCode(typed), "ABCD1234");
    for (const char* typed : {"", "abc-12345", "abc-1234", "ABCD12345", "ABCD123", "ABCD-123"})
        EXPECT_EQ(PopupFriendSendRequest::ReadFriendCode(typed), std::nullopt) << typed;
}

TEST_F(Social, WhatWaitsForThePlayerStandsFirstInEveryOrder) {
    Window().Show();
    // An empty reply clears the challenges, so the first order is that of the sorting alone.
    Challenges().UpdateChallengeFromServerResponse({});
    EXPECT_THAT(Names(), ElementsAre("Pip", "Juno", "Bramble", "Mabel", "FigJam"));

    // The declined one is still listed, though the backend has long dropped it.
    Challenges().UpdateChallengeFromServerResponse(
        {Forge("Mabel", ChallengeState::Rejected, false), Forge("Juno", ChallengeState::Pending, true),
         Forge("Mabel", ChallengeState::Pending, false), Forge("FigJam", ChallengeState::Done, true)});
    // A finished challenge comes first, then the one to be answered, then the one sent out. Mabel
    // has a declined one too, listed ahead of her pending one, and the pending one has to decide
    // her place.
    EXPECT_THAT(Names(), ElementsAre("FigJam", "Mabel", "Juno", "Pip", "Bramble"));
    EXPECT_TRUE(RowOf(Window(), "Mabel")->AcceptChallengeButton->IsOn());
    EXPECT_THAT(RowOf(Window(), "Mabel")->ExpireText->Text(), testing::StartsWith("40"));
    Window().ToggleSortDirection();
    // Turning the order round swaps just Pip and Bramble; the three with challenges keep their
    // places.
    EXPECT_THAT(Names(), ElementsAre("FigJam", "Mabel", "Juno", "Bramble", "Pip"));
    Window().ToggleSortType();
    Window().ToggleSortType();
    EXPECT_THAT(Names(), ElementsAre("FigJam", "Mabel", "Juno", "Pip", "Bramble"));
}

TEST_F(Social, NamesShowAsTheyAreAndStayInTheirRows) {
    Window().Show();
    FriendEntry& row = *RowsIn(Window()).front();
    // Names that look like markup or placeholders, very wide ones and several scripts. None
    // contains a space, so each character has to be visible.
    const std::vector<std::string> names = {"<size=90>Big",   "<sprite=1>{0}",  "[Rez]</color>",
                                            "WWWWWWWWWWWWWW", "ЖЩЮЖЩЮЖЩЮЖЩЮЖЩ", "龍鬱龍鬱龍鬱龍鬱龍鬱龍鬱龍鬱",
                                            "하늘을나는공",   "İĞŞçøåßŁő"};
    for (const std::string& name : names) {
        row.SetFriendPublicData({.DisplayName = name});
        Popups().OpenLeaderboard({BoardRow(name, 1)}, Events().GetCurrentEvents().front());
        // Gives both labels time to lay out the new text before their letters are read.
        Frames(2);
        auto* boardRow = Popups().PopupLeaderboards->Node().GetInChildren<UILeaderboardEntry>();
        ASSERT_TRUE(boardRow);
        for (RichTextLabel* label : {row.Name, boardRow->PlayerName}) {
            const Rect place = label->Rectangle().Local();
            size_t shown = 0;
            for (const CharacterLayout& letter : label->Characters()) {
                if (!letter.Visible) continue;
                ++shown;
                // The mean of two opposite corners is the letter's centre, and that has to lie
                // inside the label.
                EXPECT_TRUE(place.Contains((letter.Corners[0] + letter.Corners[2]) / 2.f)) << name;
            }
            // Nothing may be swallowed as a tag or cut off: "<size=90>Big" must show all of its 12
            // characters.
            EXPECT_EQ(shown, Utf16Length(name)) << name;
        }
    }
}

TEST_F(Social, AnAcceptedChallengeStartsThoughTheListIsRebuilt) {
    Window().Show();
    const std::vector<std::string> listed = Names();
    FriendEntry* row = Find(RowsIn(Window()), [](auto* row) { return row->AcceptChallengeButton->IsOn(); });
    ASSERT_TRUE(row);
    row->AcceptChallenge();
    Wait(0.5f);
    // Rebuilds the list while the challenge is still being started. The row that began it may be
    // gone by now, so the pointer is not used again.
    Friends().FriendsUpdated();
    ASSERT_TRUE(Until([] { return Ghost() != nullptr; }));
    EXPECT_FALSE(UIController::Instance()->UIWaitForServer->IsVisible());

    // It sets off from where the player does, along the road.
    Wait(6);
    const Level& level = *Level::Instance();
    // Nobody steers the player here, so a ghost that follows its road must be well ahead after six
    // seconds.
    EXPECT_GT(Ghost()->Position().x, level.Vazi->Position().x + 200);

    Levels().EndGame(LevelManager::FinishReasons::Quit);
    Wait(1);
    Levels().ReturnToMainMenu();
    Wait(1);
    // Each friend is listed once again as before. The order is left open, because the played
    // challenge may have moved its row.
    EXPECT_THAT(Names(), testing::UnorderedElementsAreArray(listed));
}

TEST_F(Social, ARivalsReplayEndsAtTheScoreBesideHisName) {
    for (Mode mode : {Mode::Race, Mode::Timed}) {
        EventManager::Event event;
        for (int days = 0; days < 20 && !event; ++days) {
            // Moves on 25 hours at a time, up to 20 times, until an event of the wanted mode is
            // running.
            Skip(86'400 + 3600);
            Events().UpdateEventsFromServer();
            Wait(0.5f);
            event = Find(Events().GetCurrentEvents(), [&](auto& event) { return event->Mode == mode; });
        }
        ASSERT_TRUE(event);
        // Both at and value throw when there is no row or it cannot be read, so the test stops
        // here instead of replaying nothing.
        const LeaderboardEntry best = LeaderboardEntry::FromRow(BoardOf(*event).at(0)).value();
        ClosePopups();
        Levels().StartEventReplay(*event, best);
        ASSERT_TRUE(Until([] { return Levels().InPlay; }));
        // A copy of the shared pointer, taken during play, keeps the result readable after the run
        // is over.
        const std::shared_ptr<GameResult> result = GameModeManager::ModeOfRun()->Result;
        ASSERT_TRUE(Until([] { return UIController::Instance()->GameOverMenu.Get()->IsVisible(); }, 200));

        // Distances count only on the road, and a race ends only in its gate.
        EXPECT_NEAR(mode == Mode::Race ? result->GameTime : result->Distance, best.Score, best.Score * 0.01);
        UIController::Instance()->GameOverMenu.Get()->Hide();
        Levels().ReturnToMainMenu();
        Wait(1);
    }
}

TEST_F(Social, ABoardHasThePlayerAndTheGuestsWhomItsRowsLeaveOut) {
    Skip(20 * 3600);
    const Data::Event::EventData event = *Events().GetCurrentEvents().front();
    // The rows are not used. Asking for them comes before the wait for the guests' information,
    // which CompleteBoard needs.
    BoardOf(event);
    ASSERT_TRUE(Until([] { return Events().IsGuestEventInfoReady(); }));

    // Rank 0 means the player has none yet, which puts him at the end of the board.
    Events().UpdateEventPlayerInfo(event.GUID, {.Rank = 0}, 100);
    // Two rows go in, out of order. One is a guest already, so two more guests and the player make
    // five, sorted by rank: "a" with 1 in front, "local-pip" with 200 fourth, and the player after
    // him.
    std::vector<LeaderboardEntry> board = CompleteBoard({BoardRow("local-pip", 200), BoardRow("a", 1)}, &event, false);
    ASSERT_EQ(board.size(), 5u);  // of the three guests, one was there
    EXPECT_EQ(board.front().UserId, "a");
    EXPECT_EQ(board[3].UserId, "local-pip");
    EXPECT_EQ(board.back().UserId, Meta::PlayerID());  // without a rank
    EXPECT_EQ(board.back().Level, Meta::Player().Level);

    // With true as the last argument, the rank in the player's row must not be taken over as his
    // rank in the event. With false it is, and the number of players stays as it was.
    CompleteBoard({BoardRow(Meta::PlayerID(), 7)}, &event, true);
    EXPECT_EQ(Events().EventPlayerInfos()[event.GUID].Rank, 0);
    CompleteBoard({BoardRow(Meta::PlayerID(), 7)}, &event, false);
    EXPECT_EQ(Events().EventPlayerInfos()[event.GUID].Rank, 7);
    EXPECT_EQ(Events().EventPlayerInfos()[event.GUID].TotalPlayer, 100);
}

TEST_F(Social, WhatAnEventPaysStaysOpenThoughTheListDoesNotCome) {
    // Makes the request for the rewards' list fail. The error message comes first, and the popup
    // has to be there once the message is closed.
    StandIn::Set("Backend.Rewards_GetBundleDataWithLeaderboardPlayerCount", {.Fail = "no"});
    PopupEventRewards& rewards = *Popups().PopupEventRewards;
    rewards.Show(Events().GetCurrentEvents().front());
    ASSERT_TRUE(Until([] { return Popups().PopupMessage->IsVisible(); }));
    Popups().PopupMessage->Hide();
    EXPECT_TRUE(Until([&] { return rewards.IsVisible(); }, 2));
}

TEST_F(Social, LateRepliesAddNothingToWhatIsShownNow) {
    Skip(20 * 3600);
    PopupChallengeFriend& candidates = *Popups().PopupChallengeFriend;
    candidates.ShowChallenge();
    // Shown twice at once, so two fillings may overlap. The list must still end with one set of
    // rows.
    candidates.ShowChallenge();
    Wait(1);
    EXPECT_EQ(RowsIn(candidates).size(), Friends().Friends().size() + 1);

    const EventManager::Event event = Events().GetCurrentEvents().front();
    const EventManager::Rows everybody = BoardOf(*event);
    PopupLeaderboards& boards = *Popups().PopupLeaderboards;
    auto rowCount = [&] { return boards.Node().GetAllInChildren<UILeaderboardEntry>().size(); };
    Popups().OpenLeaderboard(everybody, event);
    // Changes the filter twice and hides the board at once, so that replies come in while it is
    // closed.
    boards.OnFilterFriends();
    boards.OnFilterAll();
    boards.Hide();
    Wait(1);
    boards.Show();
    Wait(0.5f);
    // A range, but a narrow one: everybody listed twice would give at least a hundred rows.
    EXPECT_THAT(rowCount(), testing::AllOf(testing::Ge(50u), testing::Le(53u)));
    boards.OnFilterFriends();
    // Counted without a wait, so the friends' rows have to stand there as soon as the filter
    // changes.
    EXPECT_THAT(rowCount(), testing::AllOf(testing::Ge(5u), testing::Le(6u)));
}

TEST_F(Social, ARequestThatComesWhileTheOthersAreBeingAnsweredIsListed) {
    Window().OpenReceivedRequest();
    Wait(1);
    PopupBase& requests = *Popups().PopupFriendReceivedRequest.Get();
    for (FriendEntry* row : RowsIn(requests)) row->RejectRequest();
    Wait(1);
    // A second client on the same database, so somebody else can act without another game being
    // started.
    Program other(Files::SharedFolder() + "/backend.db", host::Content::Shipped());
    other.SignUp("latecomer");
    other.Ask("Friend_CreateRequestByCode", {{"friendCode", Meta::Player().FriendCode}});
    Wait(2);
    // The rejected requests are gone and the late one has appeared, though the list was not opened
    // again.
    ASSERT_EQ(RowsIn(requests).size(), 1u);
    EXPECT_EQ(RowsIn(requests)[0]->FriendPublicData.BackendPlayerID, other.Player);
}

TEST_F(Social, TwoProfilesBecomeFriendsAndChallengeEachOther) {
    const std::string first = Files::DataFolder();
    // The game has to end before the folder changes, or it would go on with the other player's
    // data. Start asks for a new player on the way back as well; the friends found there later
    // show that the folder's own player went on.
    auto switchTo = [&](const std::string& folder) {
        Kill();
        Files::SetDataFolder(folder);
        Start(Player::New);
    };
    // The first three seconds pass before the run begins, so the argument is the time of actual
    // flight.
    auto flyAndStop = [&](float seconds) {
        ASSERT_TRUE(Until([] { return Levels().InPlay; }));
        Wait(3 + seconds);
        Levels().EndGame(LevelManager::FinishReasons::Quit);
        Wait(1);
    };
    // Read before the switch, because afterwards Meta::Player() is the other player.
    const std::string code = Meta::Player().FriendCode;

    switchTo(first + "/profiles/second");
    const std::string name = Meta::Player().DisplayName;
    Popups().PopupFriendSendRequest->SendFriendRequest(code);
    Wait(1);
    Tap("PopupFriendSendRequestConfirmation/ConfirmButton");
    Wait(1);

    switchTo(first);
    Window().OpenReceivedRequest();
    Wait(1);
    RowOf(*Popups().PopupFriendReceivedRequest.Get(), name)->AcceptRequest();
    Wait(1);
    Window().CloseReceivedRequest();
    // The pilot flies this run, which is then what the friend is challenged with. He stops after 2
    // seconds against the 10 flown here, so the first player wins.
    Autopilot::Engage(*Pilot::Find("good"), 1);
    Levels().StartGame(Find(Levels().AllLevels(), [](auto& level) { return level->Name == "Kettle Hills"; })->GUID);
    flyAndStop(10);
    Popups().PopupChallengeFriend->ShowChallenge();
    Wait(1);
    RowOf(*Popups().PopupChallengeFriend, name)->ChallengeFriend();
    Wait(1);

    switchTo(first + "/profiles/second");
    Window().Show();
    ASSERT_THAT(Names(), ElementsAre("Marmalade"));
    RowOf(Window(), "Marmalade")->AcceptChallenge();
    ASSERT_TRUE(Until([] { return Ghost() != nullptr; }));
    flyAndStop(2);

    switchTo(first);
    Window().Show();
    // Read just before the claim, so that the 150 are the reward and nothing else.
    const int before = Currencies::Ruvizaz();
    RowOf(Window(), name)->ClaimReward();
    Wait(1);
    EXPECT_EQ(Currencies::Ruvizaz(), before + 150);

    // The loser never claims his part. No longer a friend, he leaves with the challenge.
    Popups().CloseCurrentPopup();
    RowOf(Window(), name)->DeleteFriend();
    Tap("PopupConfirmation/NegativeOkButton");
    Wait(1);
    // The open challenge keeps him in the list, now marked as a guest. Once 13 hours have passed,
    // he is gone.
    ASSERT_TRUE(RowOf(Window(), name));
    EXPECT_TRUE(RowOf(Window(), name)->Guest->IsActiveSelf());
    Skip(13 * 3600);
    Wait(3);
    EXPECT_FALSE(RowOf(Window(), name));
}

}  // namespace
