#pragma once
#include <functional>
#include <vector>

#include "platform/Notifications.h"

// Keeps the reminders in a file, and hands them to the desktop while the game runs but is not in front.
class LocalNotifications final : public Notifications {
public:
    std::function<void(const Reminder&)> Show = ShowOnDesktop;

    LocalNotifications();  // what fell due while the game was closed is past
    void Schedule(const Reminder& reminder) override;
    void CancelAll() override;
    void Clear() override;

    void ShowDue();  // to be called now and then, also while the game sleeps

    const std::vector<Reminder>& Waiting() const { return _state.Waiting; }
    int Badge() const { return _state.Badge; }

    struct State {
        std::vector<Reminder> Waiting;
        int Badge = 0;
    };

private:
    static void ShowOnDesktop(const Reminder& reminder);
    std::vector<Reminder> TakeDue();
    void Save() const;

    State _state;
};
