/*
 * Drives the pattern editor's tools in the real editor scene, with input fed as text and frames
 * run by hand. The fixture loads the scene for a chosen pattern; the tests then switch on what
 * they need, act on it and compare positions, sizes or files. Options, loop and templates outlive
 * a single test, so the fixture clears them afterwards.
 */
#include <gmock/gmock.h>

#include "devtools/patterns/CurveTool.h"
#include "devtools/patterns/PatternEditorCamera.h"
#include "devtools/patterns/PatternPreviewScreenshoter.h"
#include "devtools/patterns/ResizeTool.h"
#include "devtools/patterns/SelectorPreview.h"
#include "engine/core/Application.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/render/Window.h"
#include "level/curves/OrbCurve.h"
#include "level/terrain/TerrainObject.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

namespace {
class PatternToolsTest : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        Application::SetOptions({{"patterns", "Pea Alley"}, {"difficulty", "Hard"}});
        Scenes::Load("PatternEditor");
        Loop::Frames(3);
    }
    void TearDown() override {
        Application::SetOptions({});
        Loop::Clear();
        SceneFile::Clear();
    }

    // The search includes inactive objects because a tool may be switched off in the loaded scene.
    // The scene must hold a T, since the result is dereferenced at once.
    template <class T>
    static T& Tool() {
        T& tool = *Scenes::FindFirst<T>(Inactive::Include);
        tool.Node().SetActive(true);
        return tool;
    }
    // Input takes shares of the screen, so the world point is converted by the main camera as it
    // stands at this call. The frame afterwards lets the tools react.
    static void Mouse(std::string_view action, Vector2 worldPoint) {
        Vector2 share = Camera::Main()->ToScreen(worldPoint) / Input::ScreenSize();
        Input::Feed(fmt::format("mouse {} {} {}", action, share.x, share.y));
        Loop::Frames(1);
    }
    static testing::Matcher<Vector2> IsNear(Vector2 wanted) {
        return testing::Truly([=](Vector2 point) { return glm::distance(point, wanted) < 0.1f; });
    }
};

TEST_F(PatternToolsTest, ARowShowsItsOrbsAsARunSpacesThem) {
    const OrbCurve& row = *Scenes::FindFirst<OrbCurve>();
    std::vector<Vector2> orbs;
    for (const SceneObject* child : row.Node().Children())
        if (child->IsActive() && child->Name() == "PreviewOrbModel") orbs.push_back(child->LocalPosition());
    ASSERT_GT(orbs.size(), 5);
    for (size_t i = 1; i < orbs.size(); ++i)
        EXPECT_NEAR(glm::distance(orbs[i - 1], orbs[i]), row.BalancedDistanceBetweenOrbs(), 10);
}

TEST_F(PatternToolsTest, ADraggedNodeSnapsAndTheOutlineFollows) {
    CurveObject& ground = *Scenes::FindFirst<TerrainObject>();
    auto& tool = Tool<CurveTool>();
    tool.Init(ground);
    Loop::Frames(1);
    ASSERT_EQ(tool.Handles().size(), ground.Curve->Nodes().size());
    CurveToolHandle& handle = *tool.Handles()[1];
    auto node = [&] { return ground.Node().ToWorld(handle.Data()->LocalPosition); };

    // The mouse grips the node 5 units off its centre, and the node must keep that distance. Its
    // target (327.4, 104.2) is then put on whole units: (327, 104).
    const Vector2 grip(5, 5), target(320 + 7.4f, 96 + 8.2f);
    Mouse("down Left", node() + grip);
    handle.StartDrag();
    Mouse("move", target + grip);
    EXPECT_THAT(node(), IsNear({327, 104}));
    // With Control held at the release, the node goes to multiples of 16: 327.4 / 16 = 20.46 gives
    // 320, and 104.2 / 16 = 6.51 gives 112.
    Input::Feed("key down LeftControl");
    Mouse("up Left", target + grip);
    Mouse("move", {0, 0});
    EXPECT_THAT(node(), IsNear({320, 112}));
    EXPECT_EQ(tool.ContourLine->Points.at(1), handle.Data()->LocalPosition);
}

TEST_F(PatternToolsTest, ResizingKeepsTheLastWidthThatFitsAndSnapsAtTheEnd) {
    ResizableObject& box = *SceneObject::Create("Box")->Add<ResizableObject>();
    box.Node().SetRotation(90);
    box.MinSize = {50, 50}, box.MaxSize = {200, 400}, box.FreeResize = false;
    auto& tool = Tool<ResizeTool>();
    tool.Init(box);
    Loop::Frames(2);
    EXPECT_EQ(tool.HoveredHandle({0, 0}), nullptr);
    ResizeToolHandle* corner = tool.HoveredHandle({-50, 50});
    ASSERT_NE(corner, nullptr);

    Mouse("down Left", {-50, 50});
    corner->StartDrag();
    // Turned by 90 degrees, the box has its width along the world's y. Measured from the centre,
    // the mouse asks for 2 * 150 = 300 by 2 * 80 = 160; a width of 300 exceeds the maximum of 200,
    // so it stays at 100 while the height follows.
    Mouse("move", {-80, 150});
    EXPECT_THAT(box.Size(), IsNear({100, 160}));
    Mouse("up Left", {-80, 150});
    EXPECT_THAT(box.Size(), IsNear({100, 150}));
}

TEST_F(PatternToolsTest, TheCameraZoomsWithinItsLimitsAndKeepsTheDraggedPointUnderTheMouse) {
    auto& editor = Tool<PatternEditorCamera>();
    for (int notch = 0; notch < 60; ++notch) Input::Feed("wheel 1"), Loop::Frames(2);
    EXPECT_NEAR(editor.EngineCamera->Size, editor.MinOrthographicSize, 1);

    Loop::Frames(60);
    const Vector2 start = editor.Node().Position();
    Mouse("down Right", start);
    // The camera moves the opposite way: from start - (30, 10) it shows the gripped point under
    // the mouse again.
    Mouse("move", start + Vector2(30, 10));
    Loop::Frames(3);
    EXPECT_THAT(editor.Node().Position(), IsNear(start - Vector2(30, 10)));
}

TEST_F(PatternToolsTest, AScreenshotFramesThePatternAndShowsIt) {
    ASSERT_TRUE(Window::Open(Window::Kind::ForPictures));
    TemporaryFolder folder;
    auto& screenshoter = Tool<PatternPreviewScreenshoter>();
    ASSERT_TRUE(screenshoter.TakeScreenshot(folder.Path + "/pattern.png"));
    EXPECT_THAT(screenshoter.Node().Position(), IsNear(screenshoter.PatternBounds().Center()));

    // With the terrain's whole tree gone, the picture compresses better, so the larger first file
    // shows that the pattern was really drawn.
    Destroy(Scenes::FindFirst<TerrainObject>()->Node().Root());
    ASSERT_TRUE(screenshoter.TakeScreenshot(folder.Path + "/sky.png"));
    EXPECT_GT(std::filesystem::file_size(folder.Path + "/pattern.png"),
              2 * std::filesystem::file_size(folder.Path + "/sky.png"));
}

TEST_F(PatternToolsTest, ConfirmingAPreviewSparesOptionsThatAreNotTicked) {
    Ref<SelectorPreview> preview = Scenes::FindFirst<SelectorPreview>();
    ASSERT_TRUE(preview);
    Selector& selector = *preview->Node().GetInParents<Selector>();
    ASSERT_GE(preview->PreviewItemsData.size(), 2u);
    // Picks an option other than the previewed one, which is why two are needed: if entry 0 is in
    // the preview, entry 1 is spared.
    size_t spared = preview->PreviewItemsData[0].ID == preview->PreviewItem->TemplateId ? 1 : 0;
    preview->PreviewItemsData[spared].AddPreviewedValuesToItem = false;
    preview->PreviewItem->PatternObjectData->AdditionalData.Set("Tried", 1);

    preview->ConfirmPreviewedData();
    for (size_t i = 0; i < selector.SelectableLevelObjects.size(); ++i)
        EXPECT_EQ(selector.SelectableLevelObjects[i].AdditionalData.Has("Tried"), i != spared) << i;
    preview->Cancel();
    EXPECT_FALSE(preview);
}
}  // namespace
