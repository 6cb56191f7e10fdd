// The content that comes with the game fits together, and every name in it has a text.
#include <sstream>

#include "backend/request/Contract.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "backend/records/Social.h"
#include "foundation/EnumInfo.h"
#include "foundation/Failure.h"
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
        std::istringstream file(engine::Resources::ReadFile("Translations/eng.txt"));
        for (std::string line; std::getline(file, line);) {
            size_t equals = line.find('=');
            if (equals == line.npos) continue;
            EXPECT_TRUE(_texts.emplace(line.substr(0, equals), line.substr(equals + 1)).second) << line;
        }
    }
    void Expect(const std::string& key) { EXPECT_NE(_texts[key], "") << key; }
    template <class Enumeration>
    void ExpectAll(const std::string& start, const std::string& end = "") {
        for (std::string_view name : EnumInfo<Enumeration>::Names()) Expect(start + std::string(name) + end);
    }

private:
    std::map<std::string, std::string> _texts;
};

}  // namespace

TEST_F(ContentTest, FitsTogether) {
    EXPECT_THAT(Content->Faults(), IsEmpty());
    EXPECT_THAT(Content->Configuration.Equipment.EquipmentData, SizeIs(48));
    for (const char* code : {"Bundle_Starter", "Bundle_Tier_1", "Bundle_Monthly", "Bundle_Ruvizaz_Large_Weekend",
                             "LootChest_Mystical_Weekend"})
        EXPECT_TRUE(Content->FindGood(code)) << code;
}

TEST_F(ContentTest, IsFoundOutWhenItDoesNot) {
    using Data::Equipment::Stats;
    using Breaking = std::function<void(Data::GameConfiguration&, host::Content&)>;
    const Breaking breaks[] = {
        [](auto& it, auto&) { it.CurrentClientVersion = Backend::ClientVersion + 1; },
        [](auto& it, auto&) { it.Player.RequiredXPToLevel.pop_back(); },
        [](auto& it, auto&) { it.Events.LeaderboardPrecisionCompensator = 0; },
        [](auto& it, auto&) { it.Equipment.BaseGameplayValues.pop_back(); },
        [](auto& it, auto&) { it.Equipment.UpgradeConfig.RuvizazCostPerLevelPerRarity[0].PerRarity[0] = 0; },
        [](auto& it, auto&) { it.Equipment.UpgradeConfig.RuvizazCostPerLevelPerRarity.pop_back(); },
        [](auto& it, auto&) { it.Equipment.MaxLevelPerRarity[0] = 1; },
        [](auto& it, auto&) { it.Equipment.EquipmentData.begin()->second->Version = Backend::ClientVersion + 1; },
        [](auto& it, auto&) { it.Equipment.EquipmentData.erase(20013), it.Equipment.EquipmentData.erase(20014); },
        [](auto& it, auto&) {
            it.Equipment.EquipmentData.at(10022)->Stats = {Stats::SpikeDamageFactor, Stats::ResistDamage};
        },
        [](auto& it, auto&) { it.LootBox.UnlockData.begin()->second.TimeToUnlock = 0; },
        [](auto& it, auto&) { it.LootBox.UnlockData.at(int(Data::LootBoxRarity::Fan2)).MinimumLevel = 99; },
        [](auto& it, auto&) { it.Skins.UnlockDataPerRarity.begin()->second.CopiesNeeded = 0; },
        [](auto& it, auto&) { it.Skins.SkinsData.erase(2030); },
        [](auto& it, auto&) { it.Achievements.Achievements.reset(); },
        [](auto& it, auto&) { it.Leaderboard.GuestLBPlayerIDs.push_back("nobody"); },
        [](auto&, auto& all) { all.Chests.erase(int(Data::LootBoxRarity::Gold)); },
        [](auto&, auto& all) { all.Brackets.pop_back(); },
        [](auto&, auto& all) { all.Goods[0].Item.Tags = "chest "; },
        // A gain only with the double of the first time.
        [](auto&, auto& all) { const_cast<host::Good*>(all.FindGood("Bundle_Rez_E"))->Item.RezAwarded = 400; },
    };
    for (const Breaking& damage : breaks) {
        host::Content broken = *host::Content::Shipped();
        damage(broken.Configuration, broken);
        EXPECT_THAT(broken.Faults(), SizeIs(testing::Ge(1u))) << &damage - breaks;
    }
}

TEST_F(ContentTest, HasATextForEveryName) {
    Texts texts;
    for (const host::ListedLevel& level : Content->Levels) {
        std::string key = "Level_" + level.Name;
        std::erase(key, ' ');
        texts.Expect(key);
    }
    for (const auto& [id, item] : Content->Configuration.Equipment.EquipmentData)
        texts.Expect("Equipment_" + std::to_string(id));
    for (const auto& [id, skin] : Content->Configuration.Skins.SkinsData) texts.Expect("Skin_" + std::to_string(id));
    for (const auto& [id, achievement] : *Content->Configuration.Achievements.Achievements)
        texts.Expect(achievement->Name);
    for (const host::Good& good : Content->Goods)
        if (good.Item.Tags == "special" && good.When != host::Availability::Once)
            texts.Expect("ShopSpecialOffer_" + good.Item.Name + "Title"),
                texts.Expect("ShopSpecialOffer_" + good.Item.Name + "Description");
    texts.ExpectAll<Data::Equipment::RarityType>("UIEquipment_");
    texts.ExpectAll<Data::Equipment::Stats>("Stat_");
    texts.ExpectAll<Data::Equipment::Stats>("Stat_", "_Description");
    texts.ExpectAll<Data::Event::Mutators>("Mutator_");
    texts.ExpectAll<Data::Event::Mutators>("Mutator_", "_Description");
    texts.ExpectAll<Data::ObjectiveType>("Objective_");
    for (Data::LootBoxRarity rarity : EnumInfo<Data::LootBoxRarity>::Values())
        texts.Expect(LootBoxManager::LootBoxRarityName(rarity));
    for (const char* key : {"Common_ServerError", "Common_OK"}) texts.Expect(key);
    for (FailureCodes code : EnumInfo<FailureCodes>::Values())
        texts.Expect("BackendError_" + std::to_string(int(code)));
}
