#pragma once
#include <vector>

#include "platform/Notifications.h"

// Keeps the reminders in a file and shows them while the game runs.
class LocalNotifications final : public Notifications {
public:
    LocalNotifications();
    void Schedule(const Reminder& reminder) override;
    void CancelAll() override;
    void Clear() override;
    void AskForPermission() override {}  // nobody refuses

    const std::vector<Reminder>& Waiting() const { return _state.Waiting; }
    int Badge() const { return _state.Badge; }

    struct State {
        std::vector<Reminder> Waiting;
        int Badge = 0;
    };

private:
    void Remind(const Reminder& reminder, int plan);
    void Wait(const Reminder& reminder);
    void WaitAnew();
    void Save() const;

    State _state;
    int _plan = 0;  // a cancelled plan's reminders come to nothing
};
