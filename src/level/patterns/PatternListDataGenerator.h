#pragma once
#include "engine/core/Component.h"
#include "level/patterns/PatternListData.h"

// Holds a list of patterns where an author can get at it. It does nothing in the game.
class PatternListDataGenerator : public Component {
public:
    std::shared_ptr<::PatternListData> PatternListData;
};
