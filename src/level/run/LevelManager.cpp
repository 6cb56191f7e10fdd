#include "level/run/LevelManager.h"

#include <algorithm>

ENUMERATION(LevelManager::PlayModes, Normal, Event, Challenge, ReplayEvent, ReplayChallenge, ReplayAnalytical)
COMPONENT(LevelManager, Component, PlayMode)

bool LevelManager::HasMutator(Data::Event::Mutators mutator) {
    LevelManager* manager = Instance();
    if (!manager || !manager->CurrentEventData) return false;
    const auto& mutators = manager->CurrentEventData->Mutators;
    return std::ranges::find(mutators, mutator) != mutators.end();
}
