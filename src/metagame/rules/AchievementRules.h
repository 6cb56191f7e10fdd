#pragma once
#include <vector>

#include "backend/records/Statistic.h"

namespace Rules {

// The milestones that a statistic has reached, in their order. Levels are milestones by themselves; those
// of other statistics are successive amounts, each counted on top of the ones before it.
std::vector<double> ReachedMilestones(const Data::AchievementConfig& achievement, double value);

}  // namespace Rules
