#pragma once
#include "backend/records/Records.h"
#include "foundation/FlagExtensions.h"

namespace Data::Tutorial {

enum class TutorialSection : int64_t {
    Game1 = 1,
    MenuA = 2,
    MenuB = 4,
    UNUSED = 8,
    Level3Reached = 16,
    Event = 32,
    Friends = 64,
    Shop = 128,
    EquipmentUpgrade = 256,
    FanChest = 512,
    Game2 = 1024,
    Game3 = 2048,
    Level2Reached = 4096,
};
FLAGS(TutorialSection)

struct Tutorial {
    TutorialSection CompletedTutorials{};     // flags
    std::vector<int> CompletedStatTutorials;  // statistics whose first-use hint was shown
    OrderedMap<int, int> PowerupsTutorials;   // effect -> times picked up; the order decides draws
};

}  // namespace Data::Tutorial
