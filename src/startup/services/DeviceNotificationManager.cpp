/*
 * Plans the chest reminders when the game is left and clears the shown ones when it returns. Each
 * plan first cancels the one before, so a departure that reports both a pause and a loss of focus
 * does not double them. The start of an unlocking makes a new plan too, as the chest's time is
 * then known.
 */
#include "startup/services/DeviceNotificationManager.h"

#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/store/chests/ChestActions.h"
#include "startup/services/GameServicesManager.h"
#include "tutorial/TutorialBase.h"

COMPONENT(DeviceNotificationManager, Component)

namespace {
constexpr double IdleChestReminderDelay = 30'000;  // milliseconds
}

void DeviceNotificationManager::OnStart() {
    ClearLocalNotifications();
    if (LootBoxManager::Instance()) LootBoxManager::Instance()->OnUnlockStarted.Add(this, RescheduleLocalNotifications);
}

void DeviceNotificationManager::OnAppPaused(bool paused) {
    if (paused)
        RescheduleLocalNotifications();
    else
        ClearLocalNotifications();
}

void DeviceNotificationManager::RescheduleLocalNotifications() {
    GameServicesManager::Instance()->CancelAllLocalNotifications();
    const LootBoxManager* chests = LootBoxManager::Instance();
    if (!chests) return;

    const TranslationSystem& texts = TranslationSystem::Instance();
    bool hasLockedChest = false, hasStarted = false;
    int unlocking = 0;
    for (const auto& [slot, box] : chests->LootBoxes()) {
        if (!box) continue;
        (box->TimeStarted > 0 ? hasStarted : hasLockedChest) = true;
        const int remaining = LootBoxManager::TimeRemaining(box);
        // A started chest with no time left is ready already and gets no reminder, yet it has set
        // hasStarted and so keeps the idle reminder away.
        if (box->TimeStarted <= 0 || remaining <= 0) continue;
        const std::string message = texts.FormatString("Notif_ChestReady", {ChestActions::Title(box->Rarity)});
        // The badge counts the reminders planned so far: with two chests unlocking, they carry 1
        // and 2.
        ScheduleLocalNotification(Clock::Local().AddMilliseconds(remaining), message, ++unlocking);
    }
    // The idle reminder needs a chest still locked and none started. It comes 30 seconds after the
    // plan is made.
    if (hasLockedChest && !hasStarted)
        ScheduleLocalNotification(Clock::Local().AddMilliseconds(IdleChestReminderDelay),
                                  texts.GetString("Notif_NoChestUnlocking"), 1);
}

void DeviceNotificationManager::ScheduleLocalNotification(DateTime time, const std::string& message, int badgeCount) {
    // The false asks for a reminder without sound.
    GameServicesManager::Instance()->ScheduleLocalNotification(time, message, false, badgeCount);
    // Not before he knows what chests are.
    if (TutorialBase::IsDone(Data::Tutorial::TutorialSection::MenuA))
        GameServicesManager::Instance()->RequestNotificationPermissions();
}

void DeviceNotificationManager::ClearLocalNotifications() {
    GameServicesManager::Instance()->ClearLocalNotifications();
}
