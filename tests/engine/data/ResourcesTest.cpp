/*
 * Checks the lookup of resources over an ordered list of root folders. Files are written to a
 * temporary folder, the roots are set, and assets are loaded by a path without extension. The
 * roots are shared state, so the test empties them at its end.
 */
#include "engine/data/Resources.h"

#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "support/TemporaryFolder.h"

using namespace engine;
using testing::ElementsAre;

TEST(Resources, FindsTheFirstRootAndRefusesPathsThatLeave) {
    TemporaryFolder folder;
    Files::Write(folder.Path + "/built/texts/hello.txt", "built");
    Files::Write(folder.Path + "/written/texts/hello.txt", "written");
    Files::Write(folder.Path + "/written/texts/other.json", "{}");
    Files::Write(folder.Path + "/secret.txt", "");
    Resources::SetRoots({folder.Path + "/built", folder.Path + "/written"});

    auto text = Resources::Load<TextAsset>("texts/hello");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->Text, "built");
    EXPECT_EQ(text, Resources::Load<TextAsset>("texts/hello"));
    EXPECT_FALSE(Resources::Load<TextAsset>("texts/absent"));
    // hello.txt lies under both roots but is listed once.
    EXPECT_THAT(Resources::List(typeid(TextAsset), "texts"), ElementsAre("texts/hello", "texts/other"));

    std::vector<std::string> messages;
    int listener = Log::Listen([&](const LogEntry& entry) { messages.push_back(entry.Message); });
    // Five refused paths give four messages, because the last repeats the first and is reported
    // only once.
    for (std::string path : {"../secret", "/secret", "texts/../../secret", "texts/a\nb", "../secret"})
        EXPECT_FALSE(Resources::Load<TextAsset>(path));
    Log::Deliver();
    Log::StopListening(listener);
    EXPECT_EQ(messages.size(), 4u);
    Resources::SetRoots({});
}
