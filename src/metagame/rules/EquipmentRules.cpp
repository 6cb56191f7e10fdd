/*
 * Turns items, their levels and the configuration into gameplay values. Tier, rarity and level
 * give an item's modifier, which picks a point between each stat's minimum and maximum;
 * TuningValues sums these over the worn items and multiplies the base by the result. ApplyMutators
 * overwrites some of the values and so has to come after it. Table lookups go through EntryOf or a
 * size test, so a short table gives a default and not a read past its end.
 */
#include "metagame/rules/EquipmentRules.h"

#include <algorithm>

#include "metagame/rules/EntryOf.h"

using Data::Equipment::RarityType;
using Data::Equipment::Tier;
using Data::Event::Mutators;
using Rules::EntryOf;
using Config = Data::GameConfiguration::EquipmentConfig;

namespace {

float Percent(const std::vector<Data::GameConfiguration::PerRarityList>& list, Tier tier, RarityType rarity) {
    return size_t(tier) < list.size() ? EntryOf(list[size_t(tier)].PerRarity, rarity) / 100 : 0;
}

}  // namespace

namespace Rules {

// The tables hold percentages: 20 and 60 at half progress give 0.2 + 0.4 * 0.5 = 0.4.
float BaseModifier(const Config& config, Tier tier, RarityType rarity, float progress) {
    float low = Percent(config.MinTierModifier, tier, rarity), high = Percent(config.MaxTierModifier, tier, rarity);
    return low + (high - low) * progress;
}

float ItemModifier(const Config& config, const Data::EquipmentConfigData& item, float level) {
    // Level 1 is progress 0 and the last level is 1, so level 3 of 5 gives 2 / 4. With a single
    // level there are no steps to divide by, and the item counts as fully upgraded.
    int steps = MaxLevel(config, item.Rarity) - 1;
    return BaseModifier(config, item.Tier, item.Rarity, steps > 0 ? (level - 1) / float(steps) : 1);
}

float StatValue(const Config& config, Stats stat, float modifier) {
    float low = EntryOf(config.MinStatValues, stat), high = EntryOf(config.MaxStatValues, stat);
    return low + (high - low) * modifier;
}

Data::OrderedMap<Stats, float> ItemStats(const Config& config, const Data::EquipmentConfigData& item, float level) {
    Data::OrderedMap<Stats, float> values;
    // A negative number in the table would become huge in the cast, hence the floor of 0. A stat
    // that the item lists twice adds up below.
    size_t count = std::min(item.Stats.size(), size_t(std::max(EntryOf(config.StatsPerRarity, item.Rarity), 0)));
    for (size_t i = 0; i < count; ++i)
        values[item.Stats[i]] += StatValue(config, item.Stats[i], ItemModifier(config, item, level));
    return values;
}

// Doubles with each level: 2 at level 1, 16 at level 4. The remainder keeps the shift below 32,
// from where it would be undefined.
int UpgradeCopies(float level) { return int(1u << (unsigned(int(level)) % 32)); }

int UpgradeRuvizaz(const Config& config, RarityType rarity, float level) {
    const auto& rows = config.UpgradeConfig.RuvizazCostPerLevelPerRarity;
    // The first row is for level 1. With 9 rows, level 9 pays the last one, and level 10 gives 0
    // because it has no row.
    if (level < 1 || level > float(rows.size())) return 0;
    return int(EntryOf(rows[size_t(level) - 1].PerRarity, rarity));
}

int MaxLevel(const Config& config, RarityType rarity) { return EntryOf(config.MaxLevelPerRarity, rarity); }

int TierUnlockLevel(const Config& config, Tier tier) { return EntryOf(config.TierLevels, tier); }

std::vector<float> TuningValues(const Config& config, std::vector<float> base, std::span<const WornItem> items) {
    Data::OrderedMap<Stats, float> factors;
    // Values add to a factor that starts at 1: 0.2 and 0.3 from two items make 1.5, not 1.2 * 1.3,
    // and turn a base of 10 into 15.
    auto add = [&](Stats stat, float value) { factors[stat] = factors.ValueOr(stat, 1) + value; };
    for (const WornItem& worn : items)
        for (const auto& [stat, value] : ItemStats(config, *worn.Item, worn.Level)) {
            // A granted stat takes its value from its own range, with the modifier of the item
            // that grants it.
            if (const std::vector<int>* granted = config.Substats.Find(int(stat)))
                for (int other : *granted)
                    add(Stats(other), StatValue(config, Stats(other), ItemModifier(config, *worn.Item, worn.Level)));
            add(stat, value);
        }
    base.resize(Data::Equipment::StatsCount, 1);
    for (const auto& [stat, factor] : factors)
        if (size_t(stat) < base.size()) base[size_t(stat)] *= factor;
    return base;
}

void ApplyMutators(const Config& config, const std::vector<float>& base, const std::vector<Mutators>& mutators,
                   std::vector<float>& values) {
    using enum Stats;
    auto isOn = [&](Mutators mutator) {
        return std::find(mutators.begin(), mutators.end(), mutator) != mutators.end();
    };
    auto set = [&](std::initializer_list<Stats> stats, auto valueOf) {
        for (Stats stat : stats)
            if (size_t(stat) < values.size()) values[size_t(stat)] = valueOf(stat);
    };
    // Starts from the untuned base, so worn items no longer matter for these stats: a base of 10
    // and a maximum of 0.5 give 15.
    auto beyondMaximum = [&](Stats stat) {
        return EntryOf(base, stat, 1.f) * (EntryOf(config.MaxStatValues, stat) + 1);
    };

    if (isOn(Mutators::SuperCorners))
        set({SharperTurns, Acceleration, LateralCompensation, LunsaSpeedFactor}, beyondMaximum);
    if (isOn(Mutators::FatNFurious))
        set({MaxSpeed, SharperTurns, Acceleration, LateralCompensation, LunsaSpeedFactor}, beyondMaximum);
    if (isOn(Mutators::PassGo)) set({CheckpointLifetimeBonusFactor}, [](Stats) { return 1.f; });
    if (isOn(Mutators::InstaDeath)) {
        set({ResistDamage}, [](Stats) { return 0.f; });
        set({ExplosionDamageFactor, FireDamageFactor, SpikeDamageFactor, ToxicDamageFactor},
            [](Stats) { return 100.f; });
    }
}

}  // namespace Rules
