#include "engine/render/ArtMemory.h"

#include "PictureTest.h"
#include "engine/render/PictureFile.h"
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
        ArtMemory::KeepOnly({kept == hills ? "worlds/hills" : "worlds/bay"}).Drain();
        EXPECT_EQ(ArtMemory::HasPixels(*hills), kept == hills);
        EXPECT_EQ(ArtMemory::HasPixels(*bay), kept == bay);
    }
    Place(hills, {0, 0});
    Draw();
    EXPECT_EQ(At(0, 0), 0xFF0000u);
    ArtMemory::KeepOnly({}).Drain();
}

TEST_F(ArtMemoryTest, PicturesThatAreFirstSeenTogetherComeOneAfterTheOther) {
    struct SlowClock : Clock {  // each look at it takes a tenth of a second
        int64_t Monotonic() const override { return _now += 100'000'000; }
        mutable int64_t _now = 0;
    };
    Clock::Replace(std::make_shared<SlowClock>());
    Place(RedOf("hills"), {-50, 0});
    Place(RedOf("bay"), {0, 0});
    Place(RedOf("zoo"), {50, 0});
    for (float newest : {-50, 0, 50}) {
        Draw();
        for (float place : {-50, 0, 50}) EXPECT_EQ(At(place, 0), place <= newest ? 0xFF0000u : 0u);
    }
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
    EXPECT_EQ(pixelsAt(1280, 720), full / 2);
}
