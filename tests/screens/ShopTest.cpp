/*
 * Buys, waits and wanders through the shop as a player would, and checks that wallet, counters,
 * shelves and popups agree afterwards. A purchase runs in two halves: Choose leads up to the
 * confirmation and SayYes answers it, and many tests change the clock, the wallet or the number of
 * taps in between. Money and levels come from cheats that go through the backend, while PretendRez
 * changes the amount without such a request. Skip moves the time on, and the waits after it let
 * the shop notice. Most purchase tests end by comparing the counters on screen with the wallet.
 */
#include "backend/records/Cheats.h"
#include "backend/records/Tuning.h"
#include "backend/request/Request.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/data/Files.h"
#include "metagame/Meta.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "screens/CountdownText.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/UILootBox.h"
#include "screens/store/rewards/UIRewardedItemPossibilities.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/rewards/UIRewardedItemSkin.h"
#include "screens/store/shop/ShopNews.h"
#include "screens/store/shop/UIShop.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/UIShopSection.h"
#include "screens/store/shop/goods/ShopItemVisual.h"
#include "screens/store/skins/UISkins.h"
#include "services/StandIn.h"
#include "support/Allocations.h"
#include "support/StartedGame.h"

namespace {

// What counts as news is a list that grew or, at the same length, differs, even if only in order:
// {1, 2} to {2, 1} is news, {1, 2} to {3} is not. With no earlier list, offers are new but
// equipment is not, and with no current list nothing is.
TEST(ShopNews, AreListsThatGrewOrChanged) {
    using Ids = std::optional<std::vector<int>>;
    const struct {
        Ids Last, Current;
        bool AreNewOffers, IsNewEquipment;
    } cases[] = {
        {{}, {{1}}, true, false},      {{{1, 2}}, {{1, 2}}, false, false}, {{{1, 2}}, {{2, 1}}, true, true},
        {{{1}}, {{1, 2}}, true, true}, {{{1, 2}}, {{3}}, false, false},    {{{1}}, {}, false, false},
    };
    // Builds both lists from the same ids, so one row of the table serves both checks. Without ids
    // both stay unset, which is not the same as empty.
    auto stateOf = [](const Ids& ids) {
        ShopNews::State state{.EquipmentIds = ids};
        if (!ids) return state;
        state.OfferIds.emplace();
        for (int id : *ids) state.OfferIds->push_back(std::to_string(id));
        return state;
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        EXPECT_EQ(ShopNews::HasNewOffers(stateOf(each.Last), stateOf(each.Current)), each.AreNewOffers);
        EXPECT_EQ(ShopNews::HasNewEquipment(stateOf(each.Last), stateOf(each.Current)), each.IsNewEquipment);
    }
}

class ShopScreen : public StartedGame {
protected:
    using CheatType = Data::Cheat::CheatType;
    static constexpr double Hour = 3600;

    void SetUp() override {
        // Written before Boot, so that the setting is in place when the game starts. The Cheat
        // helper depends on it.
        Files::Write("settings.json", R"({"backend": {"cheats": true}})");
        Boot();
        ClosePopups();
        Shop().Show();
        Wait(0.5f);
    }

    static UIShop& Shop() { return *UIController::Instance()->ShopMenu; }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    // Finds whatever card stands at that place now. After a purchase or a change of day the same
    // index can mean another offer, so keep the reference only where the card itself is meant. An
    // index past the end throws.
    static UIShopItem& Card(ShopSection section, size_t index) {
        return *Shop().GetSection(section)->ShopItems().at(index);
    }
    static std::string Message() { return TextOf("PopupMessage/LabelMessage"); }

    // Closes before it looks, so one close is asked for even when no popup is visible, and goes on
    // until half a second after a close leaves none.
    void ClosePopups() {
        do {
            Popups().CloseCurrentPopup();
            Wait(0.5f);
        } while (Popups().HasVisiblePopup());
    }

    template <class T>
    void Cheat(CheatType type, const T& data) {
        Ask(Backend::Request::Ask<Backend::Request::Response>("Cheats", type, data));
        // The cheat changes the account at the backend, so the user has to be loaded again before
        // the game sees it.
        UserManager::Instance()->Load(UserManager::Providers::Server);
        Frames(4);
    }

    // Sets the amount rather than adding to it, and sends no cheat to the backend. Tests use it to
    // make the player look poor for a while and then to put the old amount back.
    static void PretendRez(int amount) {
        Currencies::UpdateCurrency(CurrencyType::Rez, amount, CurrencyUpdateReason::Cheats);
    }

    // Goes through a real level-up instead of setting the level outright. For 25 it sets level 24,
    // brings the experience to just below the next level and adds the last point, so that whatever
    // follows a level-up happens too.
    void ReachLevel(int level) {
        Cheat(CheatType::SetPlayerLevel, Data::Cheat::IntValueData{level - 1});
        Cheat(CheatType::SetAlmostLevelUp, Data::Cheat::IntValueData{});
        Cheat(CheatType::GainXP, Data::GainAmountData{1});
        UserManager::Instance()->TryLevelUp();
    }

    // Up to the last question.
    void Choose(UIShopItem& card) {
        card.ButtonBuy->Click();
        Wait(0.4f);
        // Not all goods have an info popup. Without one, the click on the card has already led to
        // the question.
        if (!FindShown("PopupShopBuyInfo")) return;
        Tap("PopupShopBuyInfo/BuyButton");
        Wait(0.4f);
    }

    void SayYes() {
        Tap("PopupConfirmation/OkButton");
        Wait(0.5f);
    }

    // Popups are closed first because the counters hold back a gain while one is open, and the two
    // seconds give flying coins time to land.
    void ExpectCountersEqualWallet() {
        ClosePopups();
        Wait(2);
        EXPECT_FALSE(UIController::Instance()->UIWaitForServer->IsVisible());
        EXPECT_EQ(TextOf("UICurrencyRez/LabelValue"), std::to_string(Currencies::Rez()));
        EXPECT_EQ(TextOf("UICurrencyRuvizaz/LabelValue"), std::to_string(Currencies::Ruvizaz()));
    }
};

TEST_F(ShopScreen, CounterHoldsAGainBackBehindPopupsAndUntilItsCoinsLand) {
    const std::string before = std::to_string(Currencies::Rez());
    // The popup must be open before the gain arrives, or the coins would fly at once.
    Meta::ShowMessage("Common_OK");
    Cheat(CheatType::GainRez, Data::GainAmountData{50});
    Wait(2);
    EXPECT_EQ(TextOf("UICurrencyRez/LabelValue"), before);
    Popups().CloseCurrentPopup();
    // Short enough to catch the coin in the air, when the counter must still show the old amount.
    Wait(0.4f);
    EXPECT_TRUE(FindShown("UICurrencyRez/FlyingCoin"));
    EXPECT_EQ(TextOf("UICurrencyRez/LabelValue"), before);
    ExpectCountersEqualWallet();
}

TEST_F(ShopScreen, DoubleTapsPayOnce) {
    Cheat(CheatType::GainRez, Data::GainAmountData{5000});
    const std::pair<ShopSection, size_t> goods[] = {{ShopSection::Ruvizaz, 0},
                                                    {ShopSection::Rez, 1},
                                                    {ShopSection::Variable, 0},
                                                    {ShopSection::Variable, 4},
                                                    {ShopSection::Special, 1}};
    for (const auto& [section, index] : goods) {
        SCOPED_TRACE(fmt::format("{} {}", NameOf(section), index));
        // Taken before the purchase, since another offer may stand at this place afterwards. The
        // price is in one currency and the other part is zero, so the sum of both further down is
        // what must be missing from the wallet.
        const Checkout::Price price = Card(section, index).ShopItem->PriceOf(1);
        const CurrencyType currency = price.Rez > 0 ? CurrencyType::Rez : CurrencyType::Ruvizaz;
        const int before = Currencies::GetCurrency(currency);
        Choose(Card(section, index));
        for (int tap = 0; tap < 3; ++tap) {
            Popups().PopupConfirmation->OkButton->Get<Button>()->Click();
            // Waits 0, 3 and 6 frames after the taps: the second tap follows the first within the
            // same frame, the third comes three frames later.
            Frames(tap * 3);
        }
        ExpectCountersEqualWallet();
        EXPECT_EQ(before - Currencies::GetCurrency(currency), price.Rez + price.Ruvizaz);
    }
    EXPECT_EQ(Card(ShopSection::Special, 1).ShopItem->ShopItemInfo->Name, "Bundle_Monthly");  // next in line
}

TEST_F(ShopScreen, TheMenuCountsDownTheOfferThatCanStillBeBought) {
    const ShopManager& shop = *ShopManager::Instance();
    const auto countdown = [this] {
        UIController::Instance()->LevelsMenu.Get()->Show();
        Wait(2);
        return TextOf("ButtonSpecialOffers/Timer/Label");
    };
    const auto timeOf = [&](const ShopManager::Item& offer) {
        return CountdownText().Of(
            std::chrono::duration_cast<std::chrono::seconds>(shop.GetTimeRemaining(offer)).count());
    };
    const auto bought = shop.GetCurrentActiveSpecialOffer();
    EXPECT_EQ(countdown(), timeOf(bought));
    Cheat(CheatType::GainRez, Data::GainAmountData{5000});
    Choose(Card(ShopSection::Special, 1));
    SayYes();
    ClosePopups();
    // Without a new active offer, the last comparison would only repeat the first one.
    ASSERT_NE(shop.GetCurrentActiveSpecialOffer(), bought);
    EXPECT_EQ(countdown(), timeOf(shop.GetCurrentActiveSpecialOffer()));
}

TEST_F(ShopScreen, SellsAsManyCopiesAsWalletAndStockAllowAtThePriceItShows) {
    UIShopItem& card = Card(ShopSection::Variable, 0);
    auto buyAllThereIs = [&] {
        // Worked out before buying: the wallet less the price of as many copies as can be bought
        // right now.
        const int left = Currencies::Ruvizaz() - int(card.ShopItem->PriceOf(card.ShopItem->MaxBuyable()).Ruvizaz);
        card.ButtonBuy->Click();
        Wait(0.4f);
        // The taps must reach MaxBuyable, and those beyond it must add nothing, or the wallet
        // would not end at the amount worked out above.
        for (int tap = 0; tap < 25; ++tap) FindShown("IncrementArrow")->Get<Button>()->Click();
        Tap("PopupShopBuyInfo/BuyButton");
        Wait(0.4f);
        SayYes();
        EXPECT_EQ(Currencies::Ruvizaz(), left);
    };
    // Spends Ruvizaz until fewer than 600 are left, so that the wallet and not the stock sets the
    // limit in the first round. MaxBuyable then falls to 0 although the card is not depleted.
    while (Currencies::Ruvizaz() >= 600) {
        Choose(Card(ShopSection::Rez, 1));
        SayYes();
        ClosePopups();
    }
    buyAllThereIs();
    EXPECT_EQ(card.ShopItem->MaxBuyable(), 0);
    EXPECT_FALSE(card.PanelDepleted->IsActive());

    // Now there is money enough for all that is left, so the stock sets the limit and the card
    // must show itself as depleted.
    Cheat(CheatType::GainRuvizaz, Data::GainAmountData{100'000});
    buyAllThereIs();
    EXPECT_TRUE(card.PanelDepleted->IsActive());
    EXPECT_FALSE(card.ButtonBuy->Node().IsActive());
    ExpectCountersEqualWallet();
}

TEST_F(ShopScreen, BuysNothingElseWhenTheShelfChangesUnderTheQuestion) {
    Cheat(CheatType::GainRez, Data::GainAmountData{5000});
    const int rez = Currencies::Rez(), ruvizaz = Currencies::Ruvizaz();
    for (size_t index : {0, 4})
        for (float secondsToNotice : {0.f, 6.f}) {
            SCOPED_TRACE(fmt::format("{} {}", index, secondsToNotice));
            Choose(Card(ShopSection::Variable, index));
            Skip(24 * Hour);
            Wait(secondsToNotice);
            SayYes();
            EXPECT_EQ(Message(), Meta::Translate("UIShop_OfferGone"));
            ExpectCountersEqualWallet();
            // Lets the shop catch up with the new day before the next round chooses from it.
            Wait(5);
        }
    EXPECT_EQ(Currencies::Rez(), rez);
    EXPECT_EQ(Currencies::Ruvizaz(), ruvizaz);
}

TEST_F(ShopScreen, AnOutfitThatHasBecomeDearerUnderTheQuestionIsAskedForAgain) {
    Cheat(CheatType::GainRez, Data::GainAmountData{5000});
    SkinsManager& skins = *SkinsManager::Instance();
    // Looks for an offered outfit that costs something and is not exclusive to the shop. Days are
    // skipped until one turns up, since only such an outfit can still be bought at the full price
    // when its day is over.
    const auto isHalfPrice = [&] {
        const SkinsManager::Definition offered = skins.GetSkinConfigFromID(ShopManager::Instance()->CurrentSkinID());
        return offered && offered->Rarity != Data::SkinRarity::ShopExclusive && skins.GetSkinCost(offered) > 0;
    };
    while (!isHalfPrice()) {
        Skip(24 * Hour);
        Wait(6);
    }
    ClosePopups();
    const int skin = ShopManager::Instance()->CurrentSkinID(), offeredFor = skins.GetSkinCost(skin);
    const int rez = Currencies::Rez();
    UISkinItem* card = nullptr;
    // Inactive objects are included because the skins screen is not the one that is open.
    for (UISkinItem* each : UIController::Instance()->UISkins->Node().GetAllInChildren<UISkinItem>(Inactive::Include))
        if (each->ConfigData && each->ConfigData->ID == skin) card = each;
    card->OnClicked();
    Wait(0.5f);
    Tap("PopupSkin/ButtonUnlockNow");
    Wait(0.5f);
    Skip(24 * Hour);
    Wait(6);
    const int now = skins.GetSkinCost(skin);
    ASSERT_EQ(now, 2 * offeredFor);
    // The first yes was given to the old price, so it takes nothing and brings the question back
    // with the new one. Only the second yes pays, and it pays the doubled price.
    SayYes();
    EXPECT_NE(TextOf("PopupConfirmation/LabelMessage").find(std::to_string(now)), std::string::npos);
    EXPECT_EQ(Currencies::Rez(), rez);
    SayYes();
    EXPECT_EQ(Currencies::Rez(), rez - now);
}

TEST_F(ShopScreen, ChestsWhoseDeliveryFailedComeLaterOneAfterTheOther) {
    Cheat(CheatType::GainRez, Data::GainAmountData{5000});
    // Makes the delivery fail while the purchase itself goes on. Only the first chest announces
    // the delay, and the second one stays silent.
    StandIn::Set("Backend.Shop_ConsumeGoods", {.Fail = "lost on the way"});
    for (size_t chest : {0, 1}) {
        Card(ShopSection::Chests, chest).ButtonBuy->Click();
        Wait(0.5f);
        Tap("PopupLootBoxBuy/BuyButton");
        Wait(0.5f);
        SayYes();
        EXPECT_EQ(Message(), chest == 0 ? Meta::Translate("UIShop_DeliveryLate") : "");
        ClosePopups();
    }
    // Removes the failure. Both chests must then turn up by themselves, and the second only has to
    // come after the popup of the first was closed.
    StandIn::Set("Backend.Shop_ConsumeGoods", {});
    for (int chest = 0; chest < 2; ++chest) {
        ASSERT_TRUE(Until([] { return FindShown("PopupOpenRewards/PanelItemDetails") != nullptr; }, 9)) << chest;
        Popups().CloseCurrentPopup();
        Wait(0.5f);
    }
    ExpectCountersEqualWallet();
}

TEST_F(ShopScreen, ShelvesFollowTheCalendarAndLevels) {
    const auto has = [](ShopSection section, std::string_view code) {
        return std::ranges::any_of(Shop().GetSection(section)->ShopItems(), [&](const UIShopItem* card) {
            return card->ShopItem->ShopItemInfo && card->ShopItem->ShopItemInfo->ShortCode == code;
        });
    };
    bool wasWeekend = has(ShopSection::Ruvizaz, "Bundle_Ruvizaz_Large_Weekend");
    int changes = 0;
    // Walks through a week in 28 steps of six hours and compares the shelves at each. The weekend
    // goods replace the large bundle and bring the mystical chest, and a week sees them come once
    // and go once, hence two changes.
    for (int hour = 0; hour < 7 * 24; hour += 6) {
        const bool isWeekend = has(ShopSection::Ruvizaz, "Bundle_Ruvizaz_Large_Weekend");
        EXPECT_EQ(has(ShopSection::Ruvizaz, "Bundle_Ruvizaz_Large"), !isWeekend) << hour;
        EXPECT_EQ(has(ShopSection::Chests, "LootChest_Mystical_Weekend"), isWeekend) << hour;
        changes += std::exchange(wasWeekend, isWeekend) != isWeekend;
        Skip(6 * Hour);
        Wait(6);
    }
    EXPECT_EQ(changes, 2);

    Cheat(CheatType::SetPlayerLevel, Data::Cheat::IntValueData{9});
    ShopManager::Instance()->Refresh();
    Wait(1);
    EXPECT_FALSE(has(ShopSection::Chests, "LootChest_Crystal"));
    // From level 9 one last point of experience leads to 10. Refresh is not called this time: the
    // level-up alone has to bring the chest.
    Cheat(CheatType::SetAlmostLevelUp, Data::Cheat::IntValueData{});
    Cheat(CheatType::GainXP, Data::GainAmountData{1});
    UserManager::Instance()->TryLevelUp();
    Wait(1);
    EXPECT_TRUE(has(ShopSection::Chests, "LootChest_Crystal"));
}

TEST_F(ShopScreen, SectionInViewStaysInPlaceWhenAnOfferGoes) {
    Shop().ScrollToChestsSection();
    Wait(3);
    const SceneObject& chests = Shop().GetSection(ShopSection::Chests)->Node();
    // The position on screen must hold while the one within the strip changes, so the scrolling
    // has to make up for the removed card.
    const float onScreen = chests.Position().x, inStrip = chests.LocalPosition().x;
    Shop().GetSection(ShopSection::Special)->RemoveItem(&Card(ShopSection::Special, 1));
    // Looks at each single frame, because a jump that is corrected a frame later would be visible
    // too.
    for (int frame = 0; frame < 30; ++frame) {
        Frames(1);
        ASSERT_NEAR(chests.Position().x, onScreen, 0.1f) << frame;
    }
    // Shows that the removal really moved the section by more than 100, without which the steady
    // position would prove nothing.
    EXPECT_LT(chests.LocalPosition().x, inStrip - 100);
}

TEST_F(ShopScreen, OfferOfALevelUpOutlastsAnExplanationANoAndTheWayToTheRez) {
    Cheat(CheatType::GainRez, Data::GainAmountData{100});
    ReachLevel(25);
    Wait(1);
    // The level-up may bring other popups first, so up to five are closed until the offer is in
    // front.
    for (int popups = 0; popups < 5 && !FindShown("PopupOneTimeOffer"); ++popups) {
        Popups().CloseCurrentPopup();
        Wait(0.6f);
    }
    // Each pair leaves the offer by one of its buttons and returns by the one that closes what
    // opened. The next round taps the offer again, so it must have come back by then.
    for (auto [away, back] : {std::pair("RandomBigSkin", "PopupShopBuyInfo/CloseButton"),
                              std::pair("Equipment", "PopupShopBuyInfo/CloseButton"),
                              std::pair("ButtonBuy", "PopupConfirmation/CancelButton")}) {
        Tap(std::string("PopupOneTimeOffer/") + away);
        Wait(0.5f);
        Tap(back);
        Wait(0.8f);
    }
    const int rez = Currencies::Rez();
    // Too poor for the offer, he is sent to the Rez section. The offer has to wait until he has
    // left the shop and come back with enough.
    PretendRez(1);
    Tap("PopupOneTimeOffer/ButtonBuy");
    Wait(0.5f);
    Tap("PopupMessage/OkButton");
    Wait(3);
    EXPECT_FALSE(Popups().HasVisiblePopup());  // it would cover what he needs
    EXPECT_EQ(Shop().GetFocusedSection()->Section(), ShopSection::Rez);
    UIController::Instance()->LevelsMenu.Get()->Show();
    Wait(0.5f);
    Shop().Show();
    PretendRez(rez);
    Wait(1);
    Tap("PopupOneTimeOffer/ButtonBuy");
    Wait(0.5f);
    SayYes();
    EXPECT_EQ(rez - Currencies::Rez(), ShopManager::Instance()->OneTimeOffer()->RezCost);
    EXPECT_FALSE(FindShown("PopupOneTimeOffer"));
}

TEST_F(ShopScreen, ThePlusAboveAPopupLeadsBackOnlyToAPriceAndToWhereItWasAsked) {
    const auto openChest = [this] {
        PretendRez(1);
        UIController::Instance()->LootBoxMenu->GetLootBoxItemByIndex(1)->OnOpenLootBox();
        Tap("PopupLootBoxDetails/ButtonOpenNow");  // "You are short of…"
    };
    const auto changeName = [this] {
        Tap("TabProfile");
        Wait(0.5f);
        Tap("ChangeNameButton");
    };
    // Each row names a tab, how the popup is brought up there, the popup expected, the counter
    // tapped above it and what must be in front on return. An empty FindsAgain means that no popup
    // may come back. The row with the name has to stay last, because the end of the test goes on
    // in its popup.
    const struct {
        const char* Tab;
        std::function<void()> Ask;
        const char *Asks, *Plus, *FindsAgain;
    } cases[] = {
        {"Header/ButtonLevels", [this] { ReachLevel(14); }, "PopupLevelUp", "UICurrencyRez", ""},
        {"Header/ButtonLevels", openChest, "PopupMessage", "UICurrencyRez", "PopupLootBoxDetails"},
        {"Header/ButtonShop", [] { Card(ShopSection::Variable, 0).ButtonBuy->Click(); }, "PopupShopBuyInfo",
         "UICurrencyRuvizaz", ""},
        {"Header/ButtonProfile", changeName, "PopupChangeName", "UICurrencyRez", "PopupChangeName"},
    };
    const auto inFront = [] {
        const PopupBase* popup = Popups().GetCurrentPopup();
        return popup ? popup->Node().Name() : "";
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Asks);
        ClosePopups();
        Tap(each.Tab);
        Wait(0.5f);
        each.Ask();
        Wait(1);
        EXPECT_EQ(inFront(), each.Asks);
        Tap(each.Plus);
        Wait(1);
        EXPECT_TRUE(Shop().IsVisible());

        // Visits another tab first, so that a popup found later has really been brought back.
        Tap("Header/ButtonFriends");
        PretendRez(300);
        Cheat(CheatType::GainRuvizaz, Data::GainAmountData{100});
        Tap(each.Tab);
        Wait(1);
        EXPECT_EQ(inFront(), each.FindsAgain);
    }
    Tap("PopupChangeName/InputName");
    Input::Feed("text Chutney");
    Frames(2);
    Tap("PopupChangeName/ApplyButton");
    Wait(1);
    Tap("TabProfile");
    Wait(0.5f);
    EXPECT_EQ(TextOf("PlayerName"), "Chutney");
}

TEST_F(ShopScreen, SpawnerKeepsOneTileForEachCurrencyAndASignBetweenEachTwoOfAGroup) {
    UIRewardedItemsSpawner& tiles = *Card(ShopSection::Ruvizaz, 0).RewardedItemsSpawner;
    tiles.Clear();
    const UIRewardedItem* coins = tiles.SetRuvizaz(100, false);
    const UIRewardedItem* gems = tiles.SetRez(5, false);
    EXPECT_EQ(tiles.SetRuvizaz(150, false), coins);
    EXPECT_EQ(tiles.AddRuvizaz(7), coins);
    // Setting the amount to zero removes the tile. From here each Add makes a tile of its own, so
    // the gems and two coin tiles add up to three, with the gems in front.
    EXPECT_EQ(tiles.SetRuvizaz(0, false), nullptr);
    EXPECT_NE(tiles.AddRuvizaz(1), tiles.AddRuvizaz(1));
    EXPECT_EQ(tiles.Items().size(), 3u);
    EXPECT_EQ(tiles.Items().front().Get(), gems);
    EXPECT_EQ(tiles.AddSkin(1002, 3, 40)->LabelValue->Text(), "40");

    UIRewardedItemPossibilities& group = *tiles.AddPossibilities();
    // The count of 0 makes no tile, so three tiles stand in a row with two signs between them,
    // placed at equal distances left and right of the middle.
    for (int count : {2, 0, 1, 4}) group.ItemsSpawner->AddRandomEquipment(count);
    Frames(3);
    ASSERT_EQ(group.OrLabels.size(), 2u);
    EXPECT_LT(group.OrLabels[0]->LocalPosition().x, 0);
    EXPECT_FLOAT_EQ(group.OrLabels[0]->LocalPosition().x, -group.OrLabels[1]->LocalPosition().x);
}

TEST_F(ShopScreen, AllocatesOnlyForItsCountdowns) {
    // Lets the opening of the shop settle, so that only its steady state is measured.
    Wait(2);
    int busyFrames = 0;
    for (int frame = 0; frame < 120; ++frame) {
        const int64_t before = CountAllocations();
        Frames(1);
        // Counts frames in which anything was allocated, not the allocations. At most 12 of the
        // 120 may be busy.
        busyFrames += CountAllocations() > before;
    }
    EXPECT_LE(busyFrames, 12);
}

}  // namespace
