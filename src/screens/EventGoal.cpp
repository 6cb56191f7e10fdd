/*
 * Turns an event's mode into the text of its goal, a distance for a race and a time for a timed
 * event, and puts that into a translated title.
 */
#include "screens/EventGoal.h"

#include "backend/records/Social.h"
#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "simulation/run/GameResult.h"

std::string EventGoal(const Data::Event::EventData& event, bool inLongForm) {
    switch (event.Mode) {
        case Data::Event::Mode::Race: return FormatNumber(GameResult::DistanceFormula(event.LengthOfRace()), "F0");
        case Data::Event::Mode::Timed: return TimeHelper::FormatEventTime(event.RaceTotal, inLongForm);
        default: return {};
    }
}

std::string EventGoalText(const Data::Event::EventData& event) {
    // Survival has no goal to fill in, so no title is looked up.
    if (event.Mode == Data::Event::Mode::Survival) return {};
    return TranslationSystem::Instance().FormatString("UIEvent_" + NameOf(event.Mode), {EventGoal(event)});
}
