/*
 * Answers the account code's questions about the game and carries out its requests by passing them
 * to whichever screen or manager is responsible. Nothing is kept here: the singletons are looked
 * up again in each call, and where one is missing the call falls back to a plain answer or does
 * nothing. Popups that may have to wait are queued through ShowInTurn.
 */
#include "backend/user/UserSurroundings.h"
#include "backend/user/UserManager.h"
#include "level/run/LevelManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/profile/PopupLevelUp.h"
#include "screens/store/shop/PopupOneTimeOffer.h"
#include "simulation/run/GameManager.h"
#include "startup/consent/ConsentManager.h"
#include "startup/services/GameServicesManager.h"

namespace {

// The game as the player's account sees it.
class AccountScreens : public UserSurroundings {
public:
    bool IsGameRunning() const override { return GameManager::Instance() != nullptr; }
    bool IsEditingPatterns() const override { return IsGameRunning() && GameManager::Instance()->IsEditing; }
    // Without a level manager no run can be under way, so that counts as between runs.
    bool IsBetweenRuns() const override {
        return !LevelManager::Instance() || LevelManager::Instance()->IsBetweenRuns();
    }

    bool IsReadyForLevelUp() const override {
        const UIController* windows = UIController::Instance();
        // Get() gives the screen as a UIWindow, which is enough to ask whether it is visible.
        if (!windows || !windows->MainMenu || !windows->MainMenu.Get()->IsVisible()) return false;
        const PopupBase* levelUp = windows->UIPopupContainer->PopupLevelUp.Get();
        // A scene without the popup is still ready, and ShowLevelUp then does nothing. Otherwise
        // one level-up has to be over, neither shown nor waiting, before the next.
        return !levelUp || !(levelUp->IsVisible() || windows->UIPopupContainer->IsWaiting(levelUp));
    }

    bool IsLevelsMenuFree() const override {
        const UIController* windows = UIController::Instance();
        if (!windows || !windows->LevelsMenu || !windows->LevelsMenu.Get()->IsVisible()) return false;
        // IsIdle asks for a visible main menu too, so both menus have to be visible at once.
        return windows->UIPopupContainer->IsIdle();
    }

    void AskForAnalyticsConsent(bool mustAsk) override {
        if (auto* consent = ConsentManager::Instance()) consent->AskForAnalyticsConsent(mustAsk);
    }

    bool IsAskingForAnalyticsConsent() const override {
        return ConsentManager::Instance() && ConsentManager::Instance()->ShouldRequestAnalyticsConsent;
    }

    void UpdateAnalyticsConsent() override {
        if (auto* consent = ConsentManager::Instance()) consent->UpdateAnalyticsConsent();
    }

    void PostAchievement(const std::string& name) override {
        if (auto* services = GameServicesManager::Instance()) services->PostAchievement(name);
    }

    void InitLanguage() override {
        const UserManager* users = UserManager::Instance();
        // -1 is passed when there is no user manager to take the player's setting from.
        TranslationSystem::Instance().InitLanguage(users ? users->User->Server->Settings.Language : -1);
    }

    void ShowLevelUp(const Data::User::LevelUpData& levelUp, bool canShowLinkReminder) override {
        UIPopupContainer* popups = UIPopupContainer::Instance();
        if (!popups || !popups->PopupLevelUp) return;
        // The data is put on the popup at once and only Show waits its turn. A second call in the
        // meantime would replace what the first is going to show, which is why IsReadyForLevelUp
        // is false while the popup waits.
        popups->PopupLevelUp->LevelUpData = levelUp;
        popups->ShowInTurn([=] { popups->PopupLevelUp->Show(canShowLinkReminder); }, popups->PopupLevelUp.Get());
    }

    void ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer) override {
        UIPopupContainer* popups = UIPopupContainer::Instance();
        if (!popups || !popups->PopupOneTimeOffer) return;
        // The offer is copied because the queued call may run after the caller's reference has
        // gone.
        auto item = std::make_shared<Data::Shop::ShopItemInfo>(offer);
        popups->ShowInTurn([popups, item] { popups->PopupOneTimeOffer->Show(item); });
    }

    void HideWait() override {
        const UIController* windows = UIController::Instance();
        if (windows && windows->UIWaitForServer) windows->UIWaitForServer->Hide();
    }

    void ShowFailure(const std::string& text) override {
        const UIPopupContainer* popups = UIPopupContainer::Instance();
        // Without a popup to show it, the text at least reaches the log.
        if (!popups || !popups->PopupMessage) return Log::Info("Failure: {}", text);
        popups->PopupMessage->Show(text);
    }
};

// Initialising this constant is what calls Open; no other code has to name the class.
const bool areSurroundingsOpen = UserSurroundings::Open<AccountScreens>();

}  // namespace
