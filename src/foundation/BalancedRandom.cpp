/*
 * Draws an index in proportion to the current weights, then shifts those weights so that later
 * draws depend on earlier ones. The four weight lists run in parallel, one element per entry, and
 * the setters refuse lengths that would break this. A draw that finds no positive weight can still
 * grow the weights, so a later one may succeed.
 */
#include "foundation/BalancedRandom.h"

#include <limits>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace {
constexpr int64_t MostWeight = std::numeric_limits<int>::max();
}

void BalancedRandom::SetWeightsSettings(const Weights& forInitAndIncrease, bool initWeights) {
    // The middle list is all zeros: a chosen entry drops to 0.
    SetWeightsSettings(forInitAndIncrease, Weights(forInitAndIncrease.size()), forInitAndIncrease, initWeights);
}

void BalancedRandom::SetWeightsSettings(const Weights& forInit, const Weights& onUsed, const Weights& increase,
                                        bool initWeights) {
    // A mismatch leaves all four lists as they were.
    if (onUsed.size() != forInit.size() || increase.size() != forInit.size())
        return Log::Error("BalancedRandom.SetWeightsSettings: weightsForInit length and/or weightReset length "
                          "and/or weightsIncrease length mismatch");
    Weights current = forInit;
    // Current weights 5, 1 and start weights 2, 2, 2 give 5, 1, 2.
    if (!initWeights) std::copy_n(_current.begin(), std::min(_current.size(), current.size()), current.begin());
    _forInit = forInit, _onUsed = onUsed, _increase = increase, _current = std::move(current);
}

void BalancedRandom::SetWeights(const Weights& weights) {
    if (weights.size() != _current.size())
        return Log::Error("BalancedRandom.SetWeights: weights length and _currentWeights length mismatch");
    _current = weights;
}

int BalancedRandom::GetRandom(bool affectWeights, bool alwaysReturnValid) {
    if (_current.empty()) return -1;
    if (!_random) _random.emplace(uint64_t(Clock::Utc().Ticks));
    // Without a positive increase, repeating could never make a weight positive and the loop would
    // not end.
    bool canGrow = std::ranges::any_of(_increase, [](int increase) { return increase > 0; });
    do {
        int index = Pick();
        if (index >= 0) {
            if (affectWeights) AffectWeights(index);
            return index;
        }
        if (affectWeights) IncreaseWeights();
    } while (affectWeights && alwaysReturnValid && canGrow);
    return alwaysReturnValid ? _random->Next(int(_current.size())) : -1;
}

int BalancedRandom::Pick() {
    int64_t total = 0;
    for (int weight : _current) total += std::max(weight, 0);
    // Weights 2 and 3 draw from 0 to 4: 0, 1 and 2 choose the first entry, 3 and 4 the second. The
    // sum is 64-bit because a few large weights exceed an int.
    int64_t rest = _random->Next(int(std::min(total, MostWeight)));
    for (size_t i = 0; i < _current.size(); ++i) {
        rest -= _current[i];
        // Levels are seeded with it: 0 counts too, though that favours the first entry by one draw.
        if (rest <= 0 && _current[i] > 0) return int(i);
    }
    return -1;
}

void BalancedRandom::AffectWeights(int index) {
    if (index < 0 || size_t(index) >= _onUsed.size())
        return Log::Error("BalancedRandom.AffectWeights: index parameter out of range");
    // Growth comes first so that the chosen entry ends exactly at its "on used" weight. With
    // weights and increases 2, 3 and a reset to 0, choosing entry 0 gives 4, 6 and then 0, 6.
    IncreaseWeights();
    _current[size_t(index)] = _onUsed[size_t(index)];
}

void BalancedRandom::IncreaseWeights() {
    for (size_t i = 0; i < _current.size(); ++i)
        _current[i] = int(std::clamp(int64_t(_current[i]) + _increase[i], -MostWeight, MostWeight));
}
