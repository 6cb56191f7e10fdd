#pragma once
#include <string>
#include <string_view>

#include "engine/data/OrderedMap.h"

// The game's texts by key.
class TranslationSystem {
public:
    static TranslationSystem& Instance();
    std::string GetString(std::string_view key) const;  // empty when there is none

private:
    TranslationSystem();
    engine::OrderedMap<std::string, std::string> _texts;
};
