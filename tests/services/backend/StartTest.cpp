/*
 * Sends one player's start-up requests in order and checks a few members of each reply.
 */
#include "backend/records/Cheats.h"
#include "services/backend/BackendTest.h"

using testing::HasSubstr;
using Kind = BackendRequest::Kind;

// All that the game asks for before its menu appears.
TEST_F(BackendTest, LetsAStartUpThrough) {
    EXPECT_EQ(Ada->Record()["backendPlayerID"], Ada->Player);
    EXPECT_EQ(Ada->Ask("User_SetConsent", {{"analytics", 1}, {"ads", 2}})["ads"], 2);
    EXPECT_TRUE(Ada->Ask("User_GuestAccountPresent")["data"]["hasGuestAccount"].get<bool>());
    JsonTree configuration = Ada->Ask(
        "GameConfiguration_Get", {{"configType", "default"}, {"clientVersion", Backend::ClientVersion}})["configData"];
    // An equal version passes too; only a configuration that names a later version than the one
    // just sent fails.
    EXPECT_LE(configuration["CurrentClientVersion"], Backend::ClientVersion);
    JsonTree data = Ada->Ask("User_GetInitData");
    // A null member fails like a missing one, while an empty list passes. The name is printed on
    // failure because all seven share this one check.
    for (const char* member :
         {"levels", "events", "friends", "friendRequests", "challenges", "rewards", "celebrationData"})
        EXPECT_TRUE(data.contains(member) && !data[member].is_null()) << member;
    EXPECT_TRUE(Ada->Ask("LootBox_GetLootBoxes")["userLootBoxData"]["lootBoxes"].empty());
    EXPECT_FALSE(Ada->Record()["achievements"].empty());
    EXPECT_FALSE(Ada->Ask("Shop_ListAvailableItems", {{"clientVersion", Backend::ClientVersion}})["items"].empty());
}
