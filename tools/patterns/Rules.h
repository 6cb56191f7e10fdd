#pragma once
#include "Pattern.h"

// Both refuse the first rule that they find broken.
void CheckPattern(const Pattern& pattern, const Tables& tables);
void CheckSet(const std::vector<Pattern>& patterns);

// Where too few patterns are left to choose from, so that they repeat; a line for each difficulty.
std::vector<std::string> FindShortages(const std::vector<Pattern>& patterns);
