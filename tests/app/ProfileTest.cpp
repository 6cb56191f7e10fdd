#include "app/Profile.h"

#include "app/Options.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "services/LocalInviteLinks.h"
#include "support/TemporaryFolder.h"

TEST(Profile, ServesOneGameAtATimeAndKeepsTheLinkOfAnother) {
    std::string before = engine::Files::DataFolder();
    TemporaryFolder folder;
    Options second = Options::Parse({"--profile", folder.Path, "--link", "https://vazi.invalid/abcd"});
    {
        Profile first(Options::Parse({"--profile", folder.Path}));
        EXPECT_THROW(Profile{second}, std::runtime_error);
    }
    Profile later(Options::Parse({"--profile", folder.Path}));
    std::vector<std::string> received;
    for (int start = 0; start < 2; ++start) {
        LocalInviteLinks links;
        links.OnLinkReceived.AddForever([&](const std::string& link) { received.push_back(link); });
        engine::Loop::Frames(3);
    }
    EXPECT_THAT(received, testing::ElementsAre("https://vazi.invalid/abcd"));
    engine::Files::SetDataFolder(before);
}
