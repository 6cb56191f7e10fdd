#pragma once
#include <optional>
#include <vector>

#include "engine/core/Random.h"
#include "foundation/Engine.h"

// Chooses among weighted entries and can make those that did not come up for a while likelier: each
// choice adds every entry's increase to its weight and sets the chosen one to its weight "on used".
// The same seed and calls give the same choices.
class BalancedRandom {
public:
    using Weights = std::vector<int>;

    BalancedRandom() = default;
    // Start at these weights, drop to 0 when chosen, grow by them.
    explicit BalancedRandom(const Weights& forInitAndIncrease) { SetWeightsSettings(forInitAndIncrease, true); }
    BalancedRandom(const Weights& forInit, const Weights& onUsed, const Weights& increase) {
        SetWeightsSettings(forInit, onUsed, increase, true);
    }

    // Without `initWeights` the present weights stay; new entries get their start weight.
    void SetWeightsSettings(const Weights& forInitAndIncrease, bool initWeights);
    void SetWeightsSettings(const Weights& forInit, const Weights& onUsed, const Weights& increase, bool initWeights);
    const Weights& WeightsForInit() const { return _forInit; }
    const Weights& WeightsOnUsed() const { return _onUsed; }
    const Weights& WeightsIncrease() const { return _increase; }
    const Weights& CurrentWeights() const { return _current; }
    void SetWeights(const Weights& weights);

    void InitRandom(int seed) { _random.emplace(uint64_t(seed)); }
    // The index chosen, or -1. With `alwaysReturnValid` weights of 0 grow until one is chosen, or any
    // entry is taken when none can.
    int GetRandom(bool affectWeights, bool alwaysReturnValid);
    void AffectWeights(int index);  // as if it had been chosen

private:
    int Pick();
    void IncreaseWeights();

    Weights _forInit, _onUsed, _increase, _current;
    std::optional<SeededRandom> _random;
};
