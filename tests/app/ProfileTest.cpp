/*
 * Tests who may use a data folder and what is found in it. The first test has two games want the
 * same profile and follows the link of the one turned away; the others start from an earlier
 * folder that is moved, in use or no longer needed. They change the global data folder, so each
 * puts it back.
 */
#include "app/Profile.h"

#include <filesystem>

#include "app/Options.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "services/LocalInviteLinks.h"
#include "support/TemporaryFolder.h"

TEST(Profile, ServesOneGameAtATimeAndKeepsTheLinkOfAnother) {
    std::string before = engine::Files::DataFolder();
    TemporaryFolder folder;
    Options second = Options::Parse({"--profile", folder.Path, "--link", "https://tumblegrove.invalid/abcd"});
    {
        Profile first(Options::Parse({"--profile", folder.Path}));
        // Thrown while the first profile is still alive; the link of the refused game must
        // nevertheless reach the later one.
        EXPECT_THROW(Profile{second}, std::runtime_error);
    }
    Profile later(Options::Parse({"--profile", folder.Path}));
    std::vector<std::string> received;
    // Three starts for two links: the last has nothing new to deliver, so a link handed out twice
    // would show up in the list.
    for (int start = 0; start < 3; ++start) {
        LocalInviteLinks links;
        if (start == 0) LocalInviteLinks::KeepForNextStart("https://tumblegrove.invalid/efgh");  // while it loads
        links.OnLinkReceived.AddForever([&](const std::string& link) { received.push_back(link); });
        engine::Loop::Frames(3);
    }
    EXPECT_THAT(received, testing::ElementsAre("https://tumblegrove.invalid/abcd", "https://tumblegrove.invalid/efgh"));
    engine::Files::SetDataFolder(before);
}

// Each file holds its own path as its contents, so what Start returns tells which file the player
// has ended up with.
class EarlierFolder : public testing::Test {
protected:
    EarlierFolder() {
        engine::Files::SetDataFolder(_home.Path + "/tumblegrove");
        Keep("vazi/game.json");
        Keep("vazi/profiles/guest/game.json");
    }
    // Runs before the members are destroyed, so the data folder no longer points into the
    // temporary one when that goes.
    ~EarlierFolder() override { engine::Files::SetDataFolder(_before); }

    void Keep(const std::string& file) const { engine::Files::Write(_home.Path + "/" + file, file); }
    static std::string Start(const std::vector<std::string>& options) {  // gives the file that the player finds
        Profile profile(Options::Parse(options));
        return engine::Files::Read("game.json").value_or("nothing");
    }

    // Filled before the constructor's body sets another folder, and so keeps the one to go back
    // to.
    std::string _before = engine::Files::DataFolder();
    TemporaryFolder _home;
};

TEST_F(EarlierFolder, ComesAlongWithAllPlayers) {
    EXPECT_EQ(Start({"--profile", "guest"}), "vazi/profiles/guest/game.json");
    // Starting as guest has changed the data folder; the second start must begin from the same
    // place as the first.
    engine::Files::SetDataFolder(_home.Path + "/tumblegrove");
    EXPECT_EQ(Start({}), "vazi/game.json");
    EXPECT_FALSE(std::filesystem::exists(_home.Path + "/vazi"));
}

TEST_F(EarlierFolder, StaysWhileSomebodyPlaysInIt) {
    // Holds a profile inside the earlier folder for the whole test, so that the start below meets
    // it in use.
    const Profile guest(Options::Parse({"--profile", _home.Path + "/vazi/profiles/guest"}));
    engine::Files::SetDataFolder(_home.Path + "/tumblegrove");
    EXPECT_THROW(Start({}), std::runtime_error);
    EXPECT_TRUE(std::filesystem::exists(_home.Path + "/vazi/game.json"));
}

TEST_F(EarlierFolder, NeverReplacesAPlayer) {
    // With a game already in the new folder, that one is found and the earlier one stays where it
    // was.
    Keep("tumblegrove/game.json");
    EXPECT_EQ(Start({}), "tumblegrove/game.json");
    EXPECT_TRUE(std::filesystem::exists(_home.Path + "/vazi/game.json"));
}
