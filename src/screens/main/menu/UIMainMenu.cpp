/*
 * Decides each frame whether the menu is on screen, and runs what is due when it comes back. After
 * the menu appears, the first frame on which loading is complete goes through Greet to the
 * start-up actions: the shop button, tutorials, a level-up, then the rating question or the link
 * reminder. Invitation links are looked at from then on, because _loadingCompleted holds them back
 * until Greet has run. Hiding remembers the open window and showing brings it back, so the player
 * returns to the screen he left.
 */
#include "screens/main/menu/UIMainMenu.h"

#include "backend/user/UserManager.h"
#include "engine/data/Preferences.h"
#include "metagame/Meta.h"
#include "metagame/MetaUi.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/shop/ShopManager.h"
#include "platform/Analytics.h"
#include "presentation/audio/MusicManager.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/store/UICurrency.h"
#include "simulation/run/GameManager.h"
#include "startup/flow/LoadingFlowManager.h"
#include "startup/flow/UpdateManager.h"
#include "startup/services/InviteLinksManager.h"
#include "screens/social/friends/PopupFriendSendRequest.h"
#include "tutorial/TutorialManager.h"

COMPONENT(UIMainMenu, UIWindow, (MainMenuWindowGroup, OptionalReference), Header, ButtonCheats, UICurrencyRez,
          UICurrencyRuvizaz, Background, IsShopButtonShown, RateApp)

void UIMainMenu::OnFrame() {
    const LoadingFlowManager& loading = *LoadingFlowManager::Instance();
    // The menu needs both: no run under way and the gameplay scene loaded. Loading as a whole may
    // still go on, which is why Greet waits for its own condition below.
    SetVisible(!GameManager::Instance()->IsInGame() && loading.IsGameplaySceneLoaded());
    ButtonCheats->SetActive(IsVisible());
    if (!IsVisible()) {
        // They sleep with the header, but a popup in a run may want them.
        UICurrencyRez->UpdatePosition();
        UICurrencyRuvizaz->UpdatePosition();
        return;
    }

    // Greet sets _loadingCompleted, so the next line can already take an invitation in this same
    // frame, after the start-up actions.
    if (!_loadingCompleted && loading.IsLoadingCompleted()) Greet();
    if (_loadingCompleted) TakeInvitation();
    // Set on each visible frame, so a change of season reaches the background without the menu
    // being reopened.
    Background->SetSprite(CelebrationManager::Instance()->CurrentMenuBackgroundSprites());
}

void UIMainMenu::OnShow() {
    _showTime = Time::RealNow();
    MusicManager::Instance()->PlayMusic("Main");
    (_opennedWindowOnHide ? _opennedWindowOnHide : UIController::Instance()->LevelsMenu.Get())->Show();
    // Cleared so that Greet runs again each time the menu comes, not just after the game starts.
    _loadingCompleted = false;
    ++_showCount;
}

void UIMainMenu::OnHide() {
    // Must be read before the windows close, or there would be none left to remember. If none was
    // open, OnShow falls back to the levels.
    _opennedWindowOnHide = MainMenuWindowGroup->CurrentOpenedWindow();
    MainMenuWindowGroup->CloseAllWindows();
}

// ---- when the menu has come ------------------------------------------------------------------------

void UIMainMenu::Greet() {
    // OnShow has already counted this showing, so the first one has 1 here. Later returns leave
    // the scroll position alone.
    if (_showCount <= 1) UIController::Instance()->LevelsMenu->TryScrollToFirstLootBoxLevel(false);
    TryStartupActions();
    _loadingCompleted = true;
}

void UIMainMenu::TryStartupActions() {
    // Comes before the early returns, so the shop buttons are right even when a tutorial takes the
    // turn.
    const bool hasShopOpened = UpdateShopButton();

    TutorialManager& tutorials = *TutorialManager::Instance();
    if (!tutorials.HasCompletedAllGameTutorials()) return;  // whatever is due waits until the school is done
    if (tutorials.StartTutorial(TutorialManager::Section::MenuA, false)) return;
    if (tutorials.StartTutorial(TutorialManager::Section::MenuB, false)) return;

    UserManager& user = *UserManager::Instance();
    // From here the order is one of priority: each step that has something to show ends the chain,
    // so two of them do not compete for the screen.
    if (user.CanLevelUp()) return user.TryLevelUp();
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    if (popups.IsWaiting(popups.PopupLevelUp.Get())) return;  // what follows a level comes after it
    // Whoever has closed the game after a new level has its lesson ahead of him.
    if (tutorials.TryShowPostLevelUpTutorial()) return;
    if (InviteLinksManager::Instance()->HasPendingFriendCode()) return;  // it comes by itself
    if (hasShopOpened) return popups.ShowInTurn([this] { RateApp(); });
    if (user.CanShowLinkReminder) MetaUi::Current().QueueLinkReminder();
}

bool UIMainMenu::UpdateShopButton() {
    // The old state has to be read before SetActive. An inactive button with the shop unlocked
    // gives true; the next call finds it active and gives false.
    SceneObject& button = Header->ButtonShop->Node();
    const bool wasShown = button.IsActive();
    _isShopButtonShown = ShopManager::Instance()->IsShopUnlocked();
    button.SetActive(_isShopButtonShown);
    UICurrencyRez->SetButtonIsActive(_isShopButtonShown);
    UICurrencyRuvizaz->SetButtonIsActive(_isShopButtonShown);
    return _isShopButtonShown && !wasShown;
}

// A link may be opened at any time. It leads to another screen, so in each frame it lets go first what has come since.
void UIMainMenu::TakeInvitation() {
    InviteLinksManager& invitations = *InviteLinksManager::Instance();
    if (!invitations.HasPendingFriendCode() || !UserManager::BackendIsAuthenticated()) return;
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    // The code is consumed when its turn comes, not when it is queued, so it stays pending until
    // then. The reference captured here leads to the manager itself, so it still holds after this
    // method has returned.
    popups.ShowInTurn([&, this] { ShowFriendRequest(invitations.ConsumePendingFriendCode()); },
                      popups.PopupFriendSendRequestConfirmation.Get());
}

void UIMainMenu::ShowFriendRequest(const std::string& friendCode) {
    UIWindow* friends = UIController::Instance()->FriendsMenu.Get();
    // An empty code or an absent friends screen ends this quietly, before anything opens.
    if (friendCode.empty() || !friends) return;
    friends->Show();
    UIPopupContainer::Instance()->PopupFriendSendRequest->SendFriendRequest(friendCode);
}

void UIMainMenu::RateApp() {
    GameAnalytics::RateThisAppShown();
    // Without a store page in the settings the question is not put.
    if (Preferences::Setting("storePage").empty()) return;
    const std::string question =
        Meta::Translate("Common_RateApp") + "<size=75%>\n\n" + Meta::Translate("Common_RateApp2");
    UIPopupContainer::Instance()->PopupConfirmation->Show(question, [] {
        GameAnalytics::RateThisAppAccepted();
        UpdateManager::OpenStore();
    });
}
