#pragma once
#include <memory>
#include <string>

#include "metagame/events/LeaderboardEntry.h"

// Knows the events and who the player runs against.
class EventManager {
public:
    static EventManager* Instance() { return nullptr; }

    std::shared_ptr<LeaderboardEntry> GetEventOpponent(const std::string& guid) const { return nullptr; }
};
