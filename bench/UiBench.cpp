// What a menu costs in each frame. Its screens write their whole look anew in every frame, mostly to
// the values that it has already; that may take 3 % of the frame, no memory and no upload.
#include <ctime>

#include "Ratio.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/data/TextFormat.h"
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RichTextLabel.h"
#include "support/Allocations.h"

using namespace engine;

namespace {

constexpr int Rows = 250;  // of 12 objects each

class BenchRow : public Component {
public:
    Ref<RichTextLabel> Title, Price, Count;
    Ref<Image> Icon, Bar;
    Ref<SceneObject> Badge;
    std::shared_ptr<Sprite> Picture;

    void OnFrame() override {
        Title->SetText("A thing that can be bought");
        Price->SetText("<sprite=3> 1,250");
        Price->SetColor(Black);
        Count->SetText("x3");
        Icon->SetSprite(Picture);
        Bar->SetFillAmount(0.4f);
        Badge->SetActive(false);
        Icon->Node().SetActive(true);
        Bar->Rectangle().SetSizeDelta({80, 10});
    }
};

template <class T>
T* Make(SceneObject* parent, Vector2 place, Vector2 size) {
    T* made = SceneObject::Create("element", parent)->Add<T>();
    Rectangle::Of(made->Node()).SetSizeDelta(size);
    Rectangle::Of(made->Node()).SetAnchoredPosition(place);
    return made;
}

class Menu {
public:
    // On the screen, or all its rows into a list that no device sees.
    enum class Shown { OnScreen, InList };

    explicit Menu(Shown shown) {
        Window::Open(Window::Kind::InMemory);
        if (shown == Shown::InList) Window::Open(Window::Kind::ForPictures);
        Window::Resize(160, 90);
        SceneObject::Create("Camera")->Add<Camera>();
        _canvas = SceneObject::Create("Canvas")->Add<Canvas>([&](Canvas& c) { c.InWorld = shown == Shown::InList; });
        SceneObject* list = SceneObject::Create("List", &_canvas->Node());
        list->Add<GridLayout>(
            [](GridLayout& g) { g.Cell = {200, 60}, g.FixedColumns = 4, g.Alignment = ChildAlignment::Top; });
        list->Rectangle()->SetSizeDelta(_canvas->Size());
        const uint8_t pixel[4] = {255, 255, 255, 255};
        auto picture = Sprite::Of(Texture::Create(1, 1, pixel, {1, 1}));
        for (int i = 0; i < Rows; ++i) MakeRow(list, picture);
        Frame();
        Frame();
    }
    ~Menu() { Loop::Clear(); }

    void Frame() {
        Loop::Frames(1);
        if (_canvas->InWorld)
            _canvas->Draw(_picture.Start());
        else
            Window::Present();
    }
    SceneObject& FirstRow() { return *_canvas->Node().Child(0)->Child(0); }

private:
    static void MakeRow(SceneObject* list, const std::shared_ptr<Sprite>& picture) {
        SceneObject* row = &Make<Image>(list, {0, 0}, {200, 60})->Node();
        Button* button = Make<Button>(row, {60, 0}, {60, 30});
        button->Node().Add<Image>();
        SceneObject* texts = &Make<ColumnLayout>(row, {-20, 0}, {100, 50})->Node();
        SceneObject* icons = &Make<CanvasGroup>(row, {-80, 0}, {40, 40})->Node();
        row->Add<BenchRow>([&](BenchRow& r) {
            r.Title = Make<RichTextLabel>(texts, {0, 0}, {100, 20});
            r.Count = Make<RichTextLabel>(texts, {0, 0}, {100, 20});
            r.Price = Make<RichTextLabel>(&button->Node(), {0, 0}, {60, 30});
            r.Icon = Make<Image>(icons, {0, 0}, {40, 40});
            r.Bar = Make<Image>(icons, {0, -20}, {80, 10});
            r.Badge = &Make<Image>(icons, {20, 20}, {10, 10})->Node();
            r.Picture = picture;
        });
        Make<Image>(icons, {-20, 20}, {10, 10});
        Make<Image>(row, {90, 20}, {10, 10});
    }

    Canvas* _canvas;
    Recording _picture;
};

}  // namespace

COMPONENT(BenchRow, Component)

// With every call to the device. Its time has no limit: most of it is the software renderer's, which
// does a graphics card's work on this thread.
static void MenuOnScreen(benchmark::State& state) {
    Menu menu(Menu::Shown::OnScreen);
    int64_t allocations = 0, uploads = CountUploads();
    for (auto _ : state) {
        allocations -= CountAllocations();
        menu.Frame();
        allocations += CountAllocations();
    }
    if (allocations) state.SkipWithError("it asks for memory");
    if (CountUploads() != uploads) state.SkipWithError("it uploads");
}
BENCHMARK(MenuOnScreen)->Unit(benchmark::kMillisecond);

// The game's own work, up to the finished list of what is drawn.
static void MenuAtRest(benchmark::State& state) {
    Menu menu(Menu::Shown::InList);
    for (auto _ : state) menu.Frame();
}

// What it may take: 3 % of a frame at 60 frames a second.
static void ItsShareOfTheFrame(benchmark::State& state) {
    auto nanoseconds = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return time.tv_sec * 1'000'000'000 + time.tv_nsec;
    };
    for (auto _ : state)
        for (auto end = nanoseconds() + Loop::FixedFrame * 3 / 100; nanoseconds() < end;) {
        }
}

// One element pulses, as nearly always.
static void MenuWithOneAnimation(benchmark::State& state) {
    Menu menu(Menu::Shown::InList);
    float size = 1;
    for (auto _ : state) {
        menu.FirstRow().SetLocalScale(size = 2.1f - size);
        menu.Frame();
    }
}

static void MenuDrawnAnew(benchmark::State& state) {
    Menu menu(Menu::Shown::InList);
    float place = 0;
    for (auto _ : state) {
        menu.FirstRow().Parent()->SetLocalPosition(Vector2(0, place += 1));
        menu.Frame();
    }
}

RATIO("a menu at rest", "its share of the frame", 1, MenuAtRest, ItsShareOfTheFrame);
RATIO("a menu with one animation", "drawing it all anew", 0.35, MenuWithOneAnimation, MenuDrawnAnew);

// A page in a language that was not shown before must not stop the game: 200 characters that are new.
static void NewCharacters(benchmark::State& state) {
    Menu menu(Menu::Shown::InList);
    RichTextLabel& label = *Make<RichTextLabel>(&menu.FirstRow(), {0, 0}, {800, 450});
    char16_t next = 0x5000;
    for (auto _ : state) {
        std::u16string text;
        while (text.size() < 200) text += next += 5;
        label.SetText(ToUtf8(text));
        menu.Frame();
    }
}
BENCHMARK(NewCharacters)->Unit(benchmark::kMillisecond)->Iterations(5);
