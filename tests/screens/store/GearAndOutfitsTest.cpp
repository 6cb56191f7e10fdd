/*
 * Plays the equipment and skins screens of a started game with taps and frames, then compares what
 * they show with the player's record and the managers behind them. The fixture boots the game,
 * closes what greets the player and opens one tab. Screens, managers and record are global to the
 * running game, so a test can also change them directly. Popups, replies and saves take time, so
 * taps are followed by waits before anything is checked.
 */
#include "backend/request/EquipmentRequests.h"
#include "backend/user/Currencies.h"
#include "engine/core/Application.h"
#include "engine/render/Window.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/shop/SkinsManager.h"
#include "screens/UIController.h"
#include "screens/store/equipment/UIEquipmentStat.h"
#include "screens/store/equipment/UIInventory.h"
#include "screens/store/equipment/UILoadout.h"
#include "screens/store/skins/UISkins.h"
#include "services/Services.h"
#include "services/StandIn.h"
#include "support/StartedGame.h"

namespace {

class GearAndOutfits : public StartedGame {
protected:
    static constexpr int OddSock = 10001, Tangerine = 1001, Melon = 1002, Yarn = 1004;

    // Closes at least once and looks again half a second later, so a popup that follows another is
    // closed too. The tab comes last, as an open popup could take the tap.
    void Open(std::string_view tab) {
        Boot();
        do {  // what greets him
            Popups().CloseCurrentPopup();
            Wait(0.5f);
        } while (Popups().HasVisiblePopup());
        Tap(tab);
        Wait(0.5f);
    }

    // Twice on the same spot, whatever is there the second time.
    void DoubleTap(std::string_view path) {
        Wait(0.5f);
        SceneObject* element = FindShown(path);
        ASSERT_TRUE(element) << path;
        // Worked out once, in fractions of the window, whose middle is 0.5 0.5. The second tap
        // therefore does not follow the element if it moves or closes.
        const Vector2 spot = Camera::Main()->ToScreen(element->Position()) / Window::PixelSize();
        for (const char* what : {"down", "up", "down", "up"}) {
            Input::Feed(fmt::format("touch 0 {} {} {}", what, spot.x, spot.y));
            Frames(1);
        }
        Wait(0.8f);
    }

    // He has one of its three copies.
    void OpenPopupOfYarn() {
        for (UISkinItem* card : Wardrobe().Node().GetAllInChildren<UISkinItem>())
            if (card->ConfigData->ID == Yarn) card->OnClicked();
    }

    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    static UIInventory& Inventory() { return *UIController::Instance()->InventoryMenu; }
    static UISkins& Wardrobe() { return *UIController::Instance()->UISkins; }
    static bool IsWaiting() { return UIController::Instance()->UIWaitForServer->IsVisible(); }
    static Equipment& Sock() { return *EquipmentManager::Instance()->GetEquipmentByID(OddSock); }
};

TEST_F(GearAndOutfits, DoubleTapsPayForOneUpgrade) {
    Open("Header/ButtonEquipment");
    const float level = Sock().Level();
    // Taken before the upgrade. With 100 in the wallet and a cost of 30 this is 70; paying twice
    // would leave less and fail the check.
    const int change = Currencies::Ruvizaz() - EquipmentManager::Instance()->EquipmentUpgradeRuvizazCost(Sock());
    Sock().SetQuantity(1000);  // so that only the screen can stop a second request

    DoubleTap("OddSock/UpgradeButton");
    DoubleTap("PopupConfirmation/OkButton");
    EXPECT_EQ(Sock().Level(), level + 1);
    EXPECT_EQ(Currencies::Ruvizaz(), change);
    EXPECT_FALSE(IsWaiting() || Popups().HasVisiblePopup());
}

TEST_F(GearAndOutfits, AnUpgradeThatTheManagerRefusesLeavesNoWaitWindowAndCanBeTriedAgain) {
    Open("Header/ButtonEquipment");
    const float level = Sock().Level();
    const int wallet = Currencies::Ruvizaz();
    DoubleTap("OddSock/UpgradeButton");
    // Emptied only once the confirmation is open, so the screen has already let the upgrade
    // through and the refusal comes after OK.
    Meta::Player().Currencies.Ruvizaz = 0;
    Tap("PopupConfirmation/OkButton");
    Wait(0.5f);
    EXPECT_TRUE(Popups().PopupMessage->IsVisible());
    EXPECT_FALSE(IsWaiting());

    Meta::Player().Currencies.Ruvizaz = wallet;
    Popups().CloseCurrentPopup();
    DoubleTap("OddSock/UpgradeButton");
    DoubleTap("PopupConfirmation/OkButton");
    EXPECT_EQ(Sock().Level(), level + 1);
}

TEST_F(GearAndOutfits, OwnedItemsFollowTheChosenOrderAndLockedOnesStayBehindThemByTier) {
    Open("Header/ButtonEquipment");
    const std::vector<SortConfig>& orders = Inventory().SortOrderInfo;
    for (bool isAscending : {false, true}) {
        for (const SortConfig& order : orders) {  // and round to the first again
            SCOPED_TRACE(order.TitleTranslationID + (isAscending ? " up" : " down"));
            const auto cards = Inventory().TorvekContainer->GetAllInChildren<UIEquipmentItem>();
            ASSERT_EQ(cards.size(), 24u);
            for (size_t i = 1; i < cards.size(); ++i) {
                const Equipment &before = *cards[i - 1]->EquipmentData, &after = *cards[i]->EquipmentData;
                // After a locked card only locked ones may follow, and their tier never falls,
                // whichever direction is chosen. Two owned neighbours must agree with the order;
                // equal ones pass both ways. An owned card before a locked one is the border
                // between the groups and needs no check.
                if (cards[i - 1]->IsLocked())
                    EXPECT_TRUE(cards[i]->IsLocked() && before.Tier() <= after.Tier());
                else if (!cards[i]->IsLocked())
                    EXPECT_TRUE(isAscending ? order.Compare(before, after) <= 0 : order.Compare(before, after) >= 0);
            }
            Inventory().SwapSortType();
        }
        Tap("SortDirectionButton");
    }
}

TEST_F(GearAndOutfits, TheOpenInventoryFollowsThePlayersRecord) {
    Open("Header/ButtonEquipment");
    Sock().SetEquipped(false);
    Sock().SetQuantity(77);
    EquipmentManager::Instance()->UpdateEquipment();
    EXPECT_FALSE(Inventory().LoadoutPanel->GetSlotContents(Sock().Category())->EquipmentData);
    EXPECT_NE(TextOf("InventoryMenu/DuplicatesToUpgrade").find("77"), std::string::npos);

    for (const auto& [id, item] : EquipmentManager::Config().EquipmentData)
        EXPECT_TRUE(Inventory().GetEquipmentItem(Equipment(item))->EquipmentImage->Sprite()) << item->TextureName;
}

TEST_F(GearAndOutfits, StatsReadAsGains) {
    using enum Data::Equipment::Stats;
    using enum StatApplication;
    Open("Header/ButtonEquipment");
    UIEquipmentStat& row = *FindShown("InventoryMenu/StatRow")->Get<UIEquipmentStat>();
    const struct {
        Data::Equipment::Stats Stat;
        float Value, Best;
        StatApplication Application;
        const char* Text;
        // The expected fill is Value divided by Best: 0.05 of 0.25 gives 0.2, and -0.05 of -0.5
        // gives 0.1 because the signs cancel. A best of 0 must give 0, not the undefined 0 / 0.
        float Fill;
    } cases[] = {
        {MaxSpeed, 0.25f, 0.25f, TotalPercentage, "+25<size=5pt>%</size>", 1},
        {MaxLifetimeFactor, 0.05f, 0.25f, Time, "+1.5<size=5pt>s</size>", 0.2f},
        {CheckpointLifetimeBonusFactor, 0.2f, 0.5f, AdditivePercentage, "+10<size=5pt>%</size>", 0.4f},
        {FireDamageFactor, -0.05f, -0.5f, TotalPercentage, "+5<size=5pt>%</size>", 0.1f},
        {ExpFactor, 0, 0, TotalPercentage, "+0<size=5pt>%</size>", 0},
    };
    for (const auto& one : cases) {
        row.SetValues(one.Stat, one.Value, one.Best, one.Application);
        EXPECT_EQ(row.StatValue->Text(), one.Text);
        EXPECT_FLOAT_EQ(row.StatFill->FillAmount(), one.Fill) << one.Text;
    }
}

TEST_F(GearAndOutfits, APickOutlastsRefreshesAndIsSavedOnLeaving) {
    Open("Header/ButtonSkins");
    Tap("UISkins/Melon");
    // Raised by hand to act as a refresh. The wardrobe must go on showing Melon although the
    // manager still holds Tangerine, since 0.2 seconds are too short for the pick to be saved.
    SkinsManager::Instance()->OnUpdateSkins();
    Wait(0.2f);
    EXPECT_EQ(Wardrobe().CurrentTorvekSkinItem()->ConfigData->ID, Melon);
    EXPECT_EQ(SkinsManager::Instance()->CurrentTorvekSkinID(), Tangerine);
    Tap("Header/ButtonEquipment");
    Wait(0.5f);
    EXPECT_EQ(SkinsManager::Instance()->CurrentTorvekSkinID(), Melon);

    // Back to what he wore: nothing is sent.
    auto saves = std::make_shared<int>(0);
    // The handler is tied to the wardrobe, which can outlive this test's locals, so it shares
    // ownership of the counter instead of holding a reference.
    SkinsManager::Instance()->OnUpdateSkins.Add(&Wardrobe(), [saves] { ++*saves; });
    // The 0.4 seconds between taps are shorter than a pick needs to settle, so Tangerine gives way
    // to Melon, the saved skin, before it is sent.
    for (const char* element : {"Header/ButtonSkins", "UISkins/Tangerine", "UISkins/Melon", "Header/ButtonEquipment"}) {
        Tap(element);
        Wait(0.4f);
    }
    EXPECT_EQ(*saves, 0);
}

TEST_F(GearAndOutfits, APickIsSavedOnceItHasSettledAndAtTheLatestWhenTheGameEnds) {
    Open("Header/ButtonSkins");
    Tap("UISkins/Melon");
    Wait(1.5f);
    EXPECT_EQ(SkinsManager::Instance()->CurrentTorvekSkinID(), Melon);

    Tap("UISkins/Tangerine");
    Wait(0.2f);
    // Tangerine is too fresh to have settled, so the pause is the last chance to send it before
    // the services end. The new Boot must then find it in what was kept, not in memory.
    Application::SetPaused(true);
    Frames(1);
    Application::SetPaused(false);
    EndLocalServices();
    Kill();
    Boot(Player::New);  // who is known by now
    EXPECT_EQ(SkinsManager::Instance()->CurrentTorvekSkinID(), Tangerine);
}

TEST_F(GearAndOutfits, TheLastPickStaysHoweverLateTheRepliesCome) {
    Open("Header/ButtonSkins");
    SkinsManager::Instance()->UnlockSkin(Yarn, {}, {});
    Wait(0.2f);
    // Replies come 3 seconds late, while Tangerine is tapped about 2.4 seconds after Melon. The
    // replies to the earlier picks thus arrive when the last one is already chosen.
    StandIn::Set("Backend.Skins_Set", {.Late = 3});
    for (const char* card : {"UISkins/Melon", "UISkins/Yarn", "UISkins/Tangerine"}) {
        Tap(card);
        Wait(1.2f);  // by now it is on its way
    }
    for (int second = 0; second < 6; ++second) {
        EXPECT_EQ(Wardrobe().CurrentTorvekSkinItem()->ConfigData->ID, Tangerine) << second;
        Wait(1);
    }
    EXPECT_EQ(SkinsManager::Instance()->CurrentTorvekSkinID(), Tangerine);
}

TEST_F(GearAndOutfits, DoubleTapsPayForOneUnlockAndThePopupComesBackOnceWithItsSparkles) {
    Open("Header/ButtonSkins");
    const int price = SkinsManager::Instance()->GetSkinCost(Yarn);
    const int change = Currencies::Rez() - price;
    // With a price of 0 the wallet check would pass even if nothing had been paid, or paid twice.
    ASSERT_GT(price, 0);
    OpenPopupOfYarn();
    DoubleTap("ButtonUnlockNow");
    DoubleTap("PopupConfirmation/OkButton");
    EXPECT_EQ(Currencies::Rez(), change);
    EXPECT_TRUE(FindShown("PopupSkin/UnlockSparkles"));

    DoubleTap("PopupSkin/ButtonEquip");
    EXPECT_EQ(Wardrobe().CurrentTorvekSkinItem()->ConfigData->ID, Yarn);
    EXPECT_FALSE(IsWaiting() || Popups().HasVisiblePopup());
}

TEST_F(GearAndOutfits, AnUnlockThatIsRefusedOrCannotBePaidEndsInOneMessage) {
    Open("Header/ButtonSkins");
    auto expectOneMessage = [&] {
        Wait(0.5f);
        EXPECT_TRUE(Popups().PopupMessage->IsVisible());
        // Closed just once: a second message behind the first would still be visible half a second
        // later.
        Popups().CloseCurrentPopup();
        Wait(0.5f);
        EXPECT_FALSE(IsWaiting() || Popups().HasVisiblePopup());
        EXPECT_FALSE(SkinsManager::Instance()->GetSkinDataFromID(Yarn)->Unlocked);
    };
    // Sent straight to the backend, so the game's own record still counts Yarn as locked and
    // offers the unlock that is then refused.
    Ask(Backend::Request::Skins::UnlockSkinRequest(Yarn, 1000));  // on another device
    OpenPopupOfYarn();
    DoubleTap("ButtonUnlockNow");
    Tap("PopupConfirmation/OkButton");
    expectOneMessage();

    Meta::Player().Currencies.Rez = 0;
    OpenPopupOfYarn();
    Tap("ButtonUnlockNow");
    expectOneMessage();
}

}  // namespace
