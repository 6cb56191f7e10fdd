/*
 * Checks when a picture's pixels are in memory, using small red pictures written to a temporary
 * folder. KeepOnly names the folders whose pixels should stay, HasPixels tells the result, and
 * drawing reads back what is needed. The tests then look at single points of the drawn window,
 * where 0 means that nothing was drawn.
 */
#include "engine/render/ArtMemory.h"

#include "PictureTest.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "support/TemporaryFolder.h"

using namespace engine;

// Beside the game's own worlds there are some with one red picture each.
class ArtMemoryTest : public PictureTest {
protected:
    void SetUp() override {
        PictureTest::SetUp();
        const PictureFile red{.PixelWidth = 1, .PixelHeight = 1, .Size = {20, 20}, .Pixels = {255, 0, 0, 255}};
        for (std::string world : {"hills", "bay", "zoo"}) {
            std::filesystem::create_directories(_folder.Path + "/art/worlds/" + world);
            red.Write(_folder.Path + "/art/worlds/" + world + "/red.picture");
        }
        auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
        // The temporary folder joins the game's content, which is looked for beside the program
        // and one folder above it.
        Resources::SetRoots({_folder.Path, program / "content", program.parent_path() / "content"});
    }
    void TearDown() override {
        PictureTest::TearDown();
        Resources::SetRoots({});
    }
    static std::shared_ptr<Texture> RedOf(const std::string& world) {
        return Resources::Load<Texture>("worlds/" + world + "/red");
    }

private:
    TemporaryFolder _folder;
};

TEST_F(ArtMemoryTest, OnlyTheKeptFolderHasPixelsButAllCanBeDrawn) {
    auto hills = RedOf("hills"), bay = RedOf("bay");
    for (const auto& kept : {hills, bay}) {
        // Drained at once, so that the checks below see the finished state.
        ArtMemory::KeepOnly({kept == hills ? "worlds/hills" : "worlds/bay"}).Drain();
        EXPECT_EQ(ArtMemory::HasPixels(*hills), kept == hills);
        EXPECT_EQ(ArtMemory::HasPixels(*bay), kept == bay);
    }
    // The last round kept the bay, so the pixels of this picture are gone and must be read again
    // for drawing.
    Place(hills, {0, 0});
    Draw();
    EXPECT_EQ(At(0, 0), 0xFF0000u);
    ArtMemory::KeepOnly({}).Drain();
}

TEST_F(ArtMemoryTest, AGroupOnACanvasIsSeenOnceAllItsPicturesAreRead) {
    struct SlowClock : Clock {  // each look at it takes a tenth of a second
        // A hundred million nanoseconds for each look. Reading that watches its time soon has to
        // stop, which spreads the three pictures over several frames.
        int64_t Monotonic() const override { return _now += 100'000'000; }
        mutable int64_t _now = 0;
    };
    Clock::Replace(std::make_shared<SlowClock>());
    auto* canvas = SceneObject::Create("canvas")->Add<Canvas>();
    // One canvas unit is one pixel of the window, so the positions below can be used as points to
    // look at.
    canvas->Reference = {Width, Height};
    SceneObject* window = SceneObject::Create("window", &canvas->Node());
    window->Add<CanvasGroup>();
    const std::string worlds[] = {"hills", "bay", "zoo"};
    for (int i : {0, 1, 2}) {
        auto* image = SceneObject::Create(worlds[i], window)->Add<Image>();
        image->SetSprite(Sprite::Of(RedOf(worlds[i])));
        image->Rectangle().SetSizeDelta({20, 20});
        image->Rectangle().SetAnchoredPosition({50 * i, 0});
    }
    Window::Present();  // the very first picture is not seen in parts, however long it takes
    int frames = 0;
    // Draws first, then looks at the first picture. While that one is hidden the second must be
    // too, and the bound of 20 ends the loop if nothing ever appears.
    while (Draw(), At(0, 0) == 0 && frames < 20) {
        EXPECT_EQ(At(50, 0), 0u);
        ++frames;
    }
    // At least two frames without the group show that it really waited. All three must then be
    // there in the same frame.
    EXPECT_GE(frames, 2);
    for (int i : {0, 1, 2}) EXPECT_EQ(At(float(50 * i), 0), 0xFF0000u);
}

TEST_F(ArtMemoryTest, PixelsAreAsFineAsTheWindowShowsThem) {
    auto coin = Resources::Load<Texture>("icons/Rez");
    Place(coin, {0, 0});
    auto pixelsAt = [&](int width, int height) {
        Window::Resize(width, height);
        Draw();
        return coin->PixelSize().x;
    };
    float full = pixelsAt(1920, 1080);
    EXPECT_GE(full, 3 * coin->Width());
    // The window shrinks to two thirds but the picture to one half, so its pixel size goes in
    // steps instead of following the window exactly.
    EXPECT_EQ(pixelsAt(1280, 720), full / 2);
}
