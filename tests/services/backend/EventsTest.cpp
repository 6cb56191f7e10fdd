// Every event of the contract: what the game sends is answered, what makes no sense is refused with the event's
// own code and changes nothing.
#include "backend/request/Contract.h"
#include "services/backend/BackendTest.h"

using Data::Cheat::CheatType;
using testing::SizeIs;

namespace {

using host::Hour;

class Events : public BackendTest {
protected:
    Events() { Bob = NewPlayer(), MeetAgain(); }

    std::unique_ptr<Program> NewPlayer() {
        std::unique_ptr<Program> player = Start();
        player->Player =
            player->Send(Program::Kind::ConnectFacebook, "", {{"accessToken", std::to_string(++_players)}})["userId"];
        return player;
    }
    // Ada begins a new life, with some means.
    void MeetAgain() {
        Ada = NewPlayer();
        Ada->Cheat(CheatType::SetPlayerLevel, {{"Value", 10}});
        Ada->Cheat(CheatType::GainRez, {{"Amount", 10'000}});
        Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 1'000'000}});
    }

    std::string NewBox(Program& owner) {
        owner.Cheat(CheatType::GenerateChest, {{"Rarity", 0}});
        return owner.Ask("LootBox_GetLootBoxes")["userLootBoxData"]["lootBoxes"].begin().key();
    }
    std::string FullFanChest(Program& owner) {
        owner.Cheat(CheatType::GenerateFanChest);
        owner.Cheat(CheatType::AddFanToFanChest, {{"Value", 50}});
        return owner.Ask("LootBox_GetLootBoxes")["userLootBoxData"]["fanChests"].begin().key();
    }
    JsonTree Challenge(const std::string& addressee) {
        return {{"friendID", addressee},
                {"levelGUID", LevelId("Kettle Hills")},
                {"seed", 5},
                {"score", 3000.5},
                {"ClientVersion", Backend::ClientVersion}};
    }
    // Two players can have only one challenge at a time.
    Program& Stranger() { return *_strangers.emplace_back(NewPlayer()); }
    std::string ChallengeBetween(Program& maker, Program& addressee) {
        return maker.Ask("Challenge_Request",
                         {{"requestData", Challenge(addressee.Player)}})["requestData"]["challengeID"];
    }
    void FillObjective(Program& owner) {
        for (int run = 0; run < 3; ++run)
            owner.End(owner.Begin(LevelId("Kettle Hills")), 20'000, 60,
                      {{"orbsCollected", 500}, {"performance", {1, 2, 3, 3, 3, 3, 3, 3, 3}}});
    }
    JsonTree Ghost() {
        return {{"type", 1},        {"level", LevelId("Kettle Hills")},         {"seed", 7},
                {"distance", 30.5}, {"patternVersion", Backend::ClientVersion}, {"ghost", Recording}};
    }

    // Attributes that the event answers, after what has to come before it.
    std::map<std::string, std::function<JsonTree()>> Valid = {
        {"AdBoost",
         [this] {
             Ada->Ask("LootBox_StartUnlockLootBox", {{"lootBoxID", NewBox(*Ada)}});
             return JsonTree{{"context", 0}};
         }},
        {"Challenge_Accept", [this] { return JsonTree{{"challengeID", ChallengeBetween(Stranger(), *Ada)}}; }},
        {"Challenge_Reject", [this] { return JsonTree{{"challengeID", ChallengeBetween(Stranger(), *Ada)}}; }},
        {"Challenge_GetReward",
         [this] {
             std::string id = ChallengeBetween(Stranger(), *Ada);
             Ada->Ask("Challenge_Accept", {{"challengeID", id}});
             Ada->End(Ada->Begin(LevelId("Kettle Hills"), {{"challengeID", id}}), 5000, 20);
             return JsonTree{{"challengeID", id}};
         }},
        {"Challenge_Request", [this] { return JsonTree{{"requestData", Challenge(Stranger().Player)}}; }},
        {"Cheats", [] { return JsonTree{{"cheatType", 0}, {"cheatData", {{"Amount", 5}}}}; }},
        {"Equipment_Equip", [this] { return Item(10001); }},
        {"Equipment_SetSeen", [this] { return Item(10001); }},
        {"Equipment_Unequip", [this] { return Item(10001); }},
        {"Equipment_UpgradeEquipment", [this] { return Item(10001); }},
        {"Event_LeaderboardPlayerCount", [this] { return JsonTree{{"leaderboardCode", BoardOf(Ada->Event(0))}}; }},
        {"Rewards_GetBundleDataWithLeaderboardPlayerCount",
         [this] { return JsonTree{{"leaderboardCode", BoardOf(Ada->Event(1))}}; }},
        {"Event_RefillTickets", [this] { return Ada->Enter(Ada->Event(0)), JsonTree{{"eventType", 0}}; }},
        {"Event_UploadGhost", [this] { return JsonTree{{"eventID", Ada->Event(0)["id"]}, {"ghost", Recording}}; }},
        {"Friend_AcceptRequest",
         [this] {
             return Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}}),
                    JsonTree{{"friendID", Bob->Player}};
         }},
        {"Friend_RejectRequest",
         [this] {
             return Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}}),
                    JsonTree{{"friendID", Bob->Player}};
         }},
        {"Friend_CreateRequestByCode", [this] { return JsonTree{{"friendCode", Bob->Record()["friendCode"]}}; }},
        {"Friend_CreateRequestByID", [this] { return JsonTree{{"friendID", Bob->Player}}; }},
        {"Friend_Delete",
         [this] {
             Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}});
             Ada->Ask("Friend_AcceptAll");
             return JsonTree{{"friendID", Bob->Player}};
         }},
        {"Friend_FindFriendByName", [] { return JsonTree{{"name", "pl"}}; }},
        {"Ghost_Get",
         [this] { return JsonTree{{"ghostID", Ada->Ask("Ghost_SaveGhost", {{"ghostData", Ghost()}})["ghostID"]}}; }},
        {"Ghost_SaveAnalyticalGhost", [this] { return JsonTree{{"ghostData", Ghost()}}; }},
        {"Ghost_SaveGhost", [this] { return JsonTree{{"ghostData", Ghost()}}; }},
        {"Level_Begin",
         [this] {
             return JsonTree{
                 {"startLevelData", {{"levelID", LevelId("Kettle Hills")}, {"clientVersion", Backend::ClientVersion}}}};
         }},
        {"Level_End",
         [this] {
             std::string session = Ada->Begin(LevelId("Kettle Hills"))["sessionID"];
             return JsonTree{{"endLevelData",
                              {{"sessionID", session}, {"distance", 3000}, {"time", 20'000}, {"performance", {3, 1}}}}};
         }},
        {"LootBox_GenerateFanChest", [] { return JsonTree{{"adFanChest", 1}}; }},
        {"LootBox_OpenFanChest",
         [this] { return JsonTree{{"fanChestId", FullFanChest(*Ada)}, {"version", Backend::ClientVersion}}; }},
        {"LootBox_OpenLootBox",
         [this] {
             return JsonTree{{"lootBoxID", NewBox(*Ada)}, {"withRez", 1}, {"clientVersion", Backend::ClientVersion}};
         }},
        {"LootBox_StartUnlockLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Ada)}}; }},
        {"Objective_ClaimReward", [this] { return FillObjective(*Ada), JsonTree{{"slot", 0}, {"isAdObjective", 0}}; }},
        {"Objective_Cancel", [] { return JsonTree{{"slot", 0}, {"isAdObjective", 0}}; }},
        {"Objective_Refill",
         [this] {
             Ada->Ask("Objective_Cancel", {{"slot", 0}, {"isAdObjective", 0}});
             Wait(Hour);
             return JsonTree{{"slot", 0}};
         }},
        {"Public_GetUserByCode", [this] { return JsonTree{{"friendCode", Bob->Record()["friendCode"]}}; }},
        {"Public_GetUserByID", [this] { return JsonTree{{"backendPlayerID", Bob->Player}}; }},
        {"Public_GetUsersByIDs",
         [this] { return JsonTree{{"backendPlayerIDs", JsonTree::array({Bob->Player, "nobody"}).dump()}}; }},
        {"Rewards_Claim", [this] { return JsonTree{{"rewardID", RewardOf(*Ada)}}; }},
        {"Shop_BuyEquipment", [this] { return Ada->OfferedItem(); }},
        {"Shop_BuyGood",
         [] {
             return JsonTree{{"shortCode", "LootChest_Silver"},
                             {"currencyShortCode", "RUVIZAZ"},
                             {"clientVersion", Backend::ClientVersion}};
         }},
        {"Shop_BuySkin", [this] { return Ada->OfferedSkin(); }},
        {"Shop_BuySkinFromShop", [this] { return Ada->OfferedSkin(); }},
        {"Skins_Set", [] { return JsonTree{{"skinID", 1001}}; }},
        {"Skins_Unlock", [] { return JsonTree{{"skinID", 1002}}; }},
        {"User_ChangeName", [] { return JsonTree{{"name", "Adalyn"}}; }},
        {"User_ClaimAchievementRewards", [] { return JsonTree{{"stats", {{"stats", JsonTree::array()}}}}; }},
        {"User_RequestLevelUp",
         [this] {
             return Ada->Cheat(CheatType::GainXP, {{"Amount", 100'000}}),
                    JsonTree{{"clientVersion", Backend::ClientVersion}};
         }},
        {"User_SaveSettings", [] { return JsonTree{{"settings", {{"language", 7}, {"musicVolume", 0.5}}}}; }},
        {"User_SetConsent", [] { return JsonTree{{"analytics", 1}, {"ads", 2}}; }},
        {"User_UpdateStat", [] { return JsonTree{{"statData", {{"statID", 1}, {"progress", 50}}}}; }},
        {"User_UpdateStatsAndTutorials",
         [] {
             return JsonTree{{"stats", {{"allStats", {{"1", 5}}}, {"checkpoints", {{"3", 1}}}}},
                             {"tutorials", {{"completeTutorials", 1025}}}};
         }},
    };

    // For a new Ada.
    JsonTree Prepare(const Backend::EventInfo& event) {
        MeetAgain();
        if (auto valid = Valid.find(std::string(event.Key)); valid != Valid.end()) return valid->second();
        JsonTree attributes = JsonTree::object();
        for (const Backend::EventAttribute& attribute : event.Attributes)
            attributes[std::string(attribute.Name)] =
                attribute.Kind == Backend::AttributeKind::Text ? JsonTree("default") : JsonTree(Backend::ClientVersion);
        return attributes;
    }

    // Things that belong to Bob, or to nobody, and how they are refused.
    std::vector<std::tuple<std::string, std::function<JsonTree()>, int>> Foreign = {
        {"LootBox_StartUnlockLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Bob)}}; }, 804},
        {"LootBox_OpenLootBox",
         [this] {
             return JsonTree{{"lootBoxID", NewBox(*Bob)}, {"withRez", 1}, {"clientVersion", Backend::ClientVersion}};
         },
         804},
        {"LootBox_OpenFanChest",
         [this] { return JsonTree{{"fanChestId", FullFanChest(*Bob)}, {"version", Backend::ClientVersion}}; }, 821},
        {"Equipment_Equip",
         [this] {
             return Bob->Cheat(CheatType::AddEquipment, {{"ID", 10002}, {"Amount", 9}}),
                    JsonTree{{"equipmentID", 10002}};
         },
         711},
        {"Equipment_Equip", [] { return JsonTree{{"equipmentID", 1}}; }, 712},
        {"Equipment_UpgradeEquipment", [] { return JsonTree{{"equipmentID", 10002}}; }, 711},
        {"Skins_Set", [] { return JsonTree{{"skinID", 1002}}; }, 1301},
        {"Rewards_Claim", [this] { return JsonTree{{"rewardID", RewardOf(*Bob)}}; }, 1403},
        {"Challenge_Accept", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Ada, Stranger())}}; }, 604},
        {"Challenge_GetReward", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Ada, Stranger())}}; }, 611},
        {"Challenge_Request",
         [this] {
             JsonTree request = Challenge(Bob->Player);
             request["ghostID"] = Bob->Ask("Ghost_SaveGhost", {{"ghostData", Ghost()}})["ghostID"];
             return JsonTree{{"requestData", request}};
         },
         600},
        {"Level_Begin",
         [this] {
             return JsonTree{
                 {"startLevelData", {{"levelID", LevelId("Kettle Hills")}, {"equipmentLoadout", {{"base", 10003}}}}}};
         },
         1004},
        {"Level_Begin", [this] { return JsonTree{{"startLevelData", {{"levelID", LevelId("Valentines")}}}}; }, 1002},
        {"Level_Begin", [this] { return JsonTree{{"startLevelData", {{"levelID", LevelId("Awkward Cavern")}}}}; },
         1002},
        {"Level_End",
         [this] {
             return Ada->Begin(LevelId("Kettle Hills")),
                    JsonTree{{"endLevelData",
                              {{"sessionID", Bob->Begin(LevelId("Kettle Hills"))["sessionID"]}, {"distance", 5}}}};
         },
         1001},
        {"Friend_AcceptRequest", [this] { return JsonTree{{"friendID", Bob->Player}}; }, 507},
        {"Friend_CreateRequestByID", [this] { return JsonTree{{"friendID", Ada->Player}}; }, 506},
        {"Friend_RejectRequest",
         [this] {
             return Ada->Ask("Friend_CreateRequestByID", {{"friendID", Bob->Player}}),
                    JsonTree{{"friendID", Bob->Player}};
         },
         507},
        {"Friend_CreateRequestByCode", [this] { return JsonTree{{"friendCode", Bob->Player}}; }, 508},
        {"Public_GetUserByCode", [this] { return JsonTree{{"friendCode", Bob->Player}}; }, 508},
        {"Public_GetUserByID", [] { return JsonTree{{"backendPlayerID", "nobody"}}; }, 508},
        {"User_ChangeName", [] { return JsonTree{{"name", "bRAMBLE"}}; }, 305},
        {"User_ClaimAchievementRewards", [] { return JsonTree{{"stats", {{"stats", {99}}}}}; }, 1704},
        {"Equipment_Unequip", [] { return JsonTree{{"equipmentID", 10002}}; }, 711},
        {"Equipment_SetSeen", [] { return JsonTree{{"equipmentID", 10002}}; }, 711},
        {"Skins_Unlock", [] { return JsonTree{{"skinID", 1030}}; }, 1310},
        {"Objective_ClaimReward", [] { return JsonTree{{"slot", 3}, {"isAdObjective", 0}}; }, 1501},
        {"Objective_Cancel", [] { return JsonTree{{"slot", 0}, {"isAdObjective", 1}}; }, 1501},
        {"Objective_Refill", [] { return JsonTree{{"slot", 3}}; }, 1505},
        {"Shop_BuyEquipment",
         [this] {
             JsonTree another = Ada->OfferedItem();
             another["equipmentID"] = 1;
             return another;
         },
         1812},
        {"Shop_BuyGood",
         [] {
             return JsonTree{{"shortCode", "Bundle_Once_1"},
                             {"currencyShortCode", "REZ"},
                             {"clientVersion", Backend::ClientVersion}};
         },
         1816},
        {"Ghost_Get", [this] { return JsonTree{{"ghostID", "../" + Bob->Player}}; }, 1202},
        {"Event_UploadGhost", [this] { return JsonTree{{"eventID", Bob->Player}, {"ghost", Recording}}; }, 1201},
        {"Event_LeaderboardPlayerCount", [] { return JsonTree{{"leaderboardCode", "TIMED_EVENT.eventID.none"}}; },
         1008},
        {"Rewards_GetBundleDataWithLeaderboardPlayerCount", [] { return JsonTree{{"leaderboardCode", "LEVELS"}}; },
         1404},
        {"Challenge_Accept", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Bob, Stranger())}}; }, 604},
        {"Challenge_Reject", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Bob, Stranger())}}; }, 603},
        {"Challenge_GetReward", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Bob, Stranger())}}; }, 604},
        {"Challenge_Request",
         [this] {
             JsonTree request = Challenge(Bob->Player);
             request["loadout"] = {{"base", 10002}};
             return JsonTree{{"requestData", request}};
         },
         600},
        {"Level_Begin",
         [this] {
             return JsonTree{{"startLevelData",
                              {{"levelID", LevelId("Kettle Hills")},
                               {"challengeID", AcceptedByBob()},
                               {"clientVersion", Backend::ClientVersion}}}};
         },
         603},
        // The event must not open the way to ending his challenge.
        {"Level_Begin",
         [this] {
             JsonTree event = Ada->Event(0);
             return JsonTree{{"startLevelData",
                              {{"levelID", event["levelGUID"]},
                               {"eventID", event["id"]},
                               {"challengeID", AcceptedByBob()},
                               {"clientVersion", Backend::ClientVersion}}}};
         },
         603},
        // One item is not worn twice.
        {"Level_Begin",
         [this] {
             Item(10001);
             return JsonTree{
                 {"startLevelData",
                  {{"levelID", LevelId("Kettle Hills")}, {"equipmentLoadout", {{"base", 10001}, {"powerUp", 10001}}}}}};
         },
         1004},
    };

    std::string AcceptedByBob() {
        std::string id = ChallengeBetween(Stranger(), *Bob);
        Bob->Ask("Challenge_Accept", {{"challengeID", id}});
        return id;
    }
    // A reward for a day's event.
    std::string RewardOf(Program& player) {
        player.Cheat(CheatType::SetPlayerLevel, {{"Value", 10}});
        player.Enter(player.Event(0));
        Wait(24 * Hour);
        JsonTree rewards = player.Ask("Rewards_Get")["rewards"];
        EXPECT_THAT(rewards, SizeIs(1));
        return rewards.empty() ? "" : rewards[0]["rewardID"];
    }
    JsonTree Item(int id) {
        return Ada->Cheat(CheatType::AddEquipment, {{"ID", id}, {"Amount", 20}}), JsonTree{{"equipmentID", id}};
    }

    std::unique_ptr<Program> Bob;

private:
    int _players = 0;
    std::vector<std::unique_ptr<Program>> _strangers;
};

// How each event that has attributes refuses those that make no sense.
const std::map<std::string_view, int> CodeForNonsense = {
    {"AdBoost", 902},
    {"Challenge_Accept", 606},
    {"Challenge_GetReward", 603},
    {"Challenge_Reject", 607},
    {"Challenge_Request", 600},
    {"Cheats", 102},
    {"DailyRewards_Claim", 1600},
    {"Equipment_Equip", 709},
    {"Equipment_SetSeen", 713},
    {"Equipment_Unequip", 709},
    {"Equipment_UpgradeEquipment", 702},
    {"Event_LeaderboardPlayerCount", 1008},
    {"Event_RefillTickets", 1007},
    {"Event_UploadGhost", 1200},
    {"Friend_AcceptRequest", 504},
    {"Friend_CreateRequestByCode", 503},
    {"Friend_CreateRequestByID", 503},
    {"Friend_Delete", 500},
    {"Friend_FindFriendByName", 500},
    {"Friend_RejectRequest", 505},
    {"GameConfiguration_Get", 11},
    {"Ghost_Get", 1202},
    {"Ghost_SaveAnalyticalGhost", 1200},
    {"Ghost_SaveGhost", 1200},
    {"Leaderboard_SetLevelScore", 102},
    {"Leaderboard_SetRaceScore", 102},
    {"Leaderboard_SetTimedScore", 102},
    {"Level_Begin", 1002},
    {"Level_End", 1000},
    {"LootBox_GenerateFanChest", 819},
    {"LootBox_OpenFanChest", 821},
    {"LootBox_OpenLootBox", 808},
    {"LootBox_StartUnlockLootBox", 805},
    {"Objective_Cancel", 1501},
    {"Objective_ClaimReward", 1501},
    {"Objective_Refill", 1505},
    {"Public_GetUserByCode", 310},
    {"Public_GetUserByID", 310},
    {"Public_GetUsersByIDs", 310},
    {"Rewards_Claim", 1401},
    {"Rewards_GetBundleDataWithLeaderboardPlayerCount", 1404},
    {"Shop_BuyEquipment", 1820},
    {"Shop_BuyGood", 1813},
    {"Shop_BuySkin", 1300},
    {"Shop_BuySkinFromShop", 1300},
    {"Shop_ConsumeGoods", 1801},
    {"Shop_GetUserData", 1810},
    {"Shop_ListAvailableItems", 1810},
    {"Skins_Set", 1300},
    {"Skins_Unlock", 1300},
    {"User_ChangeName", 307},
    {"User_ClaimAchievementRewards", 1702},
    {"User_RequestLevelUp", 314},
    {"User_SaveSettings", 301},
    {"User_SetConsent", 9},
    {"User_UpdateStat", 320},
    {"User_UpdateStatsAndTutorials", 320},
};

}  // namespace

TEST_F(Events, AreAllAnswered) {
    const std::set<std::string_view> closed = {"Leaderboard_SetLevelScore", "Leaderboard_SetRaceScore",
                                               "Leaderboard_SetTimedScore"};
    for (const Backend::EventInfo& event : Backend::Events()) {
        SCOPED_TRACE(event.Key);
        std::string key(event.Key);
        JsonTree attributes = Prepare(event);
        if (closed.contains(key))
            EXPECT_EQ(Ada->Refusal(key, attributes), 102);
        else
            EXPECT_GT(Ada->Ask(key, attributes)["time"], 0);
    }
}

TEST_F(Events, CostNobodyMoreThanHeHasAgreedTo) {
    int purchases = 0;
    for (const Backend::EventInfo& event : Backend::Events()) {
        if (event.Attributes.empty() || event.Attributes.back().Name != "price") continue;
        SCOPED_TRACE(event.Key);
        JsonTree attributes = Prepare(event);
        if (event.Key == "User_ChangeName")  // the first one is free, and so is the one that he has
            for (int time = 0; time < 2; ++time) Ada->Ask("User_ChangeName", {{"name", "Adele"}, {"price", 0}});
        const std::string before = Ada->Everything();
        attributes["price"] = 0;
        EXPECT_EQ(Ada->Refusal(std::string(event.Key), attributes), 1816);
        EXPECT_TRUE(Ada->Everything() == before);
        ++purchases;
    }
    EXPECT_EQ(purchases, 10);
}

TEST_F(Events, RefuseWhatMakesNoSenseAndChangeNothing) {
    auto hugeText = [](const std::string& name) { return std::string(name == "ghost" ? 1'500'000 : 20'000, 'x'); };
    for (const Backend::EventInfo& event : Backend::Events()) {
        if (event.Attributes.empty()) continue;
        const std::string key(event.Key);
        const JsonTree valid = Prepare(event);
        const std::string before = Ada->Everything();
        auto expectRefusal = [&](const JsonTree& attributes) {
            EXPECT_EQ(Ada->Refusal(key, attributes), CodeForNonsense.at(key))
                << key << " " << attributes.dump().substr(0, 200);
        };
        auto with = [&](const std::string& place, const JsonTree& value) {
            JsonTree changed = valid;
            changed[JsonTree::json_pointer("/" + place)] = value;
            return changed;
        };
        for (const auto& [name, value] : valid.items()) {
            JsonTree without = valid;
            without.erase(name);
            if (key != "Shop_GetUserData") expectRefusal(without);  // the game sends that one bare
            expectRefusal(with(name, JsonTree::array({value})));
            expectRefusal(with(name, value.is_string() ? JsonTree(7) : JsonTree("7")));
            expectRefusal(with(name, hugeText(name)));
            expectRefusal(with(name, int64_t(1) << 40));
            if (!value.is_object()) continue;
            for (const auto& [member, inner] : value.items()) {
                expectRefusal(with(name + "/" + member, JsonTree::array({{{"a", JsonTree::array({1})}}})));
                expectRefusal(with(name + "/" + member, hugeText(member)));
            }
        }
        EXPECT_TRUE(Ada->Everything() == before) << key;
    }
}

TEST_F(Events, SurviveStrangeValues) {
    const JsonTree strange[] = {
        -1, INT32_MIN, INT32_MAX, 1e300, "", "\xF0\x9F\x8E\x89' OR 1=1 --", nullptr, JsonTree::array({"", -1})};
    for (const auto& [key, prepare] : Valid) {
        MeetAgain();
        const JsonTree attributes = prepare();
        auto expectSense = [&](const JsonTree& changed) {
            EXPECT_NE(Ada->Refusal(key, changed), 101) << key << " " << changed.dump();
            EXPECT_GE(Ada->Record()["currencies"]["rez"], 0) << key << " " << changed.dump();
        };
        for (const auto& [name, value] : attributes.items())
            for (const JsonTree& other : strange) {
                JsonTree changed = attributes;
                changed[name] = other;
                expectSense(changed);
                if (!value.is_object()) continue;
                for (const auto& [member, inner] : value.items()) {
                    changed = attributes;
                    changed[name][member] = other;
                    expectSense(changed);
                }
            }
    }
}

TEST_F(Events, GiveNothingThatBelongsToOthers) {
    for (const auto& [key, prepare, code] : Foreign) {
        JsonTree attributes = prepare();
        std::string before = Ada->Everything();
        EXPECT_EQ(Ada->Refusal(key, attributes), code) << key << " " << attributes.dump();
        EXPECT_TRUE(Ada->Everything() == before) << key;
    }
}

TEST_F(Events, NeedASignedInPlayerAndAFeatureThatIsOn) {
    auto closed = std::make_shared<host::Content>(*Content);
    closed->Configuration.Shop.IsActive = closed->Configuration.Events.IsActive = false;
    Content = closed;
    std::unique_ptr<Program> program = Start();
    EXPECT_EQ(program->Refusal("User_GetServerData"), 101);
    program->SignUp("cleo");
    EXPECT_EQ(program->Refusal("Shop_GetUserData"), 12);
    EXPECT_EQ(program->Refusal("AdBoost", {{"context", 2}}), 12);
    EXPECT_EQ(program->Refusal("Shop_Rob"), 101);
    EXPECT_EQ(program->Refusal("User_GetServerData"), 0);
}
