/*
 * Pins the JSON form of the records in both directions: the keys, the order of maps, the defaults,
 * and the difference between absent and empty. The expected values are written out as literals and
 * not taken from the records, so a renamed key or a changed default shows up here.
 */
#include <gtest/gtest.h>

#include "backend/records/GameConfiguration.h"
#include "backend/records/Level.h"
#include "backend/records/Social.h"
#include "backend/records/User.h"
#include "engine/data/Json.h"
#include "foundation/Engine.h"

using namespace Data;

TEST(Records, MapsKeepTheirOrderAndTheirKeys) {
    // The text names "b" before "a", which a sorted map would turn around.
    auto server = Json::Deserialize<User::Server>(
        R"({"scores":{"b":{"score":1},"a":{"score":2}},"equipments":{"20001":{"id":20001}}})");
    EXPECT_EQ(server.BestScores.begin()->first, "b");
    // The key is text in JSON and a number in the record, so "20001" has to be found as 20001.
    EXPECT_EQ(server.Equipment.at(20001)->EquipmentID, 20001);
    // The order has to survive writing as well as reading.
    EXPECT_EQ(Json::ToTree(server)["scores"].begin().key(), "b");

    auto achievement = Json::Deserialize<AchievementConfig>(R"({"Milestones":{"0.5":1,"10":2}})");
    // Keys can also be fractions: "0.5" is read as the number 0.5.
    EXPECT_EQ(achievement.Milestones.begin()->first, 0.5);
}

TEST(Records, KeepTheirDefaultsWhereTheTextIsSilent) {
    // Names neither the server nor the local settings. Both must exist nevertheless with their
    // defaults, as the next lines reach into them without a check.
    auto user = Json::Deserialize<User::User>(R"({"backendPlayerID":"p","username":"u","password":"w"})");
    EXPECT_EQ(user.Password, "w");
    EXPECT_EQ(user.Server->Level, 1);
    EXPECT_EQ(user.Server->Skins.TorvekCurrentSkin, 1001);
    EXPECT_EQ(user.LocalSettings.UIScale, 0.5f);
    // Stays null, so code can tell a shop that was never stored from an empty one.
    EXPECT_FALSE(user.LastShopState);

    // A bracket without skins has none, which is not the same as an empty list.
    EXPECT_FALSE(Json::Deserialize<User::RewardBundle>("{}").Skins);
    // The key being present is enough to set Skins, even with nothing inside.
    EXPECT_TRUE(Json::Deserialize<User::RewardBundle>(R"({"skins":{}})").Skins);
    // True without being named, so a level whose text lacks the key counts as usable for events.
    EXPECT_TRUE(Json::Deserialize<Level::LevelData>("{}").UseForEvent);
}

TEST(Records, UseTheKeysOfTheBackend) {
    EXPECT_EQ(Json::Deserialize<Shop::ShopItemInfo>(R"({"shortCode":"c","rezCost":5})").RezCost, 5);
    // Members of the same name can have different keys: ClientVersion is written as
    // "ClientVersion" in a request and as "patternVersion" in an entry. The key can't be derived
    // from the member.
    EXPECT_EQ(Json::ToTree(Challenge::Request{.ClientVersion = 160})["ClientVersion"], 160);
    EXPECT_EQ(Json::ToTree(Challenge::Entry{.ClientVersion = 160})["patternVersion"], 160);
}

// Players have it in their files.
TEST(Records, OfANewPlayerAreThese) {
    // Compares the complete tree, so a member that is added, removed or renamed fails here too.
    // Records that aren't set are written as null and not left out, as adObjective and
    // lastShopState show.
    EXPECT_EQ(Json::ToTree(User::User()),
              JsonTree::parse(R"({"backendPlayerID":"","username":"","password":"","server":{
        "backendPlayerID":"","displayName":"","friendCode":"","valid":false,"level":1,"paragonLevel":0,"xp":0,
        "tickets":{"lastTimestampDailyTicketBelowMax":0,"lastTimestampWeeklyTicketBelowMax":0,
                   "lastTimestampDailyTicketAdBoost":0,"lastTimestampWeeklyTicketAdBoost":0},
        "scores":{},"currencies":{"ruvizaz":0,"rez":0,"dailyTicket":0,"weeklyTicket":0},"externalIDs":{},"equipments":{},
        "lastMissionLevelID":"","lastMissionLevelCheck":0,"missions":{},
        "skins":{"torvekCurrentSkin":1001,"lunsaCurrentSkin":2001,"inventory":{}},"stats":{"allStats":{},"checkpoints":{}},
        "tutorials":{"completeTutorials":0,"completedStatTutorials":[],"powerupsTutorials":{}},
        "objectives":{"dailyObjectives":{},"adObjective":null,"nextDailyRefillTime":0},
        "dailyRewardCount":0,"lastDailyReward":0,"maxFriends":0,"achievements":{},
        "settings":{"language":-1,"musicVolume":1,"sfxVolume":1,"voiceVolume":1},"tag":0,"hasGuestAccount":false,
        "bestDailyRank":0,"bestWeeklyRank":0,"consentData":0,"consentAds":0,"lastPlayedDailyID":"","lastPlayedWeeklyID":"",
        "claimedLinkReward":false},
        "services":[],"seenLinkRemind":false,"lastShopState":null,
        "localSettings":{"UIScale":0.5,"LastReminderCelebration":0,"LastReminderCelebrationMS":0,
                         "UnsentAnalyticsConsent":0}})"));
}
