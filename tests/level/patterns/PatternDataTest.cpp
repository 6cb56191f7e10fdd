/*
 * Checks that pattern JSON comes back character for character, that typed records inside an
 * object's settings are handed out only under their own type, and that clones are independent of
 * their source. Most tests begin with Meadow, one record kept as text and compared as a whole, so
 * its key order and number format matter. The lookups for entry, exits and terrains run against a
 * small object database built by hand. The last test goes the whole way from a folder of files
 * over a generated list to a loaded resource.
 */
#include "level/patterns/PatternListData.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/data/GermanSystem.h"
#include "foundation/WPath.h"
#include "level/patterns/ObjectDatabaseController.h"
#include "level/terrain/TerrainObject.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Theme = ThemeManager::ThemeType;

namespace {
// Adds nothing to TerrainObject; GetTerrains needs one template that really is terrain to tell it
// from the plain LevelObject of the bumper.
class Hill : public TerrainObject {};

// Has to be exactly what Serialize writes, without blanks and with 1.0 rather than 1, since the
// tests compare the full text. The weights 10, 0, 3 are used again in the folder test, where the
// first and third decide the themes.
constexpr std::string_view Meadow =
    R"({"Id":"5f0c","Name":"Flat A","FileName":"Flat_A_5f0c","UseOnce":false,)"
    R"("IsCheckpoint":false,"Length":1200.5,"ThemeWeights":[10,0,3],"Tags":[1],"SupportedDifficultyPerTheme":[-1,0],"Objects":[)"
    R"({"Tag":-1,"TemplateId":"Terrain","GUID":"a","X":0,"Y":-20,"Z":3,"Angle":22.5,"ScaleX":1.0,"ScaleY":0.1,"FlipX":true,"AdditionalData":{)"
    R"("Side":3,"Curve":{"$type":"PathData","Loop":false,"PingPong":false,"Resolution":0.1,"Nodes":[)"
    R"({"LocalPosition":{"x":0.0,"y":0.5},"SpeedToNext":100.0,"WaitBeforeNext":0.0,"AccelerationToNext":0.0,)"
    R"("DecelerationFromPrevious":0.0,"Curve":0,"CustomData":{"10":2}}]},"Speed":2.5}}],"Created":{"$date":"2026-01-01T00:00:00Z"}})";
}  // namespace

COMPONENT(Hill, LevelObject)

TEST(PatternData, IsWrittenAsItWasReadInEveryLanguage) {
    // German writes a decimal comma, so 1200.5 or 22.5 would change if reading or writing followed
    // the language of the system.
    GermanSystem german;
    auto pattern = Json::Deserialize<PatternData>(Meadow);
    EXPECT_THAT(pattern.ThemeWeights, ElementsAre(10, 0, 3));
    EXPECT_EQ(Json::Serialize(pattern), Meadow);

    // Also after the path was taken out to be used.
    AdditionalData& settings = pattern.Objects[0]->AdditionalData;
    // Asking for the record gives a live object, and asking again must give the same one.
    // Serialize then has to write from that object, which is why the later change of Loop shows up
    // in the text.
    auto path = settings.Shared<WPath::PathData>("Curve");
    ASSERT_TRUE(path);
    EXPECT_EQ(path->Nodes[0]->LocalPosition, Vector2(0, 0.5f));
    EXPECT_EQ(settings.Shared<WPath::PathData>("Curve"), path);
    EXPECT_EQ(Json::Serialize(pattern), Meadow);
    path->Loop = true;
    EXPECT_THAT(Json::Serialize(pattern), HasSubstr(R"("$type":"PathData","Loop":true)"));
}

TEST(PatternData, HoldsOnlyRecordsOfTheTypeAskedFor) {
    // Each key fails for its own reason: a plain number, an object without a type, a different
    // type, the right type with a list where Loop needs a truth value, and a list instead of one
    // record. "absent" is not there at all.
    auto settings = Json::Deserialize<AdditionalData>(R"({
        "number": 5, "untyped": {"Loop": true}, "other": {"$type": "PatternData"}, "broken": {"$type": "PathData", "Loop": []},
        "list": {"$type": "PathData[]", "$values": [{"Loop": true}]}
    })");
    for (std::string key : {"number", "untyped", "other", "broken", "list", "absent"})
        EXPECT_FALSE(settings.Shared<WPath::PathData>(key)) << key;
    EXPECT_TRUE(settings.Shared<std::vector<WPath::PathData>>("list")->at(0).Loop);
    // Asked once more because the entry has by now been turned into a vector, which must not pass
    // for a single PathData either.
    EXPECT_FALSE(settings.Shared<WPath::PathData>("list"));
    // Set replaces the entry together with the vector already made from it, so the old type finds
    // nothing and the number is read instead.
    settings.Set("list", 7);
    EXPECT_FALSE(settings.Shared<std::vector<WPath::PathData>>("list"));
    EXPECT_EQ(settings.Integer("list"), 7);
}

TEST(PatternData, ClonesShareNothing) {
    auto pattern = Json::Deserialize<PatternData>(Meadow);
    auto path = pattern.Objects[0]->AdditionalData.Shared<WPath::PathData>("Curve");
    // The path was taken out before cloning, so the clone has to copy the live object too and not
    // just its text. The file name is built anew from the name and the fresh id, with the blank of
    // "Flat A" as an underscore.
    auto clone = PatternData::Clone(pattern);
    EXPECT_EQ(clone->Id.size(), 32);
    EXPECT_EQ(clone->FileName, "Flat_A_" + clone->Id);
    // Written through the clone and read through the original's path, which must still say 0.
    clone->Objects[0]->AdditionalData.Shared<WPath::PathData>("Curve")->Nodes[0]->LocalPosition.x = 9;
    EXPECT_EQ(path->Nodes[0]->LocalPosition.x, 0);
    EXPECT_NE(PatternObjectData::Clone(*pattern.Objects[0])->GUID, "a");

    // Copied values share the objects, and every tag comes once.
    pattern.Tags = {PatternData::PatternTagFilter::Boulders, PatternData::PatternTagFilter::Boulders,
                    PatternData::PatternTagFilter::Bumpers};
    PatternData copy;
    copy.CopyValues(pattern);
    EXPECT_EQ(copy.Objects, pattern.Objects);
    EXPECT_THAT(copy.Tags,
                ElementsAre(PatternData::PatternTagFilter::Boulders, PatternData::PatternTagFilter::Bumpers));
}

// The tag has the bits of Beach and 8. Asking for 8 | 16 fails because 16 is missing, and asking
// for Zoo fails on the theme. Asking for 0 leaves just the theme to be matched, and the tag of a
// new object passes even for 255.
TEST(PatternData, PlacesAnObjectWhereItsTagHasAllBits) {
    constexpr int hard = 8, expert = 16;
    int tag = PatternObjectData::ThemeToTags(Theme::Beach) | hard;
    EXPECT_TRUE(PatternObjectData::VerifyTags(hard, Theme::Beach, tag));
    EXPECT_FALSE(PatternObjectData::VerifyTags(hard | expert, Theme::Beach, tag));
    EXPECT_FALSE(PatternObjectData::VerifyTags(hard, Theme::Zoo, tag));
    EXPECT_TRUE(PatternObjectData::VerifyTags(0, Theme::Beach, tag));
    EXPECT_TRUE(PatternObjectData::VerifyTags(255, Theme::Tutorial, PatternObjectData().Tag));
}

TEST(PatternData, FindsConnectionsAndTerrains) {
    auto* database = SceneObject::Create("database")->Add<ObjectDatabaseController>();
    for (std::string id : {"Terrain", "Bumper"}) {
        SceneObject* object = SceneObject::Create(id);
        // Both are found by TemplateId, but only the one made as a Hill counts as terrain.
        LevelObject* made = id == "Terrain" ? object->Add<Hill>() : object->Add<LevelObject>();
        made->TemplateId = id;
        database->Objects.push_back(made);
    }
    PatternData pattern;
    EXPECT_FALSE(PatternData().GetEntryConnection());
    // "Unknown" and the connections have no template in the database. The connections are still
    // found by their ids, in the order of Objects, and the unknown one is passed over when
    // terrains are collected.
    for (std::string id :
         {"Bumper", "Other_ConnectionExit", "Terrain", "Other_ConnectionEntry", "Unknown", "Other_ConnectionExit"})
        pattern.Objects.push_back(std::make_shared<PatternObjectData>(id));
    EXPECT_EQ(pattern.GetEntryConnection(), pattern.Objects[3].get());
    EXPECT_THAT(pattern.GetExitConnections(), ElementsAre(pattern.Objects[1], pattern.Objects[5]));
    EXPECT_THAT(pattern.GetTerrains(), ElementsAre(pattern.Objects[2]));
    Loop::Clear();
}

TEST(PatternListData, ListsAFolderWithItsThemes) {
    TemporaryFolder folder;
    std::filesystem::create_directory(folder.Path + "/meadow");
    std::ofstream(folder.Path + "/meadow/a.json") << Meadow;
    // No weight here is above zero, so this pattern must be listed with no theme at all.
    std::ofstream(folder.Path + "/meadow/b.json") << R"({"ThemeWeights": [0, 0, -1]})";
    Resources::SetRoots({folder.Path});
    PatternListData list;
    list.PatternsPath = "meadow";
    list.PopulatePatternList();
    std::ofstream(folder.Path + "/list.json") << Json::Serialize(list);

    // Set again because list.json was written after the roots were first set.
    Resources::SetRoots({folder.Path});
    auto loaded = Resources::Load<PatternListData>("list");
    // Comes before the checks, so that a failed ASSERT cannot leave the roots on the temporary
    // folder for the next test.
    UseGameContent();
    ASSERT_EQ(loaded->PatternAssetDatas.size(), 2);
    EXPECT_EQ(loaded->PatternAssetDatas[0].Asset, "meadow/a");
    // The place of a weight is the value of its theme: 10 stands at 0 and 3 at 2, while the 0
    // between them drops out.
    EXPECT_THAT(loaded->PatternAssetDatas[0].Themes, ElementsAre(Theme::NightMountain, Theme::Halloween));
    EXPECT_THAT(loaded->PatternAssetDatas[1].Themes, IsEmpty());
}
