/*
 * Checks where the game configuration comes from: the backend's reply, the copy cached on the
 * device, or the file built into the game. The manager keeps its state in statics, so the tests
 * call Reset to make it choose its source again. Whichever source is damaged or empty, Instance
 * has to give a usable object.
 */
#include "backend/user/GameConfigurationManager.h"

#include "backend/ScriptedClient.h"
#include "engine/data/Resources.h"
#include "simulation/run/GameManager.h"

namespace {

class ConfigurationTest : public ScriptedGame {
protected:
    // The roots are global and would otherwise still point to this test's folder when the next
    // test runs.
    ~ConfigurationTest() override { Resources::SetRoots({}); }
    static void SetBuiltIn(const std::string& text) {
        Files::Write("content/GameConfiguration.json", text);
        Resources::SetRoots({Files::DataFolder() + "/content"});
    }
    // Scripts a reply with the given client version and lets it arrive. The manager keeps what it
    // received, so a later call replaces the version of an earlier one.
    void Fetch(int clientVersion) {
        Client->On("GameConfiguration_Get",
                   {{"scriptData",
                     {{"configData", {{"ConfigType", "default"}, {"CurrentClientVersion", clientVersion}}},
                      {"serverVersion", "7"}}}});
        GameConfigurationManager::UpdateConfigFromServer("default");
        Frames(3);
    }
};

}  // namespace

TEST_F(ConfigurationTest, ComesFromTheBackendThenFromTheCacheThenFromTheGame) {
    // The entry marked IsCurrent is taken, although another one stands before it.
    SetBuiltIn(R"([{"ConfigType":"old"},{"ConfigType":"built-in","IsCurrent":true}])");
    EXPECT_EQ(GameConfigurationManager::Instance()->ConfigType, "built-in");
    EXPECT_FALSE(GameConfigurationManager::IsInitialized());

    Fetch(Backend::ClientVersion);
    EXPECT_TRUE(GameConfigurationManager::IsInitialized());
    EXPECT_TRUE(GameConfigurationManager::IsVersionOK());
    EXPECT_EQ(GameConfigurationManager::ServerVersion(), "7");
    // A configuration that names a version one above this client's means that the client is too
    // old.
    Fetch(Backend::ClientVersion + 1);
    EXPECT_FALSE(GameConfigurationManager::IsVersionOK());

    GameConfigurationManager::Reset();
    EXPECT_FALSE(GameConfigurationManager::IsInitialized());
    EXPECT_EQ(GameConfigurationManager::Instance()->ConfigType, "built-in");  // a tool: there is no game
    UserSurroundings::Use(nullptr);
    GameManager* game = SceneObject::Create("game")->Add<GameManager>();
    for (bool isEditing : {true, false}) {
        game->IsEditing = isEditing;
        GameConfigurationManager::Reset();
        // While editing, the built-in file is read, which names no version and so gives 0.
        // Otherwise the cache is read, which holds the last fetched version, ClientVersion + 1.
        EXPECT_EQ(GameConfigurationManager::Instance()->CurrentClientVersion,
                  isEditing ? 0 : Backend::ClientVersion + 1);
    }

    GameConfigurationManager::Reset();
    Files::Remove("gameConfiguration.json");
    // A cache that cannot be parsed is passed over, and the built-in file serves again.
    Files::Write("gameConfiguration.json", "damaged");
    EXPECT_EQ(GameConfigurationManager::Instance()->ConfigType, "built-in");
}

TEST_F(ConfigurationTest, IsNeverMissing) {
    // An entry without fields and without IsCurrent still gives a configuration, with default
    // values.
    SetBuiltIn("[{}]");
    EXPECT_EQ(GameConfigurationManager::Instance()->Player.MaxLevel, 0);
    GameConfigurationManager::Reset();
    // With a built-in file that cannot be parsed there is no source left, and Instance still must
    // not be null.
    SetBuiltIn("{broken");
    EXPECT_EQ(GameConfigurationManager::Instance()->Player.MaxLevel, 0);

    // A reply without one changes nothing.
    Client->On("GameConfiguration_Get", {{"scriptData", JsonTree::object()}});
    GameConfigurationManager::UpdateConfigFromServer("default");
    Frames(3);
    EXPECT_FALSE(GameConfigurationManager::IsInitialized());
    // The reply came but held no configuration, which is shown to the player once.
    EXPECT_EQ(Around->Shown.size(), 1u);
}
