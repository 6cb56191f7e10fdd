// Tickets for events: they come back with time, for a watched video, or for Rez.
#include "backend/request/EventRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"

using Backend::Request::Event::RefillEventTicketsRequest;
using Data::Event::EventType;

namespace {
constexpr int64_t TicketCheckBufferTimeMS = 500;  // so that the backend has recharged before it is asked

// Both amounts are new totals from the backend, not differences: they replace what is shown here,
// so nothing is added or subtracted.
void SetRefilled(CurrencyType ticket, const UserManager::TicketRefill& response, CurrencyUpdateReason reason) {
    Currencies::UpdateCurrency(ticket, response.TotalTicketAmount, reason);
    Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, reason);
}

// The price is read from the configuration when the routine is made, and goes along with the
// request.
RoutineOf<UserManager::TicketRefill> Refill(EventType event) {
    return RefillEventTicketsRequest(event, GameConfigurationManager::Instance()->Events.TicketRefillRezCost);
}
}  // namespace

// Grants no tickets itself. It only sets _forceLoadServer, and the reload that follows brings the
// backend's count.
void UserManager::CheckForEventTickets() {
    if (!BackendIsAuthenticated() || !UserSurroundings::Current().IsBetweenRuns()) return;
    const auto& events = GameConfigurationManager::Instance()->Events;
    const Data::User::TicketData& times = User->Server->Tickets;
    int64_t now = TimeHelper::ToMilliseconds(TimeHelper::ServerTimeUpdated());
    // With a recharge time of 3,600,000 ms and a count below the maximum since 0, this turns true
    // at 3,600,501. At the maximum the timestamp is ignored, since nothing recharges.
    auto hasRecharged = [now](int tickets, int maximum, int64_t belowMaxSince, int64_t rechargeTime) {
        return tickets < maximum && now - TicketCheckBufferTimeMS - belowMaxSince > rechargeTime;
    };
    // One reload brings both kinds, so it is enough that either is due.
    if (hasRecharged(Currencies::DailyTickets(), events.MaxDailyEventTicket, times.LastTimestampDailyTicketBelowMax,
                     events.DailyTicketRechargeTimeMS) ||
        hasRecharged(Currencies::WeeklyTickets(), events.MaxWeeklyEventTicket, times.LastTimestampWeeklyTicketBelowMax,
                     events.WeeklyTicketRechargeTimeMS))
        _forceLoadServer = true;
}

// The request goes out when the caller runs the routine. Failures are not handled here and are
// left to him.
RoutineOf<UserManager::TicketBoost> UserManager::ApplyAdBoostDailyTicket() {
    return Backend::Request::AdBoost::ApplyAdBoostDailyTicketRequest().Match(this, [this](const TicketBoost& response) {
        Currencies::UpdateCurrency(CurrencyType::DailyTicket, response.TotalTicketAmount,
                                   CurrencyUpdateReason::DailyTicketAdBoost);
        // User->Server is looked up when the answer arrives, so the time lands in the current
        // record even if a reload has replaced that part since.
        User->Server->Tickets.LastTimestampDailyTicketAdBoost = response.LastAdBoostTimestamp;
    });
}
RoutineOf<UserManager::TicketBoost> UserManager::ApplyAdBoostWeeklyTicket() {
    return Backend::Request::AdBoost::ApplyAdBoostWeeklyTicketRequest().Match(
        this, [this](const TicketBoost& response) {
            // As for the daily ticket, the total replaces the count.
            Currencies::UpdateCurrency(CurrencyType::WeeklyTicket, response.TotalTicketAmount,
                                       CurrencyUpdateReason::WeeklyTicketAdBoost);
            User->Server->Tickets.LastTimestampWeeklyTicketAdBoost = response.LastAdBoostTimestamp;
        });
}

RoutineOf<UserManager::TicketRefill> UserManager::RefillDailyTickets() {
    // Needs nothing of the manager, so the handler is not tied to it.
    return Refill(EventType::Daily).Match([](const TicketRefill& response) {
        SetRefilled(CurrencyType::DailyTicket, response, CurrencyUpdateReason::RefillDailyTicket);
    });
}
RoutineOf<UserManager::TicketRefill> UserManager::RefillWeeklyTickets() {
    return Refill(EventType::Weekly).Match([](const TicketRefill& response) {
        SetRefilled(CurrencyType::WeeklyTicket, response, CurrencyUpdateReason::RefillWeeklyTicket);
    });
}
