#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class ActionButtonVisual;
class UITemplateSpawner;

// The row of tabs that lead to the menu's screens.
class UIMainMenuHeader : public Component {
public:
    Ref<SceneObject> TutorialHighlightLevelMenu, TutorialHighlightEventMenu, TutorialHighlightEquipementMenu;
    Ref<Button> ButtonEvents, ButtonEquipment, ButtonSkins, ButtonFriends, ButtonShop;
    // These come and go with their tabs. The badge inside each is switched by its screen.
    Ref<SceneObject> EventsNotification, EquipmentNotification, SkinsNotification, FriendsNotification,
        ShopNotification;
    Ref<ActionButtonVisual> ButtonEventsVisuals;
    Ref<UITemplateSpawner> EventsNotificationSpawner;
    Ref<RichTextLabel> EventsLabel;

    void OnShow();  // disables the tabs of what the configuration has switched off

    void OnFrame() override;

private:
    void DressEventsTab();
};
