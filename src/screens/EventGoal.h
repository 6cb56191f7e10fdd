#pragma once
#include <string>

namespace Data::Event {
struct EventData;
}

// How long an event lasts, or how far it goes, without a unit for metres. Empty where there is no end.
std::string EventGoal(const Data::Event::EventData& event, bool inLongForm = false);
// The same as a title.
std::string EventGoalText(const Data::Event::EventData& event);
