/*
 * Turns a watched video into its reward: the context sent by the client picks the box, the last
 * run, tickets or the objective, and the function for that gives the answer.
 */
#include "backend/records/Cheats.h"
#include "services/backend/Boxes.h"
#include "services/backend/Objectives.h"
#include "services/backend/Runs.h"
#include "services/backend/Tickets.h"

using Data::AdBoost::AdContext;
using Data::Event::EventType;

namespace host {

namespace {

// What a video was watched for.
Answer Boost(Player& me, const Given& given) {
    // This failure stays the answer for Cheats and for numbers that are no context, as the switch
    // has no default.
    Answer answer = FailureCodes::Deck_AdBoostUpdateFail;
    switch (AdContext(given.Integer("context"))) {
        case AdContext::LootBoxAd: answer = SpeedUpBox(me); break;
        case AdContext::SessionResultAd: answer = BoostLastRun(me); break;
        case AdContext::DailyTicketAd: answer = GiveTicketsForVideo(me, EventType::Daily); break;
        case AdContext::WeeklyTicketAd: answer = GiveTicketsForVideo(me, EventType::Weekly); break;
        case AdContext::DailyObjectiveAd: answer = FillAdObjective(me); break;
        case AdContext::Cheats: break;
    }
    // Runs after the switch whatever came of it, so a video counts for the objective even when its
    // reward was refused.
    me.Advance(Data::ObjectiveType::WatchAd);
    return answer;
}

}  // namespace

const Feature AdBoostEvents = {nullptr,
                               {
                                   {"AdBoost", FailureCodes::Deck_AdBoostUpdateFail, Boost},
                               }};

}  // namespace host
