// The content that comes with the game fits together, and every name in it has a text.
#include <fstream>

#include "backend/records/Social.h"
#include "foundation/EnumInfo.h"
#include "foundation/Failure.h"
#include "metagame/rules/ConfigurationCheck.h"
#include "services/backend/Content.h"
#include "support/GameContent.h"

#include <gmock/gmock.h>

using testing::IsEmpty;
using testing::SizeIs;

namespace {

class ContentTest : public testing::Test {
protected:
    ContentTest() {
        UseGameContent();
        Content = host::Content::Shipped();
    }
    ~ContentTest() override { engine::Resources::SetRoots({}); }

    std::shared_ptr<const host::Content> Content;
};

class Texts {
public:
    Texts() {
        std::istringstream file(engine::Resources::ReadFile("texts/English.txt"));
        for (std::string line; std::getline(file, line);) {
            size_t equals = line.find('=');
            if (equals == line.npos) continue;
            EXPECT_TRUE(_texts.emplace(line.substr(0, equals), line.substr(equals + 1)).second) << line;
        }
    }
    void Expect(const std::string& key) { EXPECT_NE(_texts[key], "") << key; }
    template <class Enumeration> void ExpectAll(const std::string& start, const std::string& end = "") {
        for (std::string_view name : EnumInfo<Enumeration>::Names()) Expect(start + std::string(name) + end);
    }

private:
    std::map<std::string, std::string> _texts;
};

}  // namespace

TEST_F(ContentTest, FitsTogether) {
    EXPECT_THAT(Content->Faults(), IsEmpty());
    EXPECT_THAT(Content->Configuration.Equipment.EquipmentData, SizeIs(48));
    for (const char* code : {"Bundle_Starter", "Bundle_Tier_1", "Bundle_Monthly", "Bundle_Ruvizaz_Large_Weekend", "LootChest_Mystical_Weekend"})
        EXPECT_TRUE(Content->FindGood(code)) << code;
}

TEST_F(ContentTest, IsFoundOutWhenItDoesNot) {
    using Breaking = std::function<void(Data::GameConfiguration&)>;
    const Breaking breaks[] = {
        [](auto& it) { it.CurrentClientVersion = 161; },
        [](auto& it) { it.Player.RequiredXPToLevel.pop_back(); },
        [](auto& it) { it.Events.LeaderboardPrecisionCompensator = 0; },
        [](auto& it) { it.Equipment.BaseGameplayValues.pop_back(); },
        [](auto& it) { it.Equipment.UpgradeConfig.RuvizazCostPerLevelPerRarity[0].PerRarity[0] = 0; },
        [](auto& it) { it.Equipment.UpgradeConfig.RuvizazCostPerLevelPerRarity.pop_back(); },
        [](auto& it) { it.Equipment.MaxLevelPerRarity[0] = 1; },
        [](auto& it) { it.Equipment.EquipmentData.begin()->second->Version = 161; },
        [](auto& it) { it.LootBox.UnlockData.begin()->second.TimeToUnlock = 0; },
        [](auto& it) { it.LootBox.UnlockData.at(int(Data::LootBoxRarity::Fan2)).MinimumLevel = 99; },
        [](auto& it) { it.Skins.UnlockDataPerRarity.begin()->second.CopiesNeeded = 0; },
        [](auto& it) { it.Achievements.Achievements.reset(); },
    };
    for (const Breaking& damage : breaks) {
        Data::GameConfiguration broken = host::Content::Shipped()->Configuration;
        damage(broken);
        EXPECT_THAT(Rules::FaultsOf(broken), SizeIs(testing::Ge(1u))) << &damage - breaks;
    }
}

TEST_F(ContentTest, HasATextForEveryName) {
    Texts texts;
    for (const host::ListedLevel& level : Content->Levels) {
        std::string key = "Level_" + level.Name;
        std::erase(key, ' ');
        texts.Expect(key);
    }
    for (const auto& [id, item] : Content->Configuration.Equipment.EquipmentData) texts.Expect("Equipment_" + std::to_string(id));
    for (const auto& [id, skin] : Content->Configuration.Skins.SkinsData) texts.Expect("Skin_" + std::to_string(id));
    for (const auto& [id, achievement] : *Content->Configuration.Achievements.Achievements) texts.Expect(achievement->Name);
    for (const host::Good& good : Content->Goods)
        if (good.Item.Tags == "special") texts.Expect("ShopSpecialOffer_" + good.Item.Name + "Title"), texts.Expect("ShopSpecialOffer_" + good.Item.Name + "Description");
    texts.ExpectAll<Data::Equipment::RarityType>("UIEquipment_");
    texts.ExpectAll<Data::Equipment::Stats>("Stat_");
    texts.ExpectAll<Data::Equipment::Stats>("Stat_", "_Description");
    texts.ExpectAll<Data::Event::Mutators>("Mutator_");
    texts.ExpectAll<Data::Event::Mutators>("Mutator_", "_Description");
    texts.ExpectAll<Data::ObjectiveType>("Objective_");
    for (FailureCodes code : EnumInfo<FailureCodes>::Values()) texts.Expect("BackendError_" + std::to_string(int(code)));
}
