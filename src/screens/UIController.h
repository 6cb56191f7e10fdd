#pragma once
#include "presentation/windows/UIGameplayTransition.h"
#include "presentation/windows/WindowRegistry.h"
#include "screens/ScreenRef.h"
#include "screens/UIPopupContainer.h"
#include "screens/UIWaitForServer.h"

class UIFanChest;
class UIFriends;
class UIGameOver;
class UIInGame;
class UIInventory;
class UILevels;
class UILootBox;
class UIMainMenu;
class UIMenuDialogue;
class UIPause;
class UIShop;
class UISkins;

// The way to every screen. Each reference takes the object of its name below; in a scene without that screen it is
// none. See content/templates/ui/root.json.
class UIController : public WindowRegistry {
public:
    ScreenRef<UIMainMenu, UIWindow> MainMenu;
    ScreenRef<UIInGame, UIWindow> InGameMenu;
    ScreenRef<UIPause, UIWindow> PauseMenu;
    ScreenRef<UIGameOver, UIWindow> GameOverMenu;
    ScreenRef<::UIMenuDialogue, UIWindow> UIMenuDialogue;
    ScreenRef<::UISkins, UIWindow> UISkins;
    ScreenRef<UILevels, UIWindow> LevelsMenu;
    ScreenRef<UIInventory, UIWindow> InventoryMenu;
    ScreenRef<UIFriends, UIWindow> FriendsMenu;
    ScreenRef<UIShop, UIWindow> ShopMenu;
    ScreenRef<UILootBox, AnimatedContent> LootBoxMenu;
    ScreenRef<::UIFanChest, AnimatedContent> UIFanChest;
    Ref<::UIPopupContainer> UIPopupContainer;
    Ref<::UIWaitForServer> UIWaitForServer;
    Ref<::UIGameplayTransition> UIGameplayTransition;

    // The inspector lies over all windows.
    bool TakesKeys(const UIWindow* window) const override;
    static UIController* Instance() { return dynamic_cast<UIController*>(WindowRegistry::Instance()); }
};
