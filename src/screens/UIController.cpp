#include "screens/UIController.h"

COMPONENT(UIController, WindowRegistry, (MainMenu, OptionalReference), (InGameMenu, OptionalReference),
          (PauseMenu, OptionalReference), (GameOverMenu, OptionalReference), (UIMenuDialogue, OptionalReference),
          (UISkins, OptionalReference), (LevelsMenu, OptionalReference), (InventoryMenu, OptionalReference),
          (FriendsMenu, OptionalReference), (ShopMenu, OptionalReference), (LootBoxMenu, OptionalReference),
          (UIFanChest, OptionalReference), (UIPopupContainer, OptionalReference), (UIWaitForServer, OptionalReference),
          (UIGameplayTransition, OptionalReference))
