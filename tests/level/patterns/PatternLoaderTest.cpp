/*
 * Runs PatternLoader on files in a temporary folder and notes the name of each pattern it reports
 * in one string, so that order and repeats can be seen. AddFile writes a pattern and remembers it
 * for the list; MakeLoader writes that list and must therefore come after it. The tests cover the
 * pace of loading, pausing, requests made while another is running, and files that are of no use.
 */
#include "level/patterns/PatternLoader.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

class PatternLoaderTest : public testing::Test {
protected:
    using Theme = ThemeManager::ThemeType;

    // Without a text of its own the file gets an entry and an exit, the least that the loader
    // accepts. Empty themes make it a starter pattern.
    void AddFile(const std::string& name, std::vector<Theme> themes, std::optional<std::string> text = {}) {
        PatternData pattern;
        pattern.Name = name;
        for (const char* end : {"Other_ConnectionEntry", "Other_ConnectionExit"})
            pattern.Objects.push_back(std::make_shared<PatternObjectData>(end));
        std::ofstream(_folder.Path + "/" + name + ".json") << text.value_or(Json::Serialize(pattern));
        _list.PatternAssetDatas.push_back({themes, name});
    }
    // The second root is the game's own content, found beside the folder of the test program.
    // Another listName changes only what the loader asks for, as the file is still written as
    // list.json.
    PatternLoader& MakeLoader(const std::string& listName = "list") {
        std::ofstream(_folder.Path + "/list.json") << Json::Serialize(_list);
        auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
        Resources::SetRoots({_folder.Path, program.parent_path() / "content"});
        auto& loader = *SceneObject::Create("Loader")->Add<PatternLoader>();
        loader.PatternListName = listName;
        loader.OnLoadedPattern.AddForever([this](const auto& pattern) { Loaded += pattern->Name + " "; });
        return loader;
    }
    // The members are destroyed after this, so the roots are put back while the temporary folder
    // is still there.
    void TearDown() override { UseGameContent(); }

    std::string Loaded;

private:
    TemporaryFolder _folder;
    PatternListData _list;
};

TEST_F(PatternLoaderTest, ReadsWhatIsAskedForOnceAndOneInAFrame) {
    AddFile("common", {});
    AddFile("zoo", {Theme::Zoo});
    AddFile("both", {Theme::Zoo, Theme::Vape});
    AddFile("beach", {Theme::Beach});
    PatternLoader& loader = MakeLoader();
    loader.LoadStarterPatterns();
    // The loader is still busy with the starters. Were this request kept for later, Zoo would be
    // loaded by the check below.
    loader.LoadThemePatterns(Theme::Zoo);  // dropped
    EXPECT_EQ(Loaded, "common ");
    loader.PauseLoading = true;
    // "common" has been read already, but the loader needs one more unpaused frame to call the
    // starters done.
    Loop::Frames(5);
    EXPECT_FALSE(loader.AreStarterPatternsLoaded());
    loader.PauseLoading = false;
    Loop::Frames(3);
    EXPECT_TRUE(loader.AreStarterPatternsLoaded());
    EXPECT_FALSE(loader.IsThemeLoaded(Theme::Zoo));

    loader.LoadThemePatterns(Theme::Zoo);
    Loop::Frames(3);
    EXPECT_TRUE(loader.IsThemeLoaded(Theme::Zoo));
    EXPECT_EQ(Loaded, "common both zoo ");
    // Reads the rest within the call, without a frame in between. "both" fits two themes and is
    // still not read a second time.
    loader.LoadUnloadedPatterns();
    EXPECT_EQ(Loaded, "common both zoo beach ");
}

TEST_F(PatternLoaderTest, LeavesOutWhatCannotBePlayed) {
    // In turn: nothing, JSON that breaks off, a list instead of an object, no objects, an object
    // that is null, and an entry without an exit.
    const char* broken[] = {
        "",   "{\"Objects\": [",        "[1]",
        "{}", R"({"Objects": [null]})", R"({"Objects": [{"TemplateId": "Other_ConnectionEntry"}]})"};
    for (size_t i = 0; i < std::size(broken); ++i) AddFile(std::to_string(i), {}, broken[i]);
    AddFile("huge", {}, std::string(5'000'000, ' ') + "{}");
    AddFile("sound", {});
    PatternLoader& loader = MakeLoader();
    // The counter is not reset for this test, so only the difference counts: six broken files and
    // the huge one make 7.
    int errors = Log::ErrorCount();
    loader.LoadStarterPatterns();
    Loop::Frames(10);
    EXPECT_TRUE(loader.AreStarterPatternsLoaded());
    EXPECT_EQ(Loaded, "sound ");
    EXPECT_EQ(Log::ErrorCount() - errors, 7);

    PatternLoader& withoutList = MakeLoader("missing");
    withoutList.LoadStarterPatterns();
    // No frame has passed since the request: with no list there is nothing to wait for, and a game
    // waiting for its starters must not hang.
    EXPECT_TRUE(withoutList.AreStarterPatternsLoaded());
}
