#pragma once
#include "Pattern.h"

// A drawing of the whole pattern for its author, as SVG: all difficulties at once, dangers in red.
std::string PlanOf(const Pattern& pattern);
