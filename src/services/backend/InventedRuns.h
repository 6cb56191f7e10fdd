#pragma once
#include <string>

#include "backend/records/Social.h"
#include "engine/core/Random.h"

namespace host {

// Recordings for scores that nobody flew. They are told along the road, so they fit every level, seed and mutator.
// The draws give each its own temperament.

// It comes to rest after so many units and seconds.
std::string InventRun(double distance, double seconds, engine::SeededRandom draws);
// `score`: the distance of a timed event, the seconds of a race.
std::string InventEventRun(const Data::Event::EventData& event, double score, engine::SeededRandom draws);

}  // namespace host
