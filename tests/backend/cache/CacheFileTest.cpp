/*
 * Saves texts through LocalDataPersistor, spoils the file on disk and checks what a later load
 * makes of it. A file that can't be used is moved to the same name with ".unreadable", and the one
 * saved before takes its place; without one the load gives an empty text. Each test has a
 * temporary folder of its own.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "backend/cache/LocalDataPersistor.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "foundation/Engine.h"
#include "support/TemporaryFolder.h"

namespace {
class CacheFile : public testing::Test {
protected:
    CacheFile() { Files::SetDataFolder(_folder.Path); }
    ~CacheFile() override { Files::SetDataFolder(_before); }
    static std::string Path(const std::string& name) { return Files::DataFolder() + "/" + name; }
    static void Save(const std::string& text) {
        LocalDataPersistor::SaveLocal(text, "game.json");
        // The tests go to the file itself right after this, so the save has to be complete here.
        Files::Finish();
    }
    static void Put(const std::string& bytes, const std::string& name = "game.json") {
        // Writes past Files, so the previous file stays as it is. The stream is a temporary and
        // closes at the end of the statement, before anything loads.
        std::ofstream(Path(name), std::ios::binary) << bytes;
    }
    // With each byte changed, and cut off before each.
    static std::vector<std::string> Damaged(const std::string& whole) {
        std::vector<std::string> files;
        for (size_t i = 0; i < whole.size(); ++i) {
            // The flipped bit moves along with the position: bit 0 in byte 0, bit 1 in byte 9.
            // Together with the cuts, a file of 20 bytes gives 40 variants, among them an empty
            // one.
            files.emplace_back(whole)[i] ^= char(1 << i % 8);
            files.push_back(whole.substr(0, i));
        }
        return files;
    }

private:
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
};
}  // namespace

TEST_F(CacheFile, GivesTheTextBackAndHidesIt) {
    // One character outside ASCII and one that takes two units in UTF-16, where a careless
    // conversion would lose something.
    std::string text = "{\"name\":\"J\u00f6rg \U0001F600\"}";
    Save(text);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), text);
    EXPECT_EQ(Files::Read("game.json")->find("name"), std::string::npos);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("levels.json"), "");
    EXPECT_FALSE(Files::Exists("levels.json"));
}

// Players keep their accounts in such files.
TEST_F(CacheFile, OfAnyEarlierGameStaysReadable) {
    std::string bytes;
    // Fixed bytes, because saving and loading with the same code would still succeed after a
    // change of the format on both sides.
    FromBase64("AcgTd00nltimTUrthfYjhwi5hLHdCjdlkb7rGZV8n8z5J2yKrdoHPmEJuwoVo2++yTAjclXntQQxgIs1", bytes);
    Put(bytes);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "{\"a\":\"\U0001F600\"}");
}

TEST_F(CacheFile, DamagedIsNoneAndSetAside) {
    // Saved only once, so there is no earlier file to fall back on.
    Save("a text");
    for (const std::string& damaged : Damaged(*Files::Read("game.json"))) {
        Put(damaged);
        EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "");
        EXPECT_FALSE(Files::Exists("game.json"));
        EXPECT_EQ(Files::Read("game.json.unreadable"), damaged);
    }
}

TEST_F(CacheFile, DamagedGivesWayToTheOneBefore) {
    Save("old");
    Save("new");
    // Compared as stored bytes further down, to show that the file itself is put back and not just
    // its text returned.
    std::string previous = *Files::ReadPrevious("game.json");
    for (const std::string& damaged : Damaged(*Files::Read("game.json"))) {
        Put(damaged);
        // Each round needs the previous file again, so falling back on it must not use it up.
        EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "old");
        EXPECT_EQ(Files::Read("game.json"), previous);  // there again for whoever comes next
        EXPECT_EQ(Files::Read("game.json.unreadable"), damaged);
    }
}

TEST_F(CacheFile, ThatCannotBeReadIsKeptAside) {
    Save("old");
    std::filesystem::rename(Path("game.json"), Path("game.json.previous"));
    // A directory under the file's name makes reading fail whatever the permissions are. The
    // rename before it has freed the name and turned the only save into the previous one.
    std::filesystem::create_directory(Path("game.json"));  // not even root can read that
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "old");
    EXPECT_TRUE(std::filesystem::is_directory(Path("game.json.unreadable")));
    // Saving works again only because the load has moved the directory out of the way.
    Save("new");
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "new");
}
