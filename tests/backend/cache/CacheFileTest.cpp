#include <gtest/gtest.h>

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
    // Alone in the folder.
    static void Put(const std::string& bytes) {
        Files::Remove("game.json");
        Files::Write("game.json", bytes);
    }

private:
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
};
}  // namespace

TEST_F(CacheFile, GivesTheTextBackAndHidesIt) {
    std::string text = "{\"name\":\"J\u00f6rg \U0001F600\"}";
    LocalDataPersistor::SaveLocal(text, "game.json");
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), text);
    EXPECT_EQ(Files::Read("game.json")->find("name"), std::string::npos);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("levels.json"), "");
    EXPECT_FALSE(Files::Exists("levels.json"));
}

// Players keep their accounts in such files.
TEST_F(CacheFile, OfAnyEarlierGameStaysReadable) {
    std::string bytes;
    FromBase64("AcgTd00nltimTUrthfYjhwi5hLHdCjdlkb7rGZV8n8z5J2yKrdoHPmEJuwoVo2++yTAjclXntQQxgIs1", bytes);
    Put(bytes);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "{\"a\":\"\U0001F600\"}");
}

TEST_F(CacheFile, DamagedIsNoneAndSetAside) {
    LocalDataPersistor::SaveLocal("a text", "game.json");
    std::string damaged = *Files::Read("game.json");
    damaged[20] ^= 4;
    Put(damaged);
    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "");
    EXPECT_FALSE(Files::Exists("game.json"));
    EXPECT_EQ(Files::Read("game.json.unreadable"), damaged);
}

TEST_F(CacheFile, DamagedGivesWayToTheOneBefore) {
    LocalDataPersistor::SaveLocal("old", "game.json");
    LocalDataPersistor::SaveLocal("new", "game.json");
    std::string damaged = *Files::Read("game.json");
    damaged.back() ^= 1;
    std::string previous = *Files::ReadPrevious("game.json");
    Put(previous);
    Files::Write("game.json", damaged);

    EXPECT_EQ(LocalDataPersistor::LoadLocal("game.json"), "old");
    EXPECT_EQ(*Files::Read("game.json"), previous);  // there again for whoever comes next
}
