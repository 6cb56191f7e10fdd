/*
 * Checks the game's arithmetic without managers, backend or clock: each test fills a small
 * configuration by hand, passes it in with plain values and compares the result. Even the current
 * time is an argument. Fields that a test leaves unset keep their defaults, and some cases depend
 * on that to show what missing data leads to. Several inputs lie on or next to a limit, which
 * fixes whether the limit itself is included.
 */
#include <gmock/gmock.h>

#include "metagame/rules/AchievementRules.h"
#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/LootBoxRules.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/rules/RunRules.h"

using namespace Data;
using Data::Equipment::RarityType;
using Data::Equipment::Tier;
using Data::Event::Mutators;
using Stat = Data::Equipment::Stats;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Two stats with 0.05 to 0.25; items of one kind go from 10 to 30 percent of that in five levels.
GameConfiguration::EquipmentConfig SmallEquipment() {
    GameConfiguration::EquipmentConfig config;
    config.MinTierModifier = {{{10}}};
    config.MaxTierModifier = {{{30}}};
    config.MaxLevelPerRarity = {5};
    config.StatsPerRarity = {2};
    config.MinStatValues.assign(31, 0.05f);
    config.MaxStatValues.assign(31, 0.25f);
    return config;
}

// A start of 0 means that unlocking has not begun; each entry in ads stands for one ad.
LootBox::LootBoxData Box(int64_t started, std::vector<int64_t> ads = {}) {
    return {"box", {}, LootBoxRarity::Silver, started, std::move(ads), 0};
}

}  // namespace

TEST(EquipmentRules, ValuesGrowWithTheLevel) {
    auto config = SmallEquipment();
    EquipmentConfigData item{
        1, 160, Tier::Tier1, RarityType::Common, {Stat::MaxSpeed, Stat::MaxSpeed, Stat::ExpFactor}};
    // The first level gets the lower percentage and the last the upper. Level 3 of 5 lies halfway
    // at 20 percent, so the stat is 0.05 + 0.2 * (0.25 - 0.05) = 0.09.
    EXPECT_FLOAT_EQ(Rules::ItemModifier(config, item, 1), 0.1f);
    EXPECT_FLOAT_EQ(Rules::ItemModifier(config, item, 5), 0.3f);
    EXPECT_FLOAT_EQ(Rules::StatValue(config, Stat::MaxSpeed, Rules::ItemModifier(config, item, 3)), 0.09f);
    // A stat listed twice counts twice; the third is beyond what this rarity has.
    auto stats = Rules::ItemStats(config, item, 3);
    EXPECT_EQ(stats.size(), 1u);
    EXPECT_FLOAT_EQ(stats[Stat::MaxSpeed], 0.18f);
    // With a single level there is no span to interpolate over, and the item gets the upper
    // percentage.
    config.MaxLevelPerRarity = {1};
    EXPECT_FLOAT_EQ(Rules::ItemModifier(config, item, 1), 0.3f);
}

TEST(EquipmentRules, ItemsMultiplyTheBaseByTheSumOfWhatTheyAdd) {
    auto config = SmallEquipment();
    config.MinTierModifier = config.MaxTierModifier = {{{100}}};
    config.MaxStatValues[size_t(Stat::MaxSpeed)] = 0.1f;
    config.MaxStatValues[size_t(Stat::MagnetRangeFactor)] = 0.02f;
    // An item that lists ExpFactor thereby also raises the magnet range, which it does not list
    // itself.
    config.Substats[int(Stat::ExpFactor)] = {int(Stat::MagnetRangeFactor)};
    EquipmentConfigData fast{1, 160, {}, {}, {Stat::MaxSpeed}},
        wise{20001, 160, {}, {}, {Stat::MaxSpeed, Stat::ExpFactor}};
    std::vector<float> base(30, 2);
    std::vector<Rules::WornItem> worn = {{&fast, 1}, {&wise, 1}};
    std::vector<float> values = Rules::TuningValues(config, base, worn);
    // Bonuses are summed before multiplying: 1 + 0.1 + 0.1 = 1.2, where item by item it would be
    // 1.21.
    EXPECT_FLOAT_EQ(values[size_t(Stat::MaxSpeed)], 2 * 1.2f);
    EXPECT_FLOAT_EQ(values[size_t(Stat::MagnetRangeFactor)], 2 * 1.02f);
    EXPECT_EQ(values[size_t(Stat::Acceleration)], 2);
    EXPECT_EQ(values.size(), 31u);
    // The base has only 30 values for 31 stats; the missing one counts as 1.
    EXPECT_EQ(values.back(), 1);
}

TEST(EquipmentRules, MutatorsReplaceWhatIsWorn) {
    auto config = SmallEquipment();
    // Base and worn values differ so that each result shows its origin: a stat that no mutator
    // touches keeps the 7.
    std::vector<float> base(31, 2), values(31, 7);
    Rules::ApplyMutators(config, base, {Mutators::InstaDeath, Mutators::FatNFurious, Mutators::PassGo}, values);
    EXPECT_FLOAT_EQ(values[size_t(Stat::MaxSpeed)], 2.5f);
    EXPECT_EQ(values[size_t(Stat::CheckpointLifetimeBonusFactor)], 1);
    EXPECT_EQ(values[size_t(Stat::ResistDamage)], 0);
    EXPECT_EQ(values[size_t(Stat::ToxicDamageFactor)], 100);
    EXPECT_EQ(values[size_t(Stat::ExpFactor)], 7);
}

TEST(EquipmentRules, UpgradesCostCopiesAndRuvizaz) {
    auto config = SmallEquipment();
    config.UpgradeConfig.RuvizazCostPerLevelPerRarity = {{{50, 75.9f, 125}}, {{80, 120, 200}}};
    EXPECT_EQ(Rules::UpgradeCopies(1), 2);
    EXPECT_EQ(Rules::UpgradeCopies(3), 8);
    // The first row belongs to Rare, the second to Epic. The level is the index as it stands, so
    // level 1 reads the second entry, and 75.9 is cut to 75.
    EXPECT_EQ(Rules::UpgradeRuvizaz(config, RarityType::Rare, 1), 75);
    EXPECT_EQ(Rules::UpgradeRuvizaz(config, RarityType::Epic, 2), 200);
    // A level past the end of its row costs 0.
    EXPECT_EQ(Rules::UpgradeRuvizaz(config, RarityType::Epic, 3), 0);
}

TEST(LootBoxRules, TimeAndAdsMakeOpeningCheaper) {
    GameConfiguration::LootBoxConfig config;
    config.AdBoostTimeBonus = 600'000;
    config.UnlockData[int(LootBoxRarity::Silver)] = {1, 3'600'000, 30};
    const int64_t start = 1'700'000'000'000;
    struct {
        LootBox::LootBoxData Box;
        int64_t Passed;
        int Remaining, Price;
    } cases[] = {
        {Box(0), 1'000'000, 3'600'000, 30},
        {Box(start), 1'000'000, 2'600'000, 22},
        {Box(start, {1, 2}), 1'000'000, 1'400'000, 12},
        {Box(start, {1, 2}), 3'000'000, 0, 0},
        {Box(start), -1'000'000, 4'600'000, 30},
    };
    for (const auto& [box, passed, remaining, price] : cases) {
        EXPECT_EQ(Rules::UnlockTimeRemaining(config, box, start + passed), remaining);
        EXPECT_EQ(Rules::OpenPrice(config, box, start + passed), price);
    }
    // Crystal has no unlock data here, and the highest int keeps it from being free.
    LootBox::LootBoxData unknown{"box", {}, LootBoxRarity::Crystal};
    EXPECT_EQ(Rules::OpenPrice(config, unknown, start), std::numeric_limits<int>::max());
}

TEST(LootBoxRules, MissedChestsComeNearer) {
    GameConfiguration::LootBoxConfig config;
    config.FailDistanceReduction = 0.1f, config.FailDistanceMaxReduction = 0.5f;
    EXPECT_FLOAT_EQ(Rules::MissionDistance(config, {"a", "level", {}, 1000, 0}), 1000);
    // Each miss takes 10 percent of the original distance: three leave 700, not 729. Seven would
    // take 70 percent, but the limit is 50.
    EXPECT_FLOAT_EQ(Rules::MissionDistance(config, {"a", "level", {}, 1000, 3}), 700);
    EXPECT_FLOAT_EQ(Rules::MissionDistance(config, {"a", "level", {}, 1000, 7}), 500);
}

TEST(LootBoxRules, FanChestsGrowWithThePlayer) {
    GameConfiguration::LootBoxConfig config;
    // A higher chest without unlock data is not given, even at level 50.
    EXPECT_EQ(Rules::FanChestRarity(config, 50), LootBoxRarity::Fan1);
    config.UnlockData[int(LootBoxRarity::Fan2)].MinimumLevel = 10;
    config.UnlockData[int(LootBoxRarity::Fan3)].MinimumLevel = 20;
    EXPECT_EQ(Rules::FanChestRarity(config, 9), LootBoxRarity::Fan1);
    EXPECT_EQ(Rules::FanChestRarity(config, 10), LootBoxRarity::Fan2);
    EXPECT_EQ(Rules::FanChestRarity(config, 20), LootBoxRarity::Fan3);
}

TEST(PriceRules, SkinsCostTheirMissingCopies) {
    GameConfiguration::SkinsConfig config;
    config.UnlockDataPerRarity[int(SkinRarity::Rare)] = {100, 3};
    config.UnlockDataPerRarity[int(SkinRarity::ShopExclusive)] = {400, 1};
    // Two of three copies are missing: 100 * 2 / 3 is cut to 66. With the flag, one copy alone is
    // priced, 33.
    EXPECT_EQ(Rules::SkinPrice(config, SkinRarity::Rare, 1, false), 66);
    EXPECT_EQ(Rules::SkinPrice(config, SkinRarity::Rare, 1, true), 33);
    EXPECT_EQ(Rules::SkinPrice(config, SkinRarity::Rare, 4, true), 0);
    EXPECT_EQ(Rules::SkinPrice(config, SkinRarity::ShopExclusive, 0, true), 400);
    EXPECT_EQ(Rules::SkinPrice(config, SkinRarity::Epic, 0, false), 0);
    // Each further copy costs 10 more, continuing from the count of 2: 10 * 3, 10 * 4 and 10 * 5.
    EXPECT_EQ(Rules::OfferedItemPrice(10, 2, 3), 30 + 40 + 50);
}

TEST(RunRules, MedalsRaiseTheScoreAndTiersFlattenTheGain) {
    GameConfiguration::LevelConfig config;
    config.DistanceModifier = 0.01f;
    config.ScoreMultipliers = {0.2f, 0.1f, 0.05f};
    using enum Level::CheckpointGrade;
    Level::CheckpointGrade medals[] = {Gold, None, Bronze};
    // Gold adds 0.2 and Bronze 0.05 to a factor of 1; None adds nothing.
    EXPECT_FLOAT_EQ(Rules::RunScore(config, 2000, medals), 1.25f * 70);

    config.XPTier1BasePower = 1, config.XPTier1BaseFactor = 0.5f, config.XPTier2Threshold = 100;
    config.XPTier2BasePower = 0.5f, config.XPTier2BaseFactor = 5, config.XPTier2Offset = 1;
    config.XPNormalGainFactor = 1, config.XPEventGainFactor = 2;
    EXPECT_EQ(Rules::RunExperience(config, 99, false, 1), 49);
    // The threshold itself still belongs to the first tier: 50 * 2 * 1.5 = 150, where the second
    // would give 51 * 3 = 153.
    EXPECT_EQ(Rules::RunExperience(config, 100, true, 1.5f), 150);
    // Above the threshold the root applies: 5 * 20 + 1 = 101.
    EXPECT_EQ(Rules::RunExperience(config, 400, false, 1), 101);
    EXPECT_EQ(Rules::RunExperience(config, 0, false, 1), 0);
}

TEST(RunRules, ParagonLevelsKeepTheLastRequirement) {
    GameConfiguration::PlayerConfig config;
    EXPECT_GT(config.ExperienceToLeave(1), 1'000'000'000'000);
    config.MaxLevel = 2;
    config.RequiredXPToLevel = {0, 60, 150};
    EXPECT_EQ(config.ExperienceToLeave(1), 60);
    // Levels beyond MaxLevel reuse the last entry, so level 9 needs what level 2 needs.
    EXPECT_EQ(config.ExperienceToLeave(9), 150);
}

TEST(AchievementRules, AmountsAddUpButLevelsStandAlone) {
    AchievementConfig orbs{"", Statistic::Stat::OrbCollected, {{10, 1}, {20, 2}, {30, 3}}};
    AchievementConfig level{"", Statistic::Stat::Level, {{5, 1}, {10, 2}}};
    // Amounts are needed one after the other, at totals of 10, 30 and 60, so 29 reaches only the
    // first. The result names each milestone's own amount, not the total.
    EXPECT_THAT(Rules::ReachedMilestones(orbs, 29), ElementsAre(10));
    EXPECT_THAT(Rules::ReachedMilestones(orbs, 60), ElementsAre(10, 20, 30));
    EXPECT_THAT(Rules::ReachedMilestones(level, 10), ElementsAre(5, 10));
    EXPECT_THAT(Rules::ReachedMilestones(level, 4), IsEmpty());
}
