// Every event of the contract: what the game sends is answered, what makes no sense is refused with the event's
// own code and changes nothing.
#include "backend/request/Contract.h"
#include "services/backend/BackendTest.h"
#include "services/backend/Events.h"

using Data::Cheat::CheatType;
using testing::SizeIs;

namespace {

const int64_t Hour = host::Hour;
const char* const Recording = R"({"version":1,"snapshots":""})";

class Events : public BackendTest {
protected:
    Events() { Bob = NewPlayer(), MeetAgain(); }

    std::unique_ptr<Program> NewPlayer() {
        std::unique_ptr<Program> player = Start();
        player->Player = player->Send(Program::Kind::ConnectFacebook, "", {{"accessToken", std::to_string(++_players)}})["userId"];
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
        return {{"friendID", addressee}, {"levelGUID", LevelId("Kettle Hills")}, {"seed", 5}, {"score", 3000.5}, {"ClientVersion", 160}};
    }
    // Two players can have only one challenge at a time.
    Program& Stranger() { return *_strangers.emplace_back(NewPlayer()); }
    std::string ChallengeBetween(Program& maker, Program& addressee) {
        return maker.Ask("Challenge_Request", {{"requestData", Challenge(addressee.Player)}})["requestData"]["challengeID"];
    }
    std::string Board(const JsonTree& event) {
        return (event["mode"] == 2 ? "RACE_EVENT.eventID." : "TIMED_EVENT.eventID.") + event["id"].get<std::string>();
    }
    void FillObjective(Program& owner) {
        for (int run = 0; run < 3; ++run)
            owner.End(owner.Begin(LevelId("Kettle Hills")), 20'000, 60, {{"orbsCollected", 500}, {"performance", {1, 2, 3, 3, 3, 3, 3, 3, 3}}});
    }
    JsonTree Ghost() { return {{"type", 1}, {"level", LevelId("Kettle Hills")}, {"seed", 7}, {"distance", 30.5}, {"patternVersion", 160}, {"ghost", Recording}}; }

    // Attributes that the event answers, after what has to come before it.
    std::map<std::string, std::function<JsonTree()>> Valid = {
        {"AdBoost", [this] {
            Ada->Ask("LootBox_StartUnlockLootBox", {{"lootBoxID", NewBox(*Ada)}});
            return JsonTree{{"context", 0}};
        }},
        {"Challenge_Accept", [this] { return JsonTree{{"challengeID", ChallengeBetween(Stranger(), *Ada)}}; }},
        {"Challenge_Reject", [this] { return JsonTree{{"challengeID", ChallengeBetween(Stranger(), *Ada)}}; }},
        {"Challenge_GetReward", [this] {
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
        {"Event_LeaderboardPlayerCount", [this] { return Wait(20 * Hour), JsonTree{{"leaderboardCode", Board(Ada->Event(0))}}; }},
        {"Rewards_GetBundleDataWithLeaderboardPlayerCount", [this] { return Wait(20 * Hour), JsonTree{{"leaderboardCode", Board(Ada->Event(1))}}; }},
        {"Event_RefillTickets", [this] { return Ada->Enter(Ada->Event(0)), JsonTree{{"eventType", 0}}; }},
        {"Event_UploadGhost", [this] { return JsonTree{{"eventID", Ada->Event(0)["id"]}, {"ghost", Recording}}; }},
        {"Friend_AcceptRequest", [this] { return Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}}), JsonTree{{"friendID", Bob->Player}}; }},
        {"Friend_RejectRequest", [this] { return Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}}), JsonTree{{"friendID", Bob->Player}}; }},
        {"Friend_CreateRequestByCode", [this] { return JsonTree{{"friendCode", Bob->Record()["friendCode"]}}; }},
        {"Friend_CreateRequestByID", [this] { return JsonTree{{"friendID", Bob->Player}}; }},
        {"Friend_Delete", [this] {
            Bob->Ask("Friend_CreateRequestByID", {{"friendID", Ada->Player}});
            Ada->Ask("Friend_AcceptAll");
            return JsonTree{{"friendID", Bob->Player}};
        }},
        {"Friend_FindFriendByName", [] { return JsonTree{{"name", "pl"}}; }},
        {"Ghost_Get", [this] { return JsonTree{{"ghostID", Ada->Ask("Ghost_SaveGhost", {{"ghostData", Ghost()}})["ghostID"]}}; }},
        {"Ghost_SaveAnalyticalGhost", [this] { return JsonTree{{"ghostData", Ghost()}}; }},
        {"Ghost_SaveGhost", [this] { return JsonTree{{"ghostData", Ghost()}}; }},
        {"Level_Begin", [this] { return JsonTree{{"startLevelData", {{"levelID", LevelId("Kettle Hills")}, {"clientVersion", 160}}}}; }},
        {"Level_End", [this] {
            std::string session = Ada->Begin(LevelId("Kettle Hills"))["sessionID"];
            return JsonTree{{"endLevelData", {{"sessionID", session}, {"distance", 3000}, {"time", 20'000}, {"performance", {3, 1}}}}};
        }},
        {"LootBox_GenerateFanChest", [] { return JsonTree{{"adFanChest", 1}}; }},
        {"LootBox_OpenFanChest", [this] { return JsonTree{{"fanChestId", FullFanChest(*Ada)}, {"version", 160}}; }},
        {"LootBox_OpenLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Ada)}, {"withRez", 1}, {"clientVersion", 160}}; }},
        {"LootBox_StartUnlockLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Ada)}}; }},
        {"Objective_ClaimReward", [this] { return FillObjective(*Ada), JsonTree{{"slot", 0}, {"isAdObjective", 0}}; }},
        {"Objective_Cancel", [] { return JsonTree{{"slot", 0}, {"isAdObjective", 0}}; }},
        {"Objective_Refill", [this] {
            Ada->Ask("Objective_Cancel", {{"slot", 0}, {"isAdObjective", 0}});
            Wait(Hour);
            return JsonTree{{"slot", 0}};
        }},
        {"Public_GetUserByCode", [this] { return JsonTree{{"friendCode", Bob->Record()["friendCode"]}}; }},
        {"Public_GetUserByID", [this] { return JsonTree{{"backendPlayerID", Bob->Player}}; }},
        {"Public_GetUsersByIDs", [this] { return JsonTree{{"backendPlayerIDs", JsonTree::array({Bob->Player, "nobody"}).dump()}}; }},
        {"Rewards_Claim", [this] { return JsonTree{{"rewardID", RewardOf(*Ada)}}; }},
        {"Shop_BuyEquipment", [] { return JsonTree{{"index", 0}, {"amount", 1}}; }},
        {"Shop_BuyGood", [] { return JsonTree{{"shortCode", "LootChest_Silver"}, {"currencyShortCode", "RUVIZAZ"}, {"clientVersion", 160}}; }},
        {"Skins_Set", [] { return JsonTree{{"skinID", 1001}}; }},
        {"Skins_Unlock", [] { return JsonTree{{"skinID", 1002}}; }},
        {"User_ChangeName", [] { return JsonTree{{"name", "Adalyn"}}; }},
        {"User_ClaimAchievementRewards", [] { return JsonTree{{"stats", {{"stats", JsonTree::array()}}}}; }},
        {"User_RequestLevelUp", [this] { return Ada->Cheat(CheatType::GainXP, {{"Amount", 100'000}}), JsonTree{{"clientVersion", 160}}; }},
        {"User_SaveSettings", [] { return JsonTree{{"settings", {{"language", 7}, {"musicVolume", 0.5}}}}; }},
        {"User_SetConsent", [] { return JsonTree{{"analytics", 1}, {"ads", 2}}; }},
        {"User_UpdateStat", [] { return JsonTree{{"statData", {{"statID", 1}, {"progress", 50}}}}; }},
        {"User_UpdateStatsAndTutorials", [] {
            return JsonTree{{"stats", {{"allStats", {{"1", 5}}}, {"checkpoints", {{"3", 1}}}}}, {"tutorials", {{"completeTutorials", 1025}}}};
        }},
    };

    // Things that belong to Bob, or to nobody, and how they are refused.
    std::vector<std::tuple<std::string, std::function<JsonTree()>, int>> Foreign = {
        {"LootBox_StartUnlockLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Bob)}}; }, 804},
        {"LootBox_OpenLootBox", [this] { return JsonTree{{"lootBoxID", NewBox(*Bob)}, {"withRez", 1}, {"clientVersion", 160}}; }, 804},
        {"LootBox_OpenFanChest", [this] { return JsonTree{{"fanChestId", FullFanChest(*Bob)}, {"version", 160}}; }, 821},
        {"Equipment_Equip", [this] { return Bob->Cheat(CheatType::AddEquipment, {{"ID", 10002}, {"Amount", 9}}), JsonTree{{"equipmentID", 10002}}; }, 711},
        {"Equipment_Equip", [] { return JsonTree{{"equipmentID", 1}}; }, 712},
        {"Equipment_UpgradeEquipment", [] { return JsonTree{{"equipmentID", 10002}}; }, 711},
        {"Skins_Set", [] { return JsonTree{{"skinID", 1002}}; }, 1301},
        {"Rewards_Claim", [this] { return JsonTree{{"rewardID", RewardOf(*Bob)}}; }, 1403},
        {"Challenge_Accept", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Ada, Stranger())}}; }, 604},
        {"Challenge_GetReward", [this] { return JsonTree{{"challengeID", ChallengeBetween(*Ada, Stranger())}}; }, 611},
        {"Challenge_Request", [this] {
            JsonTree request = Challenge(Bob->Player);
            request["ghostID"] = Bob->Ask("Ghost_SaveGhost", {{"ghostData", Ghost()}})["ghostID"];
            return JsonTree{{"requestData", request}};
        }, 600},
        {"Level_Begin", [this] {
            return JsonTree{{"startLevelData", {{"levelID", LevelId("Kettle Hills")}, {"equipmentLoadout", {{"base", 10003}}}}}};
        }, 1004},
        {"Level_Begin", [this] { return JsonTree{{"startLevelData", {{"levelID", LevelId("Mild Volcano")}}}}; }, 1002},
        {"Level_End", [this] {
            return Ada->Begin(LevelId("Kettle Hills")),
                   JsonTree{{"endLevelData", {{"sessionID", Bob->Begin(LevelId("Kettle Hills"))["sessionID"]}, {"distance", 5}}}};
        }, 1001},
        {"Friend_AcceptRequest", [this] { return JsonTree{{"friendID", Bob->Player}}; }, 507},
        {"Friend_CreateRequestByID", [this] { return JsonTree{{"friendID", Ada->Player}}; }, 506},
    };

    // A reward for a day's event.
    std::string RewardOf(Program& player) {
        player.Cheat(CheatType::SetPlayerLevel, {{"Value", 10}});
        player.Enter(player.Event(0));
        Wait(24 * Hour);
        JsonTree rewards = player.Ask("Rewards_Get")["rewards"];
        EXPECT_THAT(rewards, SizeIs(1));
        return rewards.empty() ? "" : rewards[0]["rewardID"];
    }
    JsonTree Item(int id) { return Ada->Cheat(CheatType::AddEquipment, {{"ID", id}, {"Amount", 20}}), JsonTree{{"equipmentID", id}}; }

    std::unique_ptr<Program> Bob;

private:
    int _players = 0;
    std::vector<std::unique_ptr<Program>> _strangers;
};

const host::Event& EventOf(std::string_view key) {
    for (const host::Feature* feature : host::AllFeatures())
        for (const host::Event& event : feature->Events)
            if (event.Key == key) return event;
    throw std::runtime_error("nobody answers " + std::string(key));
}

JsonTree SomeValue(Backend::AttributeKind kind) {
    switch (kind) {
        case Backend::AttributeKind::Text: return "x";
        case Backend::AttributeKind::Integer: return 160;
        default: return JsonTree::object();
    }
}

}  // namespace

TEST_F(Events, AreAllAnswered) {
    const std::set<std::string_view> closed = {"Leaderboard_SetLevelScore", "Leaderboard_SetRaceScore", "Leaderboard_SetTimedScore"};
    EXPECT_EQ(Backend::Events().size(), 79u);
    for (const Backend::EventInfo& event : Backend::Events()) {
        SCOPED_TRACE(event.Key);
        std::string key(event.Key);
        JsonTree attributes = JsonTree::object();
        MeetAgain();
        if (Valid.contains(key)) attributes = Valid[key]();
        else for (const Backend::EventAttribute& attribute : event.Attributes) attributes[std::string(attribute.Name)] = SomeValue(attribute.Kind);
        if (closed.contains(key)) EXPECT_EQ(Ada->Refusal(key, attributes), 102);
        else EXPECT_GT(Ada->Ask(key, attributes)["time"], 0);
    }
}

TEST_F(Events, RefuseWhatMakesNoSenseAndChangeNothing) {
    const JsonTree before = Ada->Record();
    auto expectRefusal = [&](const host::Event& event, const JsonTree& attributes) {
        EXPECT_EQ(Ada->Refusal(event.Key, attributes), int(event.Malformed)) << event.Key << " " << attributes.dump().substr(0, 200);
    };
    for (const Backend::EventInfo& info : Backend::Events()) {
        const host::Event& event = EventOf(info.Key);
        JsonTree attributes = JsonTree::object();
        for (const Backend::EventAttribute& attribute : info.Attributes) attributes[std::string(attribute.Name)] = SomeValue(attribute.Kind);
        for (const Backend::EventAttribute& attribute : info.Attributes) {
            std::string name(attribute.Name);
            JsonTree without = attributes, wrong = attributes, huge = attributes;
            without.erase(name);
            if (event.NeedsAttributes) expectRefusal(event, without);
            wrong[name] = JsonTree::array({attributes[name]});
            expectRefusal(event, wrong);
            if (attribute.Kind == Backend::AttributeKind::Text) huge[name] = std::string(1'500'000, 'x');
            else if (attribute.Kind == Backend::AttributeKind::Integer) huge[name] = int64_t(1) << 40;
            else continue;
            expectRefusal(event, huge);
        }
    }
    EXPECT_EQ(Ada->Record(), before);
}

TEST_F(Events, RefuseRecordsWithValuesOfAnotherKind) {
    for (const auto& [key, prepare] : Valid) {
        const host::Event& event = EventOf(key);
        JsonTree attributes;
        MeetAgain();
        for (const auto& [name, value] : (attributes = prepare()).items()) {
            if (!value.is_object()) continue;
            for (const auto& [member, inner] : value.items()) {
                JsonTree wrong = attributes;
                wrong[name][member] = JsonTree::array({{{"a", JsonTree::array({1})}}});
                EXPECT_EQ(Ada->Refusal(key, wrong), int(event.Malformed)) << key << " " << member;
            }
        }
    }
}

TEST_F(Events, SurviveStrangeValues) {
    const JsonTree strange[] = {-1, INT32_MIN, INT32_MAX, 1e300, "", "\xF0\x9F\x8E\x89' OR 1=1 --", nullptr, JsonTree::array({"", -1})};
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
        JsonTree before = Ada->Record();
        EXPECT_EQ(Ada->Refusal(key, attributes), code) << key << " " << attributes.dump();
        EXPECT_EQ(Ada->Record(), before) << key;
    }
}

TEST_F(Events, NeedASignedInPlayerAndAFeatureThatIsOn) {
    auto closed = std::make_shared<host::Content>(*Content);
    closed->Configuration.Shop.IsActive = false;
    Content = closed;
    std::unique_ptr<Program> program = Start();
    EXPECT_EQ(program->Refusal("User_GetServerData"), 101);
    program->SignUp("cleo");
    EXPECT_EQ(program->Refusal("Shop_GetUserData"), 12);
    EXPECT_EQ(program->Refusal("Shop_Rob"), 101);
    EXPECT_EQ(program->Refusal("User_GetServerData"), 0);
}
