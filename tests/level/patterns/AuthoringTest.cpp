/*
 * Runs the pattern tool as a separate program and checks both its complaints and the patterns it
 * writes. SetUp lays out a content folder in a temporary place, Author writes one source file
 * there and runs the tool on it, and Authored loads the result so that Build can turn it into a
 * scene. Author has to succeed before Authored is called. The last test leaves the tool aside and
 * measures the shipped patterns.
 */
#include <fstream>
#include <sstream>

#include "engine/data/Files.h"
#include "level/BuiltPattern.h"
#include "level/objects/AwakeTrigger.h"
#include "level/selectors/Selector.h"
#include "support/TemporaryFolder.h"

namespace {
namespace fs = std::filesystem;

// Runs the tool on the game's tables, one gate, and one pattern of the test's.
class AuthoringTest : public BuiltPattern {
protected:
    void SetUp() override {
        BuiltPattern::SetUp();
        fs::path content = Program.parent_path() / "content";
        // The tool's own source folder is real, so tests can write to it, while the large shared
        // content is only linked.
        fs::create_directories(Root / "content/patterns/own");
        for (const char* shared : {"art", "templates", "patterns/kinds.json", "patterns/worlds.json"})
            fs::create_symlink(content / shared, Root / "content" / shared);
        fs::copy(content / "patterns/gates/Checkpoint.json", Root / "content/patterns/own");
    }

    // What the tool complains of; empty when all went well. `changes` are laid over a sound pattern.
    std::string Author(const std::string& changes) {
        JsonTree source = Json::Parse(R"({"In": "EM", "Worlds": "3+", "Way": [[0, 0, 400], [1500, 0, 400]],
                                          "Crate": [500, 90], "Chest": [900, 90]})");
        // A merge patch replaces arrays whole and removes a member that is set to null, which is
        // how `"Crate": null` takes the crate away.
        source.merge_patch(Json::Parse("{" + changes + "}"));
        std::ofstream(Root / "content/patterns/own/My_Try.json") << source;
        // The tool runs inside the temporary folder, so its relative paths stay there. Its two
        // output streams go to separate files, and only the errors are read back.
        std::string command = fmt::format("cd '{}' && '{}/tools/patterns/patterns' content built plans >said 2>errors",
                                          Root.string(), Program.string());
        bool hasFailed = std::system(command.c_str()) != 0;
        std::stringstream errors;
        errors << std::ifstream(Root / "errors").rdbuf();
        // Exit status and error text must agree: a failure without a reason is as wrong as a
        // complaint with a successful exit.
        EXPECT_EQ(hasFailed, !errors.str().empty());
        return errors.str();
    }
    std::shared_ptr<PatternData> Authored() {
        // The whole name is written out, so the tool has to arrive at the same one each time. If
        // the file is absent, value() throws and the test fails.
        fs::path file = Root / "built/patterns/built/My_Try_1e84ead9b1e8925eb93e2ad4f8d5a595.json";
        return Json::Deserialize<std::shared_ptr<PatternData>>(Files::Read(file).value());
    }

    // Root is initialised from Folder, and members are initialised in the order they are declared,
    // so Folder has to stay first.
    TemporaryFolder Folder;
    fs::path Root = Folder.Path;
    // Found through the running test itself, so the working directory does not matter. The tools
    // are looked for beside the test program, the content one folder higher.
    fs::path Program = fs::canonical("/proc/self/exe").parent_path();
};

TEST_F(AuthoringTest, RefusesWhatBreaksARuleWithFileAndReason) {
    // Each entry changes the sound pattern in one respect and names a part of the message it
    // should cause. For instance, the second makes the exit 300 wide against an entry of 400, and
    // the third shortens the way to 1200.
    std::pair<const char*, const char*> cases[] = {
        {R"("Wya": [])", "\"Wya\" means nothing"},
        {R"("Way": [[0, 0, 400], [1500, 0, 300]])", "at both ends"},
        {R"("Way": [[0, 0, 400], [1200, 0, 400]])", "1200 long"},
        {R"("Way": [[0, 0, 400], [700, 0, 380], [1500, 0, 400]])", "needs 400"},
        {R"("Way": [[0, 0, 400], [1500, 400, 400]])", "E allows 20"},
        {R"("Way": [[0, 0, 400], [600, 0, 400], [800, 28, 400], [1500, 28, 400]])", "radius"},
        {R"("Islands": [[[600, -150], [700, -100], [800, -150], [700, -250]]])", "crosses itself"},
        {R"("Orbs": [[700, 190]])", "orbs run into the ground"},
        {R"("Crate": null)", "needs a crate"},
        {R"("In": "E+")", "Spots"},
        {R"("Things": [{"Is": "piano", "At": [700, 0]}])", "knows no \"piano\""},
        {R"("Things": [{"Is": "burr", "At": [200, "floor"]}])", "within 300 of an end"},
        {R"("Things": [{"Is": "burr", "At": [700, 100]}])", "from the orbs"},
        {R"("Things": [{"Is": "burr", "At": [700, "island"]}])", "no island at 700"},
        {R"("Things": [{"Is": "burr", "At": [700, "floor"], "In": "X"}])", "none of its difficulties"},
        {R"("Things": [{"Is": "grill", "At": [700, "floor"], "Wake": 300}])", "cannot be woken"},
        {R"("Things": [{"Is": "burr", "At": [500, -190]}, {"Is": "surface", "At": [900, "floor"]}])", "one kind"},
    };
    // The message must name the source file as well as the reason, so an author knows where to
    // look.
    for (auto [changes, reason] : cases)
        EXPECT_THAT(Author(changes), testing::AllOf(testing::HasSubstr("My_Try.json: "), testing::HasSubstr(reason)));
}

TEST_F(AuthoringTest, ThingsStandWalkTurnAndWakeAsTheFileSays) {
    ASSERT_EQ(Author(R"("Things": [
        {"Is": "spring", "At": [400, "ceiling"], "BounceSpeed": 123},
        {"Is": "wire", "At": [700, 0], "In": "M", "Size": [96, 32], "Turn": {"Speed": 90, "RotateDegree": 360, "ForceUseTime": true},
         "Track": {"Through": [[700, 150]], "Speed": 60}},
        {"Is": "cannon", "At": [1000, -100], "Wake": 350}])"),
              "");
    auto data = Authored();
    // "3+" leaves the first two worlds without weight and gives 10 from the third on, except for
    // the last, which stays at 0.
    EXPECT_EQ(data->ThemeWeights, (std::vector{0, 0, 10, 10, 10, 10, 10, 10, 10, 10, 0}));
    // The wire is marked "M", so the easy build has one selector fewer. The builds stand thousands
    // apart to keep out of each other's way.
    EXPECT_EQ(All<Selector>(Build(data, {0, 5000}, Difficulty::Easy, Theme::Zoo)).size() + 1,
              All<Selector>(Build(data, {0, 9000}, Difficulty::Medium, Theme::Zoo)).size());

    Pattern& pattern = Build(data, {0, 0}, Difficulty::Medium, Theme::Zoo);
    // Selectors come in the order of the file's "Things": 0 is the spring, 1 the wire and 2 the
    // cannon.
    auto spawned = [&](size_t index) { return All<Selector>(pattern).at(index)->Spawned(); };
    Loop::Frames(60);
    // The file measures heights from the middle of the way, while the built pattern has that
    // middle at y = 200. With a way 400 high the ceiling is therefore at 400, and the spring hangs
    // from it upside down.
    EXPECT_NEAR(spawned(0)->Node().Position().y, 400, 8);
    EXPECT_NEAR(spawned(0)->Node().Up().y, -1, 1e-4);
    EXPECT_EQ(spawned(0)->PatternObjectData->AdditionalData.Number("BounceSpeed"), 123);
    // One second at 60 lifts the wire from 200 to 260, and in the same time it turns by 90.
    EXPECT_NEAR(spawned(1)->Node().Position().y, 260, 3);
    EXPECT_NEAR(spawned(1)->Node().Rotation(), 90, 3);
    EXPECT_EQ(dynamic_cast<ResizableObject*>(spawned(1))->Size().x, 96);
    // "Wake" is a distance ahead of the thing: 1000 - 350 = 650, in the middle of the way.
    EXPECT_EQ(spawned(2)->AwakeTrigger->Node().Position(), Vector2(650, 200));
}

TEST_F(AuthoringTest, ShippedPatternsAreAsLongAsTheGameMeasuresThem) {
    for (const auto& data : Shipped()) {
        // Only the connections and the distance track are kept, as the length can be measured
        // without the rest. Shipped returns fresh data, so cutting it down harms no other test.
        std::erase_if(data->Objects, [](const auto& object) {
            return !object->TemplateId.starts_with("Other_Connection") && object->TemplateId != "Other_DistanceTrack";
        });
        EXPECT_NEAR(Build(data).Length, data->Length, 1) << data->Name;
    }
}
}  // namespace
