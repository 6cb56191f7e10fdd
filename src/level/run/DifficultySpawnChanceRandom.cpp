/*
 * Draws a difficulty at random, with weights that depend on the distance. For each difficulty of
 * the level, the band reached so far is copied to `_currentSpawnChances`, and its weights arm the
 * balanced random. The copies keep the order of `PatternSpawnChance`, because a drawn index is
 * turned back into a difficulty through it. The seed comes from the mode of the run, which must
 * therefore exist before this object.
 */
#include "level/run/DifficultySpawnChanceRandom.h"

#include "simulation/run/GameModeManager.h"

DifficultySpawnChanceRandom::DifficultySpawnChanceRandom(std::shared_ptr<const LevelData> data)
    : _data(std::move(data)) {
    const BaseMode* mode = GameModeManager::ModeOfRun();
    if (!mode) Log::Error("Create the mode before creating the spawn chance");
    // Fills the bands that Arm reads, so it has to come first.
    CurrentSpawnChance(0);
    Arm();
    _difficultyRandom.InitRandom(mode ? mode->Seed : 0);
}

PatternData::PatternDifficulty DifficultySpawnChanceRandom::GetRandom(float distance) {
    CurrentSpawnChance(distance);
    // Start weights alone are compared, so entering a band that differs only in its other two
    // weights does not arm the random anew.
    if (WeightsOf(&DistanceSpawnChances::WeightStart) != _difficultyRandom.WeightsForInit()) Arm();
    int index = _difficultyRandom.GetRandom(true, false);
    // A negative index means that nothing was drawn, and gives difficulty 0.
    return PatternData::PatternDifficulty(index < 0 ? 0 : _data->PatternSpawnChance[size_t(index)].Difficulty);
}

const std::vector<DistanceSpawnChances>& DifficultySpawnChanceRandom::CurrentSpawnChance(float distance) {
    _currentSpawnChances.clear();
    for (const LevelPatternDifficultySpawnChance& chance : _data->PatternSpawnChance) {
        // Added even if no band has been reached yet, so that indices still match the level's
        // list.
        DistanceSpawnChances& current = _currentSpawnChances.emplace_back();
        for (const DistanceSpawnChances& band : chance.SpawnChancePerDistance) {
            // Stopping here relies on bands in rising order. With bands at 0, 200 and 500,
            // distance 300 takes the one at 200, and so does exactly 200.
            if (band.Distance > distance) break;
            current = band;
        }
    }
    return _currentSpawnChances;
}

// The member pointer picks which of the three weights is collected, one for each difficulty in
// list order.
BalancedRandom::Weights DifficultySpawnChanceRandom::WeightsOf(int DistanceSpawnChances::* weight) const {
    BalancedRandom::Weights weights;
    for (const DistanceSpawnChances& band : _currentSpawnChances) weights.push_back(band.*weight);
    return weights;
}

void DifficultySpawnChanceRandom::Arm() {
    _difficultyRandom.SetWeightsSettings(WeightsOf(&DistanceSpawnChances::WeightStart),
                                         WeightsOf(&DistanceSpawnChances::WeightOnUse),
                                         WeightsOf(&DistanceSpawnChances::WeightIncrease), true);
}

void DifficultySpawnChanceRandom::SetDebugInfo() {
    auto listed = [](const auto& items, auto textOf) {
        std::string text;
        // Each entry is followed by a comma, the last one too: weights 3 and 1 read "3,1,".
        for (const auto& item : items) text += textOf(item) + ",";
        return text;
    };
    auto number = [](int weight) { return std::to_string(weight); };
    auto difficulty = [](const auto& chance) { return NameOf(PatternData::PatternDifficulty(chance.Difficulty)); };
    _weightsDifficulty = listed(_data->PatternSpawnChance, difficulty);
    _weightsDistance = listed(_currentSpawnChances, [](const auto& band) { return NumberText(band.Distance); });
    _weightsStart = listed(_difficultyRandom.WeightsForInit(), number);
    _weightsOnUse = listed(_difficultyRandom.WeightsOnUsed(), number);
    _weightsIncrease = listed(_difficultyRandom.WeightsIncrease(), number);
    _currentWeights = listed(_difficultyRandom.CurrentWeights(), number);
}
