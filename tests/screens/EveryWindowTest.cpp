// Every window and popup of the real game comes and goes once. A new one is taken along by itself; only one that
// must be told what to show needs a line in Openers.
#include <gmock/gmock.h>

#include "backend/request/EventRequests.h"
#include "level/run/LevelManager.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/PopupConsent.h"
#include "screens/social/events/PopupEventResults.h"
#include "screens/social/events/PopupEventRewards.h"
#include "screens/social/events/PopupEventTickets.h"
#include "screens/social/events/PopupLeaderboards.h"
#include "screens/social/friends/PopupChallengeFriend.h"
#include "screens/store/chests/PopupFanChestDetails.h"
#include "screens/store/chests/PopupLootBoxBuy.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/store/equipment/PopupEquipmentStats.h"
#include "screens/store/shop/PopupOneTimeOffer.h"
#include "screens/store/shop/PopupShopBuyInfo.h"
#include "screens/store/skins/PopupSkin.h"
#include "screens/store/skins/UISkinItem.h"
#include "support/StartedGame.h"

namespace {

class EveryWindow : public StartedGame {
protected:
    static UIController& Windows() { return *UIController::Instance(); }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    static bool IsOfRun(const UIWindow* window) { return window->Node().Parent()->Name() == "RunWindows"; }

    static std::map<std::string, std::function<void()>> Openers() {
        UIPopupContainer* popups = &Popups();
        auto event = EventManager::Instance()->GetCurrentEvents().front();
        auto box = LootBoxManager::Instance()->LootBoxes().begin()->second;
        auto fanChest = LootBoxManager::Instance()->FanChests().begin()->second;
        auto item = EquipmentManager::Instance()->GetTorvekEquipped();
        auto reward = RewardManager::Instance()->PeekAvailableEventReward();
        auto chestOnSale = ShopManager::Instance()->ChestItems().front();
        auto offer = ShopManager::Instance()->SpecialOffers().front();
        auto showSkin = [popups] {
            popups->PopupSkin->CurrentSkinItemInList =
                Windows().UISkins.Get()->Node().GetAllInChildren<UISkinItem>(Inactive::Include).back();
            popups->PopupSkin->Show();
        };
        return {
            {"PopupChallengeFriend", [=] { popups->PopupChallengeFriend->ShowChallenge(); }},
            {"PopupConsent",
             [=] { popups->PopupConsent->Show("Consent_Ads_Description", "Consent_Ads_Question", {}, {}); }},
            {"PopupEquipmentStats", [=] { popups->PopupEquipmentStats->Show(item); }},
            {"PopupEventResults", [=] { popups->PopupEventResults->Show(reward); }},
            {"PopupEventRewards", [=] { popups->PopupEventRewards->Show(event); }},
            {"PopupEventTickets", [=] { popups->PopupEventTickets->Show(true); }},
            {"PopupFanChestDetails", [=] { popups->PopupFanChestDetails->Show(fanChest); }},
            {"PopupLeaderboards", [=] { popups->OpenLeaderboard({}, event); }},
            {"PopupLootBoxBuy", [=] { popups->PopupLootBoxBuy->Show(chestOnSale); }},
            {"PopupLootBoxDetails", [=] { popups->PopupLootBoxDetails->Show(box); }},
            {"PopupOneTimeOffer", [=] { popups->PopupOneTimeOffer->Show(offer); }},
            {"PopupOpenRewards", [=] { popups->PopupOpenRewards->ShowLootBoxReward(box->Rarity, {}); }},
            {"PopupShopBuyInfo", [=] { popups->PopupShopBuyInfo->ShowEquipmentInfo(item); }},
            {"PopupSkin", showSkin},
        };
    }

    void ClosePopups() {
        for (Wait(0.5f); Popups().HasVisiblePopup(); Wait(0.5f)) Popups().CloseCurrentPopup();
    }

    void ShowAndHide(UIWindow& window) {
        SCOPED_TRACE(window.Node().Name());
        const int errorsBefore = Log::ErrorCount();
        if (auto opener = _openers.find(window.Node().Name()); opener != _openers.end())
            opener->second();
        else
            window.Show();
        EXPECT_TRUE(Until([&] { return window.IsVisible() && window.Content()->IsActive(); }, 2));
        Wait(0.5f);
        window.Hide();
        EXPECT_TRUE(Until([&] { return !window.Content()->IsActive(); }, 2));
        ClosePopups();
        EXPECT_EQ(Log::ErrorCount(), errorsBefore);
    }

    std::map<std::string, std::function<void()>> _openers;  // by the name of the window
};

}  // namespace

TEST_F(EveryWindow, ComesAndGoesWithoutAnErrorOrAMissingText) {
    Boot();
    ClosePopups();
    TranslationSystem::Instance().OnMissingKey.Add(
        &Windows(), [](std::string_view key) { Log::ErrorOnce("There is no text {}.", key); });
    _openers = Openers();
    std::vector<UIWindow*> all = Windows().Node().GetAllInChildren<UIWindow>(Inactive::Include);
    ASSERT_GT(all.size(), 40u);

    // These two are not asked: they follow the game.
    UIWindow& menu = *Windows().MainMenu.Get();
    UIWindow& hud = *Windows().InGameMenu.Get();
    std::erase(all, &menu);
    std::erase(all, &hud);
    const int errorsBefore = Log::ErrorCount();

    for (UIWindow* window : all)
        if (!IsOfRun(window)) ShowAndHide(*window);

    LevelManager& runs = *LevelManager::Instance();
    runs.StartGame(runs.AllLevels()[3]->GUID);
    ASSERT_TRUE(Until([&] { return runs.InPlay && hud.IsVisible() && !menu.IsVisibleOrAnimating(); }));
    for (UIWindow* window : all)
        if (IsOfRun(window)) ShowAndHide(*window);

    runs.ReturnToMainMenu();
    EXPECT_TRUE(Until([&] { return menu.IsVisible() && !hud.IsVisibleOrAnimating(); }));
    EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}
