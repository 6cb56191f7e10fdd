#include "services/LocalNotifications.h"

#include "engine/data/KeptRecord.h"
#include "foundation/Engine.h"
#include "services/ServicePanel.h"
#include "services/StandIn.h"

RECORD(Notifications::Reminder, void, Title, Text, Icon, Time, Badge)
RECORD(LocalNotifications::State, void, Waiting, Badge)

namespace {
const char* const NotificationsFile = "notifications.json";
double SecondsUntil(DateTime time) { return double(time - Clock::Local()) / double(DateTime::TicksPerSecond); }
}  // namespace

LocalNotifications::LocalNotifications() : _state(ReadKept<State>(NotificationsFile)) { WaitAnew(); }

// Those that fell due while the game was closed or out of sight are past, and for the rest no time has gone by there.
void LocalNotifications::WaitAnew() {
    ++_plan;
    std::erase_if(_state.Waiting, [](const Reminder& reminder) { return SecondsUntil(reminder.Time) < 0; });
    for (const Reminder& reminder : _state.Waiting) Wait(reminder);
}

void LocalNotifications::Schedule(const Reminder& reminder) {
    _state.Waiting.push_back(reminder);
    Save();
    Wait(reminder);
}

void LocalNotifications::Wait(const Reminder& reminder) {
    StandIn::Later(float(SecondsUntil(reminder.Time)), [this, reminder, plan = _plan] { Remind(reminder, plan); });
}

void LocalNotifications::Remind(const Reminder& reminder, int plan) {
    if (plan != _plan) return;
    std::erase_if(_state.Waiting,
                  [&](const Reminder& other) { return other.Time == reminder.Time && other.Text == reminder.Text; });
    _state.Badge = reminder.Badge;
    Save();
    ServicePanel::Say(reminder.Title + "\n" + reminder.Text);
}

void LocalNotifications::CancelAll() {
    ++_plan;
    if (_state.Waiting.empty()) return;
    _state.Waiting.clear();
    Save();
}

void LocalNotifications::Clear() {
    WaitAnew();
    if (_state.Badge == 0) return;
    _state.Badge = 0;
    Save();
}

void LocalNotifications::Save() const { Keep(NotificationsFile, _state); }
