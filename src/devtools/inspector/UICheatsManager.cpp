/*
 * Hides the inspector and the cheats button on waking, while the check of reports merely logs a
 * line.
 */
#include "devtools/inspector/UICheatsManager.h"

COMPONENT(UICheatsManager, Component, HierarchyNavigator, CheatsGame, ButtonCheats, CheckReports)

void UICheatsManager::OnWake() {
    Singleton::OnWake();
    HierarchyNavigator->SetVisible(false);
    ButtonCheats->SetActive(false);
}

void UICheatsManager::CheckReports() { Log::Info("Cheats are disabled !"); }
