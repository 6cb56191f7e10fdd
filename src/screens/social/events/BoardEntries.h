#pragma once
#include "metagame/events/EventManager.h"

// A board as it is shown, the best first. That of an event (else none) also has the player and the featured guests
// where the backend's rows leave them out, and that of all players brings his stored standing up to date.
std::vector<LeaderboardEntry> CompleteBoard(const EventManager::Rows& rows, const Data::Event::EventData* event,
                                            bool isFriendLeaderboard);
