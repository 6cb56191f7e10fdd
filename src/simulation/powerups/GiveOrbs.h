#pragma once
#include <optional>

#include "backend/records/Equipment.h"
#include "engine/core/Math.h"

class Vazi;

// A batch of time orbs that something gives once, such as a barrier that breaks.
class GiveOrbs {
public:
    int MinTimeOrbs = 0;
    int MaxTimeOrbs = 0;                                       // never reached
    std::optional<Data::Equipment::Stats> TimeOrbsStatFactor;  // a tuning value that multiplies the number

    void Init();  // draws the number
    void Give(engine::Vector2 startingPosition, Vazi* vazi, float multiplier);

private:
    int _timeOrbsReward = 0;
    bool _isCollected = false;
};
