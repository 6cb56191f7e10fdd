/*
 * Counts the tickets for daily and weekly events, which come back with time, for Rez or for a
 * video. No timer runs: the record holds the moment from which the current period counts, and
 * SettleTickets works out from it what has come back. TakeTicket sets that moment when the count
 * leaves the maximum, and GiveTicketBack reads from it whether the ticket must be returned. The
 * maximum limits recharging and refilling, not videos.
 */
#include <algorithm>

#include "services/backend/Settling.h"
#include "services/backend/Tickets.h"

using Data::Event::EventType;

namespace host {

namespace {

// What belongs to one kind of ticket.
struct Tickets {
    // The references lead into the player's record, so changes count at once and this must not
    // outlive the player.
    int& Count;
    int64_t& BelowMaximumSince;
    int64_t& LastVideo;
    int Maximum;
    int64_t RechargeTime;
    int ForVideo;
    int64_t VideoWait;
    FailureCodes VideoNotReady, AtMaximum;
};

// Whatever is not Daily is treated as Weekly, so an unchecked number has to be tested first, as
// Refill does.
Tickets TicketsOf(Player& player, EventType type) {
    auto& purse = player.Record.Currencies;
    auto& times = player.Record.Tickets;
    const auto& config = player.Config().Events;
    if (type == EventType::Daily)
        return {purse.DailyTicket,
                times.LastTimestampDailyTicketBelowMax,
                times.LastTimestampDailyTicketAdBoost,
                config.MaxDailyEventTicket,
                config.DailyTicketRechargeTimeMS,
                config.DailyTicketAdBoostAmount,
                config.DailyTicketAdBoostWaitDelay,
                FailureCodes::Server_DailyTicketAdBoostNotReadyYet,
                FailureCodes::Server_DailyTicketMaxAmountReached};
    return {purse.WeeklyTicket,
            times.LastTimestampWeeklyTicketBelowMax,
            times.LastTimestampWeeklyTicketAdBoost,
            config.MaxWeeklyEventTicket,
            config.WeeklyTicketRechargeTimeMS,
            config.WeeklyTicketAdBoostAmount,
            config.WeeklyTicketAdBoostWaitDelay,
            FailureCodes::Server_WeeklyTicketAdBoostNotReadyYet,
            FailureCodes::Server_WeeklyTicketMaxAmountReached};
}

Answer Refill(Player& me, const Given& given) {
    int type = given.Integer("eventType");
    if (type != int(EventType::Daily) && type != int(EventType::Weekly)) return FailureCodes::Level_InvalidEvent;
    Tickets tickets = TicketsOf(me, EventType(type));
    if (tickets.Count >= tickets.Maximum) return tickets.AtMaximum;
    if (!me.PayRez(me.Config().Events.TicketRefillRezCost)) return FailureCodes::Currency_NotEnoughRez;
    tickets.Count = tickets.Maximum;
    return Answer().With("totalTicketAmount", tickets.Count).With("rezBalance", me.Record.Currencies.Rez);
}

}  // namespace

void SettleTickets(Player& player) {
    for (EventType type : {EventType::Daily, EventType::Weekly}) {
        Tickets tickets = TicketsOf(player, type);
        // Also keeps a period of 0 out of the division below.
        if (tickets.Count >= tickets.Maximum || tickets.RechargeTime <= 0) continue;
        if (tickets.BelowMaximumSince == 0) tickets.BelowMaximumSince = player.Now();
        int64_t periods = (player.Now() - tickets.BelowMaximumSince) / tickets.RechargeTime;
        tickets.Count += int(std::min<int64_t>(periods, tickets.Maximum - tickets.Count));
        // Moves on by whole periods only, so a started one is not lost. With a maximum of 5, 3
        // tickets, a period of 100 and a start of 1000, the time 1250 gives 2 tickets and a new
        // start of 1200.
        tickets.BelowMaximumSince += periods * tickets.RechargeTime;
    }
}

// INT64_MAX when nothing is recharging. Settle first: a start of 0 would give a moment long past.
int64_t NextTicketTime(Player& player) {
    int64_t next = INT64_MAX;
    for (EventType type : {EventType::Daily, EventType::Weekly}) {
        Tickets tickets = TicketsOf(player, type);
        if (tickets.Count >= tickets.Maximum || tickets.RechargeTime <= 0) continue;
        next = std::min(next, tickets.BelowMaximumSince + tickets.RechargeTime);
    }
    return next;
}

bool TakeTicket(Player& player, EventType type) {
    Tickets tickets = TicketsOf(player, type);
    if (tickets.Count < 1) return false;
    if (tickets.Count >= tickets.Maximum)
        tickets.BelowMaximumSince = tickets.Count == tickets.Maximum ? player.Now() : 0;
    --tickets.Count;
    return true;
}

// Another may have come back meanwhile, but not when this one was beyond the usual number.
void GiveTicketBack(Player& player, EventType type) {
    Tickets tickets = TicketsOf(player, type);
    // With a maximum of 5: taken from 5 and recharged to 5 since, nothing is added; taken from 7,
    // the start is 0 and 6 becomes 7 again.
    if (tickets.Count < tickets.Maximum || tickets.BelowMaximumSince == 0) ++tickets.Count;
}

// He was offered them when he had less than the usual number. One may have come back while he watched.
Answer GiveTicketsForVideo(Player& player, EventType type) {
    if (!player.Config().Events.IsActive) return FailureCodes::FeatureDisabled;
    Tickets tickets = TicketsOf(player, type);
    if (player.Now() < tickets.LastVideo + tickets.VideoWait) return tickets.VideoNotReady;
    // May go beyond the maximum: 4 of 5 and 3 for the video make 7.
    tickets.Count += tickets.ForVideo;
    tickets.LastVideo = player.Now();
    return Answer().With("totalTicketAmount", tickets.Count).With("lastAdBoostTimestamp", tickets.LastVideo);
}

const Feature TicketEvents = {[](const Data::GameConfiguration& config) { return config.Events.IsActive; },
                              {
                                  {"Event_RefillTickets", FailureCodes::Level_InvalidEvent, Refill},
                              }};

}  // namespace host
