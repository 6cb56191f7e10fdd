#pragma once
#include <string>

#include "engine/core/Time.h"
#include "platform/Service.h"

// Reminders that the device shows at their time, also when the game is closed.
class Notifications : public Service<Notifications> {
public:
    struct Reminder {
        std::string Title, Text, Icon;
        engine::DateTime Time;  // local
        int Badge = 0;          // number on the game's icon from then on
    };

    virtual ~Notifications() = default;
    virtual void Schedule(const Reminder& reminder) = 0;
    virtual void CancelAll() = 0;  // those to come
    virtual void Clear() = 0;      // those already shown, and the badge
};
