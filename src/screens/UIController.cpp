/*
 * Registers the references to the screens and holds all keys back from the windows while the
 * inspector is open.
 */
#include "screens/UIController.h"

#include "devtools/inspector/HierarchyNavigatorController.h"

COMPONENT(UIController, WindowRegistry, (MainMenu, OptionalReference), (InGameMenu, OptionalReference),
          (PauseMenu, OptionalReference), (GameOverMenu, OptionalReference), (UIMenuDialogue, OptionalReference),
          (UISkins, OptionalReference), (LevelsMenu, OptionalReference), (InventoryMenu, OptionalReference),
          (FriendsMenu, OptionalReference), (ShopMenu, OptionalReference), (LootBoxMenu, OptionalReference),
          (UIFanChest, OptionalReference), (UIPopupContainer, OptionalReference), (UIWaitForServer, OptionalReference),
          (UIGameplayTransition, OptionalReference))

bool UIController::TakesKeys(const UIWindow* window) const {
    // ManageBackButton asks through this override as well, so the back and return keys rest too,
    // not just those that windows read themselves.
    return !HierarchyNavigatorController::IsOpen() && WindowRegistry::TakesKeys(window);
}
