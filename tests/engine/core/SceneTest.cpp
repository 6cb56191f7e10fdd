/*
 * Writes two small scenes into a temporary folder, makes it the root of the resources and checks
 * when loads replace, join and wake scenes. A request takes effect only when the loop runs, so
 * each load is followed by frames. The Worms in the scenes show what is awake, and their endless
 * tasks show whether anything is left running.
 */
#include "engine/core/Scene.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"
#include "engine/core/Time.h"
#include "engine/data/Resources.h"
#include "support/TemporaryFolder.h"

using namespace engine;

namespace {
// Works in the background from its first moment.
class Worm : public Component {
public:
    void OnWake() override { StartTask(Dig()); }
    // Never ends by itself; somebody has to stop it, or it stays in the count of the TaskRunner.
    Task Dig() {
        while (true) co_await NextFrame();
    }
};

// Each look at it takes seven milliseconds.
class SlowClock : public Clock {
public:
    // Time passes only by being read, so a measured span depends on the number of looks and not on
    // the speed of the machine.
    int64_t Monotonic() const override { return _now += 7'000'000; }

private:
    mutable int64_t _now = 0;
};

class SceneTest : public testing::Test {
protected:
    SceneTest() {
        std::filesystem::create_directory(_folder.Path + "/scenes");
        // A and B are active, C is not: of three Worms two can be found.
        Write("One", R"({"A": {"Worm": {}, "children": {"B": {"Worm": {}}}}, "C": {"active": false, "Worm": {}}})");
        Write("Two", R"({"D": {"Worm": {}}})");
        Resources::SetRoots({_folder.Path});
    }
    void TearDown() override {
        Clock::Replace(nullptr);
        Loop::Clear();
        Resources::SetRoots({});
    }
    void Write(const std::string& name, const std::string& text) {
        std::ofstream(_folder.Path + "/scenes/" + name + ".json") << text;
    }
    TemporaryFolder _folder;
};
}  // namespace

COMPONENT(Worm, Component)

TEST_F(SceneTest, LoadingAloneReplacesTheOthersAtTheNextFrame) {
    Scenes::Load("One");
    EXPECT_EQ(Scenes::Count(), 0);
    Loop::Frames(1);
    Ref<SceneObject> stays = Scenes::Active()->Roots()[0], goes = Scenes::Active()->Roots()[1];
    Scenes::SurviveLoads(stays);
    Scenes::Load("Two", LoadMode::Beside);
    Loop::Frames(1);
    EXPECT_EQ(Scenes::Count(), 2);
    EXPECT_EQ(Scenes::Active()->Name(), "One");

    Scenes::Load("Two");
    EXPECT_TRUE(goes);
    Loop::Frames(1);
    EXPECT_FALSE(goes);
    EXPECT_TRUE(stays);
    EXPECT_EQ(Scenes::Count(), 1);
    EXPECT_EQ(Scenes::Active()->Name(), "Two");
    // A and B survived with their root, and D came with Two. C went with its scene.
    EXPECT_EQ(Scenes::FindAll<Worm>().size(), 3u);
}

TEST_F(SceneTest, LoadsLittleByLittleAndWakesAtTheEnd) {
    Clock::Replace(std::make_shared<SlowClock>());
    auto progress = Scenes::LoadAsync("One");
    float before = -1;
    int frames = 0;
    // The limit turns a load that never ends into a failed test instead of a hanging one.
    for (; !progress->IsDone() && frames < 100; ++frames) {
        EXPECT_EQ(Scenes::FindFirst<Worm>(), nullptr);
        EXPECT_GE(progress->Progress(), before);
        before = progress->Progress();
        Loop::Frames(1);
    }
    // More than two frames prove that the work was spread out.
    EXPECT_GT(frames, 2);
    EXPECT_EQ(progress->Progress(), 1);
    EXPECT_EQ(Scenes::FindAll<Worm>().size(), 2u);
}

TEST_F(SceneTest, FiftyLoadsLeaveNothingBehind) {
    auto counts = [] {
        return std::array{SceneObjectAccess::LivingObjects(), SceneObjectAccess::LivingComponents(),
                          TaskRunner::Count()};
    };
    Scenes::Load("One");
    Loop::Frames(2);
    auto first = counts();
    // The last i is 49, which is odd, so the round ends with One, the same scene that the first
    // counts were taken in.
    for (int i = 0; i < 50; ++i) {
        Scenes::Load(i % 2 ? "One" : "Two");
        Loop::Frames(2);
    }
    EXPECT_EQ(counts(), first);
}
