#pragma once
#include <string>
#include <vector>

#include <fmt/format.h>

#include "backend/records/GameConfiguration.h"

namespace Rules {

// One sentence for each thing that does not hold.
struct FaultList : std::vector<std::string> {
    template <class... Values>
    void Unless(bool holds, fmt::format_string<Values...> fault, Values&&... values) {
        if (!holds) push_back(fmt::format(fault, std::forward<Values>(values)...));
    }
};

// What must hold in a configuration, or the game hangs, divides by zero or hides something for ever.
FaultList FaultsOf(const Data::GameConfiguration& configuration);

}  // namespace Rules
