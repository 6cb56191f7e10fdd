// What every operation sends.
#include <set>

#include "backend/ScriptedClient.h"
#include "backend/request/EquipmentRequests.h"
#include "backend/request/EventRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/request/ShopRequests.h"
#include "backend/request/SocialRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "services/LocalSignIn.h"
#include "services/StandIn.h"

using namespace Backend::Request;

namespace {

// Runs operations on the scripted backend and looks at the requests they leave in Client->Sent.
// The replies matter only in the tests that script one with On; elsewhere the requests just stay
// unanswered.
class Operations : public ScriptedGame {
protected:
    template <class T>
    JsonTree Sent(const RoutineOf<T>& operation) {
        // Only starts the routine. Its result is dropped, since the request is what counts here.
        operation.Run();
        // One frame is enough for the routine to reach Send. An operation that needs longer can't
        // be tested this way, as the next line would then look at an earlier request.
        Frames(1);
        // Takes the last request only, so an operation that sends several shows just its final
        // one.
        return Client->Sent.back().Data;
    }
    // Initialized after the constructor of ScriptedGame, so the manager is created when the
    // client, the surroundings and the clock are already in place. Operations read the current
    // user from it, as the test for the end of a run shows.
    UserManager* Manager = SceneObject::Create("user")->Add<UserManager>();
};

}  // namespace

TEST_F(Operations, SendAllEventsButThoseOfTheBackendItself) {
    // A tuple, because the operations have different result types. The arguments are mere fillers:
    // this test looks at the event keys and at how the requests are sent, not at their data. A new
    // operation with an event of its own belongs in this list.
    std::tuple operations{AdBoost::ApplyAdBoostLootBoxRequest(),
                          AdBoost::ApplyAdBoostSessionResultRequest(),
                          AdBoost::ApplyAdBoostDailyTicketRequest(),
                          AdBoost::ApplyAdBoostWeeklyTicketRequest(),
                          AdBoost::ApplyAdBoostDailyObjective(),
                          Celebration::GetNext(),
                          Challenge::Accept("c"),
                          Challenge::ClaimReward("c"),
                          Challenge::GetRandomPlayer(),
                          Challenge::GetRequests(),
                          Challenge::Reject("c"),
                          Challenge::Request({}),
                          DailyReward::Claim(),
                          Equipment::Equip(1),
                          Equipment::SetSeen(1),
                          Equipment::Unequip(1),
                          Equipment::UpgradeEquipment(1, 1),
                          Event::GetCurrentEvents(),
                          Event::LeaderboardPlayerCount("b"),
                          Event::RefillEventTicketsRequest(Data::Event::EventType::Weekly, 1),
                          Event::UploadGhost("e", "g"),
                          Friend::AcceptAllRequest(),
                          Friend::AcceptRequest("f"),
                          Friend::CreateRequest("f"),
                          Friend::DeleteFriend("f"),
                          Friend::FindPlayerByFriendCode("f"),
                          Friend::FindPlayerByID("f"),
                          Friend::FindPlayerByPlayerName("f"),
                          Friend::FindPublicDatas({}),
                          Friend::GetFriends(),
                          Friend::GetRandomPlayers(),
                          Friend::GetRequests(),
                          Friend::RejectAllRequest(),
                          Friend::RejectRequest("f"),
                          GameConfiguration::GetConfig("default"),
                          Ghost::GetGhost("g"),
                          Ghost::SaveGhost({}),
                          Level::Begin({}),
                          Level::End("s", {}),
                          Level::GetLevels(),
                          LootBox::GenerateFanChest(true),
                          LootBox::GetLootBoxes(),
                          LootBox::LootBoxGenerateMission(),
                          LootBox::OpenFanChest("c"),
                          LootBox::OpenLootBoxRequest("b", true, 9),
                          LootBox::StartUnlockingLootBoxRequest("b"),
                          Objective::CancelRequest(0, false),
                          Objective::ClaimRewardRequest(0, false),
                          Objective::GetObjectivesRequest(),
                          Objective::RefillRequest(0, 1),
                          Rewards::ClaimReward("r"),
                          Rewards::GetRewardBundle(),
                          Rewards::GetRewards(),
                          Rewards::GetRewardsWithLeaderboardPlayerCount("b"),
                          Shop::BuyEquipmentRequest(0, 10001, 1, 1),
                          Shop::BuyGoodRequest({}),
                          Shop::BuySkinRequest(1001, 1),
                          Shop::ConsumePurchasedGoodsRequest(),
                          Shop::GetUserShopDataRequest(),
                          Shop::ListAvailableItemsRequest(),
                          Skins::SetSkinRequest(1001),
                          Skins::UnlockSkinRequest(1001, 1),
                          Tutorial::ClaimTutorialFreeRezRequest(),
                          User::ChangeName("n", 1),
                          User::ClaimAchievementRewards({1}),
                          User::ClaimLinkRewardRequest(),
                          User::GetInitData(),
                          User::GuestAccountPresent(),
                          User::Load(),
                          User::RequestLevelUp(),
                          User::SaveSettings({}),
                          User::UpdateConsent(Consent::Accepted, Consent::Rejected),
                          User::UpdateStat(Data::Statistic::Stat::Chest, 1),
                          User::UpdateStatsAndTutorials({}, {})};
    // The fold over the comma starts them from left to right, all before the first frame, so they
    // are under way at the same time.
    std::apply([](const auto&... operation) { (operation.Run(), ...); }, operations);
    Frames(1);

    // A set, as it only matters whether an event was sent at all. It holds views and not copies,
    // so nothing more may be sent while it is in use: a growing Client->Sent could move the keys.
    std::set<std::string_view> sent;
    for (const BackendRequest& request : Client->Sent) {
        sent.insert(request.EventKey);
        // Checked for every request, so an operation that becomes durable or gets another time
        // limit has to be singled out here.
        EXPECT_FALSE(request.IsDurable);
        EXPECT_EQ(request.TimeLimit, 20'000);
    }
    // Filled in the order of Backend::Events(), which is the order the expectation below has to
    // follow.
    std::vector<std::string_view> missing;
    for (const Backend::EventInfo& event : Backend::Events())
        if (!sent.contains(event.Key)) missing.push_back(event.Key);
    // Exact in both directions: an event without an operation must be added here, and one that
    // gets an operation must be taken out. Similar names prove nothing, for Shop_BuySkin is listed
    // although BuySkinRequest was run above, so that operation sends another event.
    EXPECT_THAT(missing, testing::ElementsAre("Cheats", "Event_GetCurrent", "Friend_CreateRequestByID",
                                              "Ghost_SaveAnalyticalGhost", "Leaderboard_SetLevelScore",
                                              "Leaderboard_SetRaceScore", "Leaderboard_SetTimedScore", "Shop_BuySkin",
                                              "User_GetAchievements"));
}

TEST_F(Operations, SendTheirAttributesInTheAgreedForm) {
    auto json = [](const char* text) { return JsonTree::parse(text); };
    // The client's version goes under "version" here and under "clientVersion" in the next
    // request. The keys belong to the single event and can't be unified.
    EXPECT_EQ(Sent(LootBox::OpenFanChest("f")), (JsonTree{{"fanChestId", "f"}, {"version", Backend::ClientVersion}}));
    // The flag travels as the number 1 and not as true.
    EXPECT_EQ(Sent(LootBox::OpenLootBoxRequest("b", true, 9)),
              (JsonTree{{"lootBoxID", "b"}, {"withRez", 1}, {"clientVersion", Backend::ClientVersion}, {"price", 9}}));
    // Without attributes the data is an empty object and not null.
    EXPECT_EQ(Sent(Shop::GetUserShopDataRequest()), json("{}"));
    // The keys differ from the members they come from: CurrencyCode becomes "currencyShortCode",
    // and RezCost becomes "price".
    EXPECT_EQ(
        Sent(Shop::BuyGoodRequest({.ShortCode = "s", .CurrencyCode = "c", .RezCost = 7})),
        (JsonTree{
            {"shortCode", "s"}, {"currencyShortCode", "c"}, {"clientVersion", Backend::ClientVersion}, {"price", 7}}));
    // The list of players is a text that contains JSON, so no players are the text "[]" and not an
    // empty array.
    EXPECT_EQ(Sent(Friend::FindPublicDatas({})), json(R"({"backendPlayerIDs":"[]"})"));
    // Choices travel as numbers: accepted is 1 and rejected is 2.
    EXPECT_EQ(Sent(User::UpdateConsent(Consent::Accepted, Consent::Rejected)), json(R"({"analytics":1,"ads":2})"));
    EXPECT_EQ(Sent(Equipment::Equip(-1)), json(R"({"equipmentID":-1})"));
    EXPECT_EQ(Sent(AdBoost::ApplyAdBoostWeeklyTicketRequest()), json(R"({"context":3})"));
    // One name fills two attributes, the one to sign in with and the one to display.
    EXPECT_EQ(Sent(User::Register("name", "word")),
              json(R"({"userName":"name","password":"word","displayName":"name"})"));
}

TEST_F(Operations, TheEndOfARunIsCountedInWholeNumbers) {
    using Data::Statistic::Stat;
    // Fractions on purpose, to tell rounding from cutting off in the lines below.
    Level::PlayedRun run{
        .Distance = 12.5f, .GameTime = 12.3456f, .Stats = {{Stat::FansHit, 7.9}, {Stat::OrbCollected, 3}}};
    JsonTree end = Sent(Level::End("s", run))["endLevelData"];
    // The time is sent in thousandths and rounded: 12.3456 gives 12345.6 and so 12346. Cutting it
    // off would give 12345.
    EXPECT_EQ(end["time"], 12346) << "as the results show it";
    // Statistics are cut off instead, so 7.9 counts as 7.
    EXPECT_EQ(end["fansHit"], 7);
    EXPECT_EQ(end["orbsCollected"], 0);  // no objectives before the second lesson
    EXPECT_EQ(end["advanceObjectives"], false);
    EXPECT_EQ(end["eventSuccess"], false);
    // With nothing collected there is still an empty array, neither null nor a missing key.
    EXPECT_EQ(end["lootBoxCollected"], JsonTree::array());

    // Changes the user and not the run. The same three orbs, sent as 0 before, now count.
    Manager->User->Server->Tutorials.CompletedTutorials = Data::Tutorial::TutorialSection::MenuB;
    // The stat is present with the value zero, and the event is still reported as a success, so a
    // zero here doesn't mean failure.
    run.Stats[Stat::EventFinished] = 0;
    end = Sent(Level::End("s", run))["endLevelData"];
    EXPECT_EQ(end["orbsCollected"], 3);
    EXPECT_EQ(end["eventSuccess"], true);
}

TEST_F(Operations, BoardsAreAskedForByLevelOrEvent) {
    // The three values matter below: 50 friends and the guest for the board of a level, 9 entries
    // for the board of everybody.
    Client->On("GameConfiguration_Get", JsonTree::parse(R"({"scriptData":{"configData":{"ConfigType":"default",
        "Friends":{"MaxFriends":50},"Events":{"MaxLeaderboardEntries":9},
        "Leaderboard":{"GuestLBActive":true,"GuestLBPlayerIDs":["guest"]}}}})"));
    GameConfigurationManager::UpdateConfigFromServer("default");
    // The configuration has to be asked for, delivered and taken over before the operations read
    // their limits from it.
    Frames(3);

    // The player above rank 5 has rank 4, so the request skips three rows and takes one: the
    // offset is the rank less 2.
    JsonTree above = Sent(Leaderboard::GetRaceRankAbove(5, "e1"));
    EXPECT_EQ(above["leaderboardShortCode"], "RACE_EVENT.eventID.e1");
    EXPECT_EQ(above["entryCount"], 1);
    EXPECT_EQ(above["offset"], 3);
    // For rank 2 the offset would be 0, and then the key is left out altogether.
    EXPECT_FALSE(Sent(Leaderboard::GetRaceRankAbove(2, "e1")).contains("offset"));

    JsonTree level = Sent(Leaderboard::GetLevelLeaderboard("l", {"friend"}));
    // One more than the 50 friends of the configuration.
    EXPECT_EQ(level["entryCount"], 51);
    // The guest from the configuration is added after the friends that were passed in.
    EXPECT_EQ(level["friendIds"], JsonTree({"friend", "guest"}));
    // Without a list of friends the limit comes from MaxLeaderboardEntries instead, and the board
    // is marked as not social.
    JsonTree everybody = Sent(Leaderboard::GetTimedLeaderboard("e1"));
    EXPECT_EQ(everybody,
              JsonTree::parse(R"({"leaderboardShortCode":"TIMED_EVENT.eventID.e1","entryCount":9,"social":false,
        "dontErrorOnNotSocial":true})"));
}

TEST_F(Operations, RowsOfBoardsCanLackWhatTheyWant) {
    // Requests for boards have no name of their own in NameOf, so they are scripted as "Other". Of
    // the three rows one is complete, one has a text for a score and one is empty.
    Client->On("Other",
               JsonTree::parse(R"({"data":[{"rank":1,"userId":"a","score":5,"eventID":"e"},{"score":"x"},{}]})"));
    auto board = Leaderboard::GetTimedLeaderboard("e").Run();
    Frames(3);
    auto rows = board->Result().AsValue();
    // One row is dropped without failing the whole reply, and the row kept beside the complete one
    // simply has no rank.
    ASSERT_EQ(rows.Data.size(), 2u);
    EXPECT_EQ(rows.Data[0].Score, 5);
    EXPECT_FALSE(rows.Data[1].Rank);
    // The reply doesn't mention this list, which makes it empty and not an error.
    EXPECT_TRUE(rows.Last.empty());

    // Replaces the script above. Entries and counts come from different parts of the reply, and
    // each of the four names lacks something else or nothing.
    Client->On("Other", JsonTree::parse(R"({"counted":{"rank":2},"uncounted":{"rank":3},"broken":7,
        "scriptData":{"counts":{"counted":30,"broken":4,"unplayed":5}}})"));
    auto run = Leaderboard::GetPlayerLeaderboardEntries({"broken", "counted", "uncounted", "unplayed"}).Run();
    Frames(3);
    auto [entries, counts, hasScriptData] = run->Result().AsValue();
    // Everybody asked for gets a count, and "uncounted", for whom the backend gave none, gets 0.
    EXPECT_EQ(counts,
              (OrderedMap<std::string, int>{{"broken", 4}, {"counted", 30}, {"uncounted", 0}, {"unplayed", 5}}));
    // Only objects become entries: "broken" is the number 7 and "unplayed" has nothing but a
    // count, so both are left out.
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(entries.at("counted").Rank, 2);
    EXPECT_EQ(entries.at("uncounted").Rank, 3);
}

TEST_F(Operations, FriendsFromFacebookComeAsPlayers) {
    // The backend calls the player's id just "id" here, while the game expects it in
    // BackendPlayerID, as with its other friends.
    Client->On("Other", JsonTree::parse(R"({"friends":[{"id":"p2","displayName":"Bo"}]})"));
    auto run = Friend::GetFacebookFriends().Run();
    Frames(3);
    EXPECT_EQ(run->Result().AsValue().Friends.at(0).BackendPlayerID, "p2");
}

TEST_F(Operations, HaveFormsThatTheGameDoesNotUse) {
    // The values are given without names, so the key "skinID" comes from the description of the
    // event. InChallenge adds the id of the challenge and also changes the kind of the request,
    // which the next check confirms.
    EXPECT_EQ(Sent(ToRoutine(MakeEvent("Skins_Set", {1001}).InChallenge("c"))),
              JsonTree::parse(R"({"skinID":1001,"challengeInstanceId":"c"})"));
    EXPECT_EQ(Client->Sent.back().Type, BackendRequest::Kind::ChallengeEvent);
    // Takes the complete code of the board and the number of entries from the caller. No
    // configuration is loaded in this test.
    EXPECT_EQ(Sent(Leaderboard::GetAroundMe("LEVELS.levelID.l", 2))["entryCount"], 2);
    EXPECT_EQ(Client->Sent.back().Type, BackendRequest::Kind::LeaderboardAroundMe);

    // The one objective is there to show that it gets lost: dictionaries are left out of this
    // form, and the name of the type is added.
    Data::Objective::ObjectivesUserData objectives{.DailyObjectives = {{1, nullptr}}, .NextDailyRefillTime = 5};
    // The object is passed as a bare pointer, so the class given has to be its own. Deriving it
    // with decltype keeps the two together.
    EXPECT_EQ(ObjectToRequestDataFastButNoDictionary(*TypeOf<decltype(objectives)>().Class(), &objectives),
              JsonTree::parse(R"({"type":"ObjectivesUserData","nextDailyRefillTime":5})"));
}

TEST_F(Operations, SignInServicesAreAskedBeforeTheBackend) {
    using SocialServices::Services;
    // Both providers get a local service, so connecting can go through its steps without a real
    // account.
    for (auto provider : {SignIn::Provider::GooglePlay, SignIn::Provider::Facebook})
        SignIn::Use(provider, std::make_shared<LocalSignIn>(provider));

    // A guest has no service to ask, so this ends within two frames and as a failure value.
    auto guest = User::Connect(Services::Guest).Run();
    Frames(2);
    EXPECT_EQ(guest->Result().AsFailure(),
              (Failure{FailureCodes::Social_InvalidService, "Service Guest is not supported."}));

    // Makes the first step of the connection fail, while the routine still goes through its waits.
    StandIn::Set("GooglePlay.Connect", {.Fail = "no account"});
    auto google = User::Connect(Services::GooglePlay).Run();
    // Runs 272 frames, a little over 4.5 seconds. The 62 frames of the second wait bring it to
    // about 5.6, so the failure has to arrive in between.
    Wait(4.5);
    EXPECT_FALSE(google->Result().IsResolved());  // the waits of the later steps hold a failure too
    Wait(1);
    EXPECT_EQ(google->Result().AsFailure().Code, FailureCodes::Social_GooglePlay_FailedToConnect);
    // Covers both attempts: neither the guest nor the failed sign-in may reach the backend.
    EXPECT_TRUE(Client->Sent.empty());
    // The planned failure is shared static state and would otherwise reach into the tests that
    // follow. The checks above use EXPECT, which carries on after a mismatch, so this line is
    // still reached.
    StandIn::Reset();
}
