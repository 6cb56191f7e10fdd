/*
 * Registers the player's tutorial progress and its sections.
 */
#include "backend/records/Tutorial.h"

#include "engine/core/Registry.h"

using namespace Data::Tutorial;

// The values are bits, not positions: Game1 with MenuB makes 5.
ENUMERATION(TutorialSection, Game1, MenuA, MenuB, UNUSED, Level3Reached, Event, Friends, Shop, EquipmentUpgrade,
            FanChest, Game2, Game3, Level2Reached)

RECORD(Data::Tutorial::Tutorial, void, (CompletedTutorials, Key("completeTutorials")),
       (CompletedStatTutorials, Key("completedStatTutorials")), (PowerupsTutorials, Key("powerupsTutorials")))
