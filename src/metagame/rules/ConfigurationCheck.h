#pragma once
#include <string>
#include <vector>

#include "backend/records/GameConfiguration.h"

namespace Rules {

// What must hold in a configuration, or the game hangs, divides by zero or hides something for ever. One
// sentence for each fault.
std::vector<std::string> FaultsOf(const Data::GameConfiguration& configuration);

}  // namespace Rules
