/*
 * Runs the row of tabs. OnShow, which is no override but is listed in COMPONENT, enables tabs by
 * the configuration. OnFrame gives the events tab the look of the current season and makes the
 * notification holders follow their tabs.
 */
#include "screens/main/menu/UIMainMenuHeader.h"

#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/UITemplateSpawner.h"

COMPONENT(UIMainMenuHeader, Component, TutorialHighlightLevelMenu, TutorialHighlightEventMenu,
          TutorialHighlightEquipementMenu, ButtonEvents, ButtonEquipment, ButtonSkins, ButtonFriends, ButtonShop,
          EventsNotification, EquipmentNotification, SkinsNotification, FriendsNotification, ShopNotification,
          ButtonEventsVisuals, EventsNotificationSpawner, EventsLabel, OnShow)

void UIMainMenuHeader::OnShow() {
    const Data::GameConfiguration& config = Meta::Config();
    // A tab switched off here stays in its place and just stops responding. Whether the shop tab
    // is there at all is decided by UIMainMenu::UpdateShopButton, through its node.
    ButtonEvents->Interactable = config.Events.IsActive;
    ButtonEquipment->Interactable = config.Equipment.IsActive;
    ButtonSkins->Interactable = config.Skins.IsActive;
    ButtonFriends->Interactable = config.Friends.IsActive;
    ButtonShop->Interactable = config.Shop.IsActive;
}

void UIMainMenuHeader::OnFrame() {
    DressEventsTab();
    // Follows the node, not Interactable: a disabled tab keeps its holder, while a hidden one,
    // such as the shop before it is unlocked, takes its holder with it.
    EventsNotification->SetActive(ButtonEvents->Node().IsActive());
    EquipmentNotification->SetActive(ButtonEquipment->Node().IsActive());
    SkinsNotification->SetActive(ButtonSkins->Node().IsActive());
    FriendsNotification->SetActive(ButtonFriends->Node().IsActive());
    ShopNotification->SetActive(ButtonShop->Node().IsActive());
}

void UIMainMenuHeader::DressEventsTab() {
    const CelebrationManager& season = *CelebrationManager::Instance();
    // A reference, so the sprites are written into the button's own visuals and not into a copy.
    // The same goes for the opened look below.
    ButtonVisual& closed = ButtonEventsVisuals->MenuClosedVisual;
    closed.SpritePanel = season.CurrentButtonSprite();
    closed.SpriteIcon = season.CurrentButtonEventMainMenuSprite();

    ButtonVisual& opened = ButtonEventsVisuals->MenuOpenedVisual;
    opened.SpritePanel = season.CurrentButtonSelectedSprite();
    opened.SpriteIcon = season.CurrentButtonEventMainMenuSelectedSprite();
    opened.TextColor = season.CurrentFontColor();
    const bool isOpen = ButtonEventsVisuals->OverrideIsPressedDown;
    // The season's lettering is for the open tab; a closed one gets the style of no season.
    EventsLabel->SetStyle(season.GetFontMaterial(isOpen ? season.Current : CelebrationManager::Type::None));

    // A season without a badge of its own leaves the spawner's template as it was.
    if (const SceneObject* badge = season.CurrentEventNotificationSprite())
        EventsNotificationSpawner->SetNewTemplate(badge->Get<engine::Rectangle>());
}
