/*
 * Holds reminders in a saved list until their time comes, then passes them to Show. There is no
 * timer here: ShowDue does the work and depends on being called again and again. The constructor
 * takes out what is overdue without showing it.
 */
#include "services/LocalNotifications.h"

#include <spawn.h>
#include <sys/wait.h>

#include "engine/core/Application.h"
#include "engine/data/KeptRecord.h"
#include "engine/data/Resources.h"
#include "foundation/Engine.h"

RECORD(Notifications::Reminder, void, Title, Text, Icon, Time, Badge)
RECORD(LocalNotifications::State, void, Waiting, Badge)

namespace {
const char* const NotificationsFile = "notifications.json";
}

LocalNotifications::LocalNotifications() : _state(ReadKept<State>(NotificationsFile)) { TakeDue(); }

void LocalNotifications::Schedule(const Reminder& reminder) {
    _state.Waiting.push_back(reminder);
    Save();
}

std::vector<Notifications::Reminder> LocalNotifications::TakeDue() {
    const DateTime now = Clock::Local();
    // Later reminders move to the front and both groups keep their order. At 12:00, the times 13,
    // 11, 14, 10 leave 13 and 14 waiting and return 11 and 10. One due exactly now is returned.
    auto later = std::ranges::stable_partition(_state.Waiting, [&](const Reminder& r) { return r.Time > now; });
    std::vector<Reminder> due(later.begin(), later.end());
    _state.Waiting.erase(later.begin(), later.end());
    return due;
}

void LocalNotifications::ShowDue() {
    if (_state.Waiting.empty()) return;
    const std::vector<Reminder> due = TakeDue();
    if (due.empty()) return;
    const bool isInFront = Application::HasFocus() && !Application::IsPaused();  // there he sees for himself
    if (!isInFront) {
        // The badge comes from the reminder scheduled last among those due, even if another has a
        // later time.
        _state.Badge = due.back().Badge;
        std::ranges::for_each(due, Show);
    }
    Save();
}

void LocalNotifications::ShowOnDesktop(const Reminder& reminder) {
    std::string program = "notify-send", title = reminder.Title, text = reminder.Text;
    std::string icon = "--icon=" + Resources::FindFile("services/" + reminder.Icon);
    char* arguments[] = {program.data(), icon.data(), title.data(), text.data(), nullptr};
    static pid_t last = 0;
    // Collects the previous child if it has ended; WNOHANG keeps the game from waiting for it.
    if (last > 0) waitpid(last, nullptr, WNOHANG);
    if (posix_spawnp(&last, program.c_str(), nullptr, nullptr, arguments, environ) != 0)
        Log::Info("{}: {} (there is no {})", title, text, program);
}

void LocalNotifications::CancelAll() {
    if (_state.Waiting.empty()) return;
    _state.Waiting.clear();
    Save();
}

void LocalNotifications::Clear() {
    if (_state.Badge == 0) return;
    _state.Badge = 0;
    Save();
}

void LocalNotifications::Save() const { Keep(NotificationsFile, _state); }
