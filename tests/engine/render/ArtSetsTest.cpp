/*
 * Keeps the pixels of one set of pictures at a time and checks that a picture from the other set
 * can still be drawn.
 */
#include "engine/render/ArtSets.h"

#include "PictureTest.h"
#include "engine/render/PictureFile.h"
#include "support/TemporaryFolder.h"

using namespace engine;

class ArtSetsTest : public PictureTest {};

TEST_F(ArtSetsTest, OnlyTheKeptSetHasPixelsButAllCanBeDrawn) {
    TemporaryFolder folder;
    for (std::string set : {"hills", "bay"}) {
        std::filesystem::create_directories(folder.Path + "/art/worlds/" + set);
        // A single pixel stretched over 1000 by 1000 units, so the point checked in the middle
        // lies well inside it.
        PictureFile red{.PixelWidth = 1, .PixelHeight = 1, .Size = {1000, 1000}, .Pixels = {255, 0, 0, 255}};
        red.Write(folder.Path + "/art/worlds/" + set + "/fill.picture");
    }
    auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
    Resources::SetRoots({folder.Path, program / "content", program.parent_path() / "content"});
    auto hills = Resources::Load<Texture>("worlds/hills/fill"), bay = Resources::Load<Texture>("worlds/bay/fill");
    for (const auto& kept : {hills, bay}) {
        // The set is derived from the texture's own name, so SetOf and KeepOnly must agree on how
        // sets are named.
        ArtSets::KeepOnly(ArtSets::SetOf(kept->Name()));
        EXPECT_EQ(ArtSets::HasPixels(*hills), kept == hills);
        EXPECT_EQ(ArtSets::HasPixels(*bay), kept == bay);
    }
    // The bay was kept last, so this draws a picture whose pixels had been dropped.
    Place(hills, {0, 0});
    Draw();
    EXPECT_EQ(At(0, 0), 0xFF0000u);
}
