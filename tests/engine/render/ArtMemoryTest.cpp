#include "engine/render/ArtMemory.h"

#include "PictureTest.h"
#include "engine/render/PictureFile.h"
#include "support/TemporaryFolder.h"

using namespace engine;

class ArtMemoryTest : public PictureTest {};

TEST_F(ArtMemoryTest, OnlyTheKeptFolderHasPixelsButAllCanBeDrawn) {
    TemporaryFolder folder;
    for (std::string set : {"hills", "bay"}) {
        std::filesystem::create_directories(folder.Path + "/art/worlds/" + set);
        PictureFile red{.PixelWidth = 1, .PixelHeight = 1, .Size = {1000, 1000}, .Pixels = {255, 0, 0, 255}};
        red.Write(folder.Path + "/art/worlds/" + set + "/fill.picture");
    }
    auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
    Resources::SetRoots({folder.Path, program / "content", program.parent_path() / "content"});
    auto hills = Resources::Load<Texture>("worlds/hills/fill"), bay = Resources::Load<Texture>("worlds/bay/fill");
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
