#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Time.h"
#include "foundation/Engine.h"

// Reminds the player of his chests while he is away. It outlives all scenes.
class DeviceNotificationManager : public Component {
public:
    // One for each chest that is unlocking, due when it is ready; or one to start unlocking. Made anew each time he
    // leaves, so that nothing is announced that he has opened or seen ready.
    static void RescheduleLocalNotifications();
    static void ScheduleLocalNotification(DateTime time, const std::string& message, int badgeCount);
    static void ClearLocalNotifications();  // those already shown

    void OnStart() override;
    void OnAppPaused(bool paused) override;
    void OnAppFocus(bool focus) override { OnAppPaused(!focus); }
};
