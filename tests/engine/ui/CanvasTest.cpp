/*
 * Draws canvases into a window in memory and checks the pixels, the elements found under a point
 * and the work that frames cost. At 1600 by 900 a canvas unit is two pixels. Tests hang elements
 * below the canvas with Make, run frames and look at points with Seen, which goes from canvas to
 * world to screen to pixel. The element and the layout defined here count their calls, which tells
 * drawing that was left out from drawing that gave the same picture.
 */
#include "engine/ui/Canvas.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RichTextLabel.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

// SetUp sets these back, and a test does so again right before what it measures.
int Drawn = 0, Arranged = 0;

class DrawnElement : public Graphic {
public:
    void Draw(DrawList& list) override {
        ++Drawn;
        list.AddRectangle(Rectangle().Local(), GetColor());
    }
};
class CountedLayout : public RowLayout {
public:
    void Arrange() override {
        ++Arranged;
        RowLayout::Arrange();
    }
};

// Writes its whole look in every frame, as screens do.
class BusyScreen : public Component {
public:
    Ref<RichTextLabel> Label;
    Ref<Image> Icon;
    Ref<SceneObject> Badge;
    std::string Text = "42 of 100";
    std::shared_ptr<Sprite> Picture;

    // From the second frame on these calls set what is already there, unless Text was changed; a
    // setter that does not compare would cause work in each frame.
    void OnFrame() override {
        Label->SetText(Text);
        Label->SetColor({1, 0.5f, 0, 1});
        Icon->SetSprite(Picture);
        Icon->SetFillAmount(0.42f);
        Badge->SetActive(false);
        Icon->Node().SetActive(true);
        Icon->Rectangle().SetSizeDelta({40, 40});
        Label->Node().SetSiblingIndex(0);
    }
};

// Moves the camera after everybody else has read the canvas.
class Shake : public Component {
public:
    // Moves about 8 units in each frame, so a canvas placed before this would visibly lag behind.
    void OnLateFrame() override { Node().SetPosition(Node().Position() + Vector2(7.3f, -3.1f)); }
};

// Asks in each frame, as the steering wheel does, where a finger lies on its element.
class Wheel : public Component {
public:
    Vector2 Finger{0, 0}, Found{0, 0};
    void OnFrame() override { Found = Node().Rectangle()->FromScreen(Finger); }
};

class CanvasTest : public testing::Test {
protected:
    void SetUp() override {
        Drawn = Arranged = 0;
        UseGameContent();
        Clock::Replace(std::make_shared<ManualClock>());  // in no time, every picture is there when it is first seen
        Window::Resize(1600, 900);
        ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
        camera = SceneObject::Create("Camera")->Add<Camera>();
        canvas = SceneObject::Create("Canvas")->Add<Canvas>();
    }
    void TearDown() override {
        Loop::Clear();
        Window::Resize(1600, 900);
    }

    template <class T = DrawnElement>
    static T* Make(SceneObject* parent, Vector2 place, Vector2 size) {
        T* made = SceneObject::Create("Element", parent)->Add<T>();
        made->Rectangle().SetSizeDelta(size);
        made->Rectangle().SetAnchoredPosition(place);
        return made;
    }
    static Color PixelAt(Vector2 screenPoint) {
        std::vector<uint8_t> rgb = Window::ReadRgb();
        Vector2 size = Window::PixelSize();
        // Screen points count from the bottom, the rows of the picture from the top: with 900
        // rows, a point at y = 820 is in row 79.
        size_t at = (size_t(size.y - 1 - std::floor(screenPoint.y)) * size_t(size.x) + size_t(screenPoint.x)) * 3;
        return {rgb[at] / 255.f, rgb[at + 1] / 255.f, rgb[at + 2] / 255.f, 1};
    }
    Color Seen(Vector2 canvasPoint) { return PixelAt(camera->ToScreen(canvas->Node().ToWorld(canvasPoint))); }

    static constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
    Camera* camera = nullptr;
    Canvas* canvas = nullptr;
};

}  // namespace

COMPONENT(DrawnElement, Graphic)
COMPONENT(CountedLayout, RowLayout)
COMPONENT(BusyScreen, Component)
COMPONENT(Shake, Component)
COMPONENT(Wheel, Component)

TEST_F(CanvasTest, MatchesWidthOrHeight) {
    EXPECT_EQ(canvas->Size(), Vector2(800, 450));
    Window::Resize(1200, 900);
    EXPECT_EQ(canvas->Size(), Vector2(600, 450));
    canvas->Match = 0;
    Loop::Frames(1);
    // Match 0 goes by the width: 1200 / 800 = 1.5 pixels to a unit, so the canvas is 900 / 1.5 =
    // 600 units high.
    EXPECT_EQ(canvas->Rectangle()->Size(), Vector2(800, 600));
}

TEST_F(CanvasTest, AnElementStandsWhereItsWorldPointIsSeen) {
    DrawnElement* gauge = Make(&canvas->Node(), {-30, -40}, {4, 4});
    gauge->SetColor(Red);
    gauge->Rectangle().SetAnchorMin({1, 1});
    gauge->Rectangle().SetAnchorMax({1, 1});
    camera->Node().Add<Shake>();
    // That far out a float moves in steps of 1/32, and Shake moves the camera in each late frame,
    // so the gauge must be placed by where the camera ends up.
    camera->Node().SetPosition({300'000, 700});
    for (float zoom : {0.5f, 1.f, 2.3f}) {
        camera->Size = 225 * zoom;
        camera->Node().SetRotation(5 * zoom);
        Loop::Frames(2);
        Vector2 screen = camera->ToScreen(gauge->Node().Position());
        EXPECT_EQ(PixelAt(screen), Red);
        // Anchored to the upper right corner at 30 and 40 units, which are 60 and 80 pixels at any
        // zoom.
        EXPECT_NEAR(screen.x, 1600 - 60, 0.5f);  // wherever the camera is
        EXPECT_NEAR(screen.y, 900 - 80, 0.5f);
    }
}

TEST_F(CanvasTest, AFingerStaysOnItsElementWhileTheCameraMoves) {
    Wheel* wheel = Make(&canvas->Node(), {-300, -100}, {100, 100})->Node().Add<Wheel>();
    // The element's middle is 300 units left of the canvas centre at 400, so at 100 units or 200
    // pixels; the finger is 20 pixels further.
    wheel->Finger = {220, 250};  // 10 units right of its middle
    camera->Node().Add<Shake>();
    for (int64_t milliseconds : {17, 9, 25, 16, 4, 33}) {
        Loop::Frame(milliseconds * 1'000'000);
        EXPECT_LT(glm::distance(wheel->Found, {10, 0}), 0.01f) << milliseconds;
    }
}

TEST_F(CanvasTest, DrawsAnewOnlyWhatHasMoved) {
    std::vector<DrawnElement*> rows;
    for (int i = 0; i < 100; ++i) rows.push_back(Make(&canvas->Node(), {0, 200 - i * 4}, {4, 4}));
    // Row 70 stands at 200 - 280 = -80. Moved and five times as large, it reaches from 90 to 110
    // and cuts its child there.
    SceneObject& view = rows[70]->Node();
    view.Add<RectangleMask>();
    Make(&view, {0, 0}, {100, 100})->SetColor(Red);
    Loop::Frames(1);
    Drawn = 0;
    view.Rectangle()->SetAnchoredPosition({100, 0});
    view.SetLocalScale(5);
    Loop::Frames(1);
    // Leaves room for some neighbours beside the two that moved, but not for all 101.
    EXPECT_LT(Drawn, 50);
    EXPECT_EQ(Seen({108, 0}), Red);
    EXPECT_EQ(Seen({112, 0}), Black);  // the mask went along
    EXPECT_EQ(Seen({0, -80}), Black);
    EXPECT_EQ(Seen({0, -84}), White);
}

TEST_F(CanvasTest, NothingIsDoneForEqualValues) {
    Preferences::Save();  // those of an earlier test would be written meanwhile
    auto allocationsOfFrames = [] {
        int64_t before = CountAllocations();
        Loop::Frames(20);
        return CountAllocations() - before;
    };
    Loop::Frames(3);
    // A frame may ask for memory by itself, so the empty canvas sets the measure instead of zero.
    const int64_t ofAnEmptyCanvas = allocationsOfFrames();

    BusyScreen* screen = canvas->Node().Add<BusyScreen>([&](BusyScreen& s) {
        SceneObject* row = SceneObject::Create("Row", &canvas->Node());
        row->Add<CountedLayout>();
        s.Label = Make<RichTextLabel>(row, {0, 0}, {100, 30});
        s.Icon = Make<Image>(row, {0, 0}, {40, 40});
        s.Badge = &Make(row, {0, 0}, {10, 10})->Node();
        const uint8_t pixel[4] = {255, 255, 255, 255};
        s.Picture = Sprite::Of(Texture::Create(1, 1, pixel, {1, 1}));
    });
    // This one counts for Drawn: the label and the image do not, and the badge is switched off.
    Make(&canvas->Node(), {0, 100}, {10, 10});
    Loop::Frames(3);
    // Shows that the counters work at all, or the zeros below would prove nothing.
    EXPECT_GT(Drawn, 0);
    EXPECT_GT(Arranged, 0);

    Drawn = Arranged = 0;
    const int64_t uploads = CountUploads();
    EXPECT_EQ(allocationsOfFrames(), ofAnEmptyCanvas);
    EXPECT_EQ(CountUploads(), uploads);
    EXPECT_EQ(Drawn, 0);
    EXPECT_EQ(Arranged, 0);

    screen->Text = "a longer text";
    Loop::Frames(1);
    EXPECT_GT(Drawn, 0);  // it shares its triangles with the label
    EXPECT_GT(Arranged, 0);
}

TEST_F(CanvasTest, DrawsTheTreeInItsOrder) {
    DrawnElement* back = Make(&canvas->Node(), {0, 0}, {50, 50});
    DrawnElement* inner = Make(&back->Node(), {0, 0}, {30, 30});
    DrawnElement* front = Make(&canvas->Node(), {20, 0}, {30, 30});
    back->SetColor(Red), inner->SetColor(Green), front->SetColor(Blue);
    Loop::Frames(1);
    // Children lie over their parent, and later siblings over earlier ones with all their
    // children.
    EXPECT_EQ(Seen({-20, 0}), Red);
    EXPECT_EQ(Seen({0, 0}), Green);
    EXPECT_EQ(Seen({10, 0}), Blue);

    front->Node().MoveToFirst();
    back->Node().SetLocalScale(2);
    Loop::Frames(1);
    EXPECT_EQ(Seen({25, 0}), Green);
    // The back square is now 100 wide and the inner one 60. The front square reaches to 35 but
    // lies below, as it is first among its siblings.
    EXPECT_EQ(Seen({33, 0}), Red);

    inner->SetEnabled(false);
    back->Node().SetLocalRotation(45);
    Loop::Frames(1);
    EXPECT_EQ(Seen({0, 0}), Red);
    // Turned by 45 degrees, the corner is at 50 * 1.41 = 71.
    EXPECT_EQ(Seen({65, 0}), Red);  // a corner of the square

    back->Node().SetLocalRotation(0);
    back->Node().SetTilt({0, 60});
    Loop::Frames(1);
    EXPECT_EQ(Seen({20, 45}), Red);
    EXPECT_EQ(Seen({30, 45}), Black);
}

TEST_F(CanvasTest, ACanvasInACanvasHasItsOwnOrder) {
    SceneObject* window = &Make(&canvas->Node(), {0, 0}, {50, 50})->Node();
    Canvas* list = SceneObject::Create("List", window)->Add<Canvas>([](Canvas& c) { c.Order = 1; });
    DrawnElement* row = Make(&list->Node(), {0, 0}, {10, 10});
    // Comes later in the tree than the list, so only the list's order of 1 brings the green row to
    // the top.
    Make(&canvas->Node(), {0, 0}, {50, 50})->SetColor(Blue);
    row->SetColor(Green);
    Loop::Frames(1);
    EXPECT_EQ(Seen({0, 0}), Green);
    EXPECT_EQ(Seen({10, 0}), Blue);

    // The groups above still count.
    CanvasGroup* group = window->Add<CanvasGroup>([](CanvasGroup& g) { g.Alpha = 0.5f; });
    Loop::Frames(1);
    // The half green row lies over the blue square, which is outside the group and stays full.
    EXPECT_NEAR(Seen({0, 0}).G, 0.5f, 0.01f);
    Vector2 middle = camera->ToScreen(row->Node().Position());
    EXPECT_EQ(list->ElementAt(middle), row);
    group->ReceivesPointer = false;
    EXPECT_EQ(list->ElementAt(middle), nullptr);
}

TEST_F(CanvasTest, MasksClipAndGroupsFade) {
    SceneObject* view = &Make(&canvas->Node(), {0, 0}, {100, 100})->Node();
    view->Get<DrawnElement>()->SetColor(Black);
    view->Add<RectangleMask>();
    SceneObject* inner = SceneObject::Create("Inner", view);
    // Both masks count: what shows is 20 wide from this one and 100 high from the outer one.
    Rectangle::Of(*inner).SetSizeDelta({20, 400});
    inner->Add<RectangleMask>();
    CanvasGroup* group = inner->Add<CanvasGroup>();
    DrawnElement* list = Make(inner, {0, 0}, {400, 400});
    list->SetColor(Red);
    Loop::Frames(1);
    EXPECT_EQ(Seen({0, 45}), Red);
    EXPECT_EQ(Seen({0, 55}), Black);  // cut by the outer mask
    EXPECT_EQ(Seen({15, 0}), Black);  // by the inner one
    auto hit = [&](Vector2 point) { return canvas->ElementAt(camera->ToScreen(canvas->Node().ToWorld(point))); };
    EXPECT_EQ(hit({0, 45}), list);
    EXPECT_EQ(hit({0, 55}), nullptr);
    EXPECT_EQ(hit({15, 0}), view->Get<DrawnElement>());

    group->Alpha = 0.5f;
    Loop::Frames(1);
    EXPECT_NEAR(Seen({0, 0}).R, 0.5f, 0.01f);
    group->ReceivesPointer = false;
    EXPECT_EQ(hit({0, 0}), view->Get<DrawnElement>());
}

TEST_F(CanvasTest, TintsFadeInRealTimeOverTheColor) {
    DrawnElement* element = Make(&canvas->Node(), {0, 0}, {50, 50});
    element->SetColor({1, 1, 0, 1});
    Loop::Frames(1);
    Time::SetScale(0);
    element->FadeTint({0, 1, 1, 1}, 0.5f);
    Loop::Frames(15);
    // Half a second is 30 frames of real time, so half the red is gone after 15, though the scale
    // is 0.
    EXPECT_NEAR(Seen({0, 0}).R, 0.5f, 0.03f);
    EXPECT_EQ(Seen({0, 0}).B, 0);
    Loop::Frames(16);
    // Color and tint multiply: yellow times cyan is green.
    EXPECT_EQ(Seen({0, 0}), Green);
    Time::SetScale(1);
}

TEST_F(CanvasTest, ReturnsWhatItsPicturesTook) {
    Loop::Frames(1);  // the device makes what it needs itself
    AssetCounts before = CountAssets();
    const uint8_t pixel[4] = {255, 255, 255, 255};
    Image* image = Make<Image>(&canvas->Node(), {0, 0}, {50, 50});
    // The test keeps no reference, so the texture can go with the image's node.
    image->SetSprite(Sprite::Of(Texture::Create(1, 1, pixel, {1, 1})));
    Loop::Frames(2);
    EXPECT_EQ(CountAssets().Textures, before.Textures + 1);
    Destroy(&image->Node());
    Loop::Frames(2);
    EXPECT_EQ(CountAssets().Textures, before.Textures);
}
