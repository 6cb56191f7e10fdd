/*
 * Holds the vocabulary shared with the backend: a table of callable events with their typed
 * attributes, a list of message codes, and the builders of board and ghost names. Both tables are
 * private to this code and are reached through the functions at the end. Those hand out read-only
 * views or pointers into storage that lives as long as the program, so callers copy and free
 * nothing.
 */
#include "backend/request/Contract.h"

#include <algorithm>

namespace Backend {

namespace {

constexpr EventAttribute Text(std::string_view name) { return {name, AttributeKind::Text}; }
constexpr EventAttribute Integer(std::string_view name) { return {name, AttributeKind::Integer}; }  // also flags
// For a value that is itself a JSON object: Level_Begin takes a whole record as startLevelData
// instead of one attribute for each member.
constexpr EventAttribute JsonObject(std::string_view name) { return {name, AttributeKind::Object}; }
// Of every event that costs something: what the player was asked for. Nobody pays more.
constexpr EventAttribute AgreedPrice = Integer("price");

// The order of attributes matters: request functions pass bare values without names, so eventType
// and then price for Event_RefillTickets has to agree with the order here. An event without
// attributes still needs a row, or FindEvent will not know it. The vectors inside are filled when
// the program starts, not at compile time, so initializers of static objects in other files cannot
// count on this table.
const EventInfo EventTable[] = {
    {"AdBoost", {Integer("context")}},
    {"Celebration_GetNext", {}},
    {"Challenge_Accept", {Text("challengeID")}},
    {"Challenge_GetRandomPlayer", {}},
    {"Challenge_GetRequests", {}},
    {"Challenge_GetReward", {Text("challengeID")}},
    {"Challenge_Reject", {Text("challengeID")}},
    {"Challenge_Request", {JsonObject("requestData")}},
    {"Cheats", {Integer("cheatType"), JsonObject("cheatData")}},
    {"DailyRewards_Claim", {Integer("clientVersion")}},
    {"Equipment_Equip", {Integer("equipmentID")}},
    {"Equipment_SetSeen", {Integer("equipmentID")}},
    {"Equipment_Unequip", {Integer("equipmentID")}},
    {"Equipment_UpgradeEquipment", {Integer("equipmentID"), AgreedPrice}},
    {"Event_GetCurrent", {}},
    {"Event_GetCurrentAndDone", {}},
    {"Event_LeaderboardPlayerCount", {Text("leaderboardCode")}},
    {"Event_RefillTickets", {Integer("eventType"), AgreedPrice}},
    {"Event_UploadGhost", {Text("eventID"), Text("ghost")}},
    {"Friend_AcceptAll", {}},
    {"Friend_AcceptRequest", {Text("friendID")}},
    {"Friend_CreateRequestByCode", {Text("friendCode")}},
    {"Friend_CreateRequestByID", {Text("friendID")}},
    {"Friend_Delete", {Text("friendID")}},
    {"Friend_FindFriendByName", {Text("name")}},
    {"Friend_GetFriends", {}},
    {"Friend_GetRandomPlayers", {}},
    {"Friend_GetRequests", {}},
    {"Friend_RejectAll", {}},
    {"Friend_RejectRequest", {Text("friendID")}},
    {"GameConfiguration_Get", {Text("configType"), Integer("clientVersion")}},
    {"Ghost_Get", {Text("ghostID")}},
    {"Ghost_SaveAnalyticalGhost", {JsonObject("ghostData")}},
    {"Ghost_SaveGhost", {JsonObject("ghostData")}},
    {"Leaderboard_SetLevelScore",
     {Text("levelID"), Integer("score"), Integer("torvekSkin"), Integer("lunsaSkin"), Integer("level"), Text("loadout"),
      Integer("tag")}},
    {"Leaderboard_SetRaceScore",
     {Text("eventID"), Integer("score"), Integer("torvekSkin"), Integer("lunsaSkin"), Integer("level"), Text("loadout"),
      Integer("tag")}},
    {"Leaderboard_SetTimedScore",
     {Text("eventID"), Integer("score"), Integer("torvekSkin"), Integer("lunsaSkin"), Integer("level"), Text("loadout"),
      Integer("tag")}},
    {"Level_Begin", {JsonObject("startLevelData")}},
    {"Level_End", {JsonObject("endLevelData")}},
    {"Level_GetLevelsData", {}},
    {"LootBox_GenerateFanChest", {Integer("adFanChest")}},
    {"LootBox_GenerateMission", {}},
    {"LootBox_GetLootBoxes", {}},
    {"LootBox_OpenFanChest", {Text("fanChestId"), Integer("version")}},
    {"LootBox_OpenLootBox", {Text("lootBoxID"), Integer("withRez"), Integer("clientVersion"), AgreedPrice}},
    {"LootBox_StartUnlockLootBox", {Text("lootBoxID")}},
    {"Objective_Cancel", {Integer("slot"), Integer("isAdObjective")}},
    {"Objective_ClaimReward", {Integer("slot"), Integer("isAdObjective")}},
    {"Objective_GetObjectives", {}},
    {"Objective_Refill", {Integer("slot"), AgreedPrice}},
    {"Public_GetUserByCode", {Text("friendCode")}},
    {"Public_GetUserByID", {Text("backendPlayerID")}},
    {"Public_GetUsersByIDs", {Text("backendPlayerIDs")}},  // a list as JSON text
    {"Rewards_Claim", {Text("rewardID")}},
    {"Rewards_Get", {}},
    {"Rewards_GetBundleData", {}},
    {"Rewards_GetBundleDataWithLeaderboardPlayerCount", {Text("leaderboardCode")}},
    {"Shop_BuyEquipment", {Integer("index"), Integer("equipmentID"), Integer("amount"), AgreedPrice}},
    {"Shop_BuyGood", {Text("shortCode"), Text("currencyShortCode"), Integer("clientVersion"), AgreedPrice}},
    {"Shop_BuySkin", {Integer("skinID"), AgreedPrice}},
    {"Shop_BuySkinFromShop", {Integer("skinID"), AgreedPrice}},
    {"Shop_ConsumeGoods", {Integer("clientVersion")}},
    {"Shop_GetUserData", {Integer("clientVersion")}},
    {"Shop_ListAvailableItems", {Integer("clientVersion")}},
    {"Skins_Set", {Integer("skinID")}},
    {"Skins_Unlock", {Integer("skinID"), AgreedPrice}},
    {"Tutorial_ClaimFreeRez", {}},
    {"User_ChangeName", {Text("name"), AgreedPrice}},
    {"User_ClaimAchievementRewards", {JsonObject("stats")}},
    {"User_ClaimLinkReward", {}},
    {"User_GetAchievements", {}},
    {"User_GetInitData", {}},
    {"User_GetServerData", {}},
    {"User_GuestAccountPresent", {}},
    {"User_RequestLevelUp", {Integer("clientVersion")}},
    {"User_SaveSettings", {JsonObject("settings")}},
    {"User_SetConsent", {Integer("analytics"), Integer("ads")}},
    {"User_UpdateStat", {JsonObject("statData")}},
    {"User_UpdateStatsAndTutorials", {JsonObject("stats"), JsonObject("tutorials")}},
};

// These codes are kept apart from the event keys because some texts occur in both:
// Friend_AcceptRequest above is asked by the client, here it is a message that reaches it.
constexpr std::string_view MessageTable[] = {
    "User_GainXP",
    "User_ProgressObjective",
    "User_ReduceShopEquipment",
    "User_AchievementReached",
    "Challenge_Request",
    "Challenge_Accept",
    "Challenge_Reject",
    "Challenge_End",
    "Challenge_RewardUpdate",
    "Challenge_Expired",
    "Friend_AcceptRequest",
    "Friend_CreateRequest",
    "Friend_RejectRequest",
    "Reward_Acquired",
};

}  // namespace

std::span<const EventInfo> Events() { return EventTable; }

// Null for an unknown key, so check the result before use. The match is exact, case included:
// "Level_End" is found, "level_end" is not. The pointer leads to the table's own row, not to a
// copy.
const EventInfo* FindEvent(std::string_view key) {
    // Compares the Key member from the top down, so rows need no sorting; of two rows with the
    // same key the first would win.
    auto found = std::ranges::find(EventTable, key, &EventInfo::Key);
    return found != std::end(EventTable) ? &*found : nullptr;
}

std::span<const std::string_view> MessageCodes() { return MessageTable; }

// The part before the first dot has to stay equal to LevelBoards, the name that new high scores of
// levels come under. Level "12" gives "LEVELS.levelID.12".
std::string LevelBoard(const std::string& level) { return "LEVELS.levelID." + level; }
std::string RaceBoard(const std::string& event) { return "RACE_EVENT.eventID." + event; }
std::string TimedBoard(const std::string& event) { return "TIMED_EVENT.eventID." + event; }
// Event "7" and player "abc" give "EV7-abc", so a player has one ghost name per event.
std::string EventGhost(const std::string& event, const std::string& player) { return "EV" + event + "-" + player; }

}  // namespace Backend
