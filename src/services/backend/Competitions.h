#pragma once
#include "backend/records/Social.h"
#include "services/backend/World.h"

namespace host {

class Player;

// The daily and the weekly event, each on a level and seed that are the same for everybody.
std::optional<Data::Event::EventData> FindEvent(World& world, const std::string& id);
std::vector<Data::Event::EventData> CurrentEvents(World& world);
// Those that run, of each kind the last finished one, and all whose rewards still wait for him.
std::vector<Data::Event::EventData> EventsFor(Player& player);

// The season that runs, else the next one to begin.
Data::Celebration::CelebrationData NextCelebration(const World& world);
// What belongs to no season always is.
bool IsInSeason(const World& world, Data::CelebrationType season);

}  // namespace host
