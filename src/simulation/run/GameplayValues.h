#pragma once
#include <vector>

#include "backend/records/Equipment.h"
#include "foundation/EnumInfo.h"

// Every property of the ball that equipment, events and effects change: one factor for each stat.
struct GameplayValues {
    std::vector<float> Values = std::vector<float>(size_t(EnumInfo<Data::Equipment::Stats>::Count()), 1.f);

    float& operator[](Data::Equipment::Stats stat) { return Values[size_t(stat)]; }
    float operator[](Data::Equipment::Stats stat) const { return Values[size_t(stat)]; }
};
