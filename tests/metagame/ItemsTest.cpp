/*
 * Checks the managers of items, shop and skins against a running backend. Items and money come
 * from cheats, operations go through Succeeds, and the outcome is read from the managers, the
 * wallet and the recorded messages. The shop tests also forge or break single replies on Line and
 * move the clock, to see what is asked again and when. Most of them begin with Open, whose amounts
 * the later sums count from.
 */
#include "backend/request/Contract.h"
#include "backend/request/ShopRequests.h"
#include "metagame/Progression.h"

using Data::Equipment::Stats;
using testing::ElementsAre;

namespace {

constexpr int Sock = 10001, Bell = 10002, Magnet = 20001;  // the bell makes turns sharper

class Inventory : public Progression {
protected:
    // Returns the manager's own item, so tests see its changes and can alter it directly.
    EquipmentManager::Item Own(int id, int copies = 1) {
        Give(CheatType::AddEquipment, copies, id);
        return Items().GetEquipmentByID(id);
    }
    bool Wear(const EquipmentManager::Item& item) {
        return Succeeds([&](auto done, auto failed) { Items().Equip(item, done, failed); });
    }
};

class Shopping : public Progression {
protected:
    static JsonTree Good(const std::string& code, const std::string& tags) {
        return Json::ToTree(Data::Shop::ShopItemInfo{.ShortCode = code, .Name = code, .Tags = tags});
    }
    // The reply has to be forged before the catalogue is asked for, and the frames let it arrive.
    // A second call replaces the first offer.
    void Offer(JsonTree goods) {
        Line->Forge("Shop_ListAvailableItems", {{"scriptData", {{"items", goods}}}});
        Shop().ListAvailableItems({});
        Frames(3);
    }
    void Open() {
        Launch();
        Become(5);
        Give(CheatType::GainRez, 1000);
        Give(CheatType::GainRuvizaz, 100'000);
        // Starts again so that level and money are there from the beginning, as for a returning
        // player.
        Relaunch();
    }
};

}  // namespace

TEST_F(Inventory, TunesTheBallAsTheBackendDoes) {
    Launch();
    auto bell = Own(Bell);
    ASSERT_TRUE(Wear(bell) && Wear(Own(Magnet)));
    // Works out the game's values; the backend works out its own from the loadout, and the two
    // must be equal.
    Items().ApplyEquipments();
    auto begun = Ask(Backend::Request::Level::Begin({.LevelID = LevelID(FirstLevel),
                                                     .TorvekSkin = 1001,
                                                     .LunsaSkin = 2001,
                                                     .EquipmentLoadout = Items().CreateLoadout()}));
    EXPECT_EQ(TheRun->Current, begun.CurrentGameplayValues);
    EXPECT_GT(TheRun->Current[int(Stats::Acceleration)], TheRun->Base[int(Stats::Acceleration)]);
    EXPECT_EQ(TheRun->Current[int(Stats::MaxSpeed)], TheRun->Base[int(Stats::MaxSpeed)]);

    // Also shows that a new loadout replaces the former one: the values fall back to Base although
    // bell and magnet had been applied.
    Items().ApplyEquipments(std::vector<Data::Equipment::EquipmentData>{{.EquipmentID = 19999, .Level = 1}});
    EXPECT_EQ(TheRun->Current, TheRun->Base) << "what this game does not know adds nothing";
}

TEST_F(Inventory, WearsOneOfEachKindHoweverOftenItIsTapped) {
    Launch();
    auto sock = Own(Sock), bell = Own(Bell);
    ASSERT_TRUE(Wear(sock));
    // The second tap comes before the first is answered. The bell must still be worn once and the
    // sock, of the same kind, be taken off.
    Items().Equip(bell, {}, {});
    Items().Equip(bell, {}, {});
    Items().UpdateEquipment();
    Frames(5);
    EXPECT_THAT(Items().CurrentEquipment, ElementsAre(bell));
    EXPECT_FALSE(sock->Equipped());
    EXPECT_EQ(Statistics().GetStatProgress(Stat::ItemEquipped), 1);

    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Items().Unequip(bell, done, failed); }));
    // A StatID of 0 stands for an empty place in the loadout.
    EXPECT_EQ(Items().CreateLoadout().StatID, 0);
    // Built from a definition and not owned, so it is refused at once.
    EXPECT_FALSE(Items().Equip(std::make_shared<Equipment>(Equipment::FindDefinition(Magnet)), {}, {}));
}

TEST_F(Inventory, AnUpgradeIsAnnouncedOnceAndTakesCopiesAndRuvizaz) {
    Launch();
    auto sock = Own(Sock, 3);  // the first one is the item itself
    EXPECT_FALSE(Items().UpgradeEquipment(sock, {}, {}));
    EXPECT_FALSE(Items().HasUnseenStatUpgrade());
    // Gives exactly the price, so the wallet must be at 0 after the upgrade.
    Give(CheatType::GainRuvizaz, Items().EquipmentUpgradeRuvizazCost(*sock));
    EXPECT_TRUE(Items().HasUnseenStatUpgrade());
    EXPECT_FALSE(Items().HasUnseenPowerupUpgrade());
    Items().SetUpgradeSeen(*sock);
    Frames(1);
    EXPECT_FALSE(Items().HasUnseenStatUpgrade());

    // Taken before the upgrade, because afterwards it would speak of the level after that.
    Equipment::StatValues promised = sock->NextLevelStats();
    EXPECT_NE(sock->Stats(), promised);
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Items().UpgradeEquipment(sock, done, failed); }));
    // Of three copies one was the item itself; the upgrade uses up the other two.
    EXPECT_EQ(std::tuple(sock->Level(), sock->Quantity(), Currencies::Ruvizaz()), std::tuple(2.f, 0, 0));
    EXPECT_EQ(sock->Stats(), promised);

    // Sets the level directly, to reach the limit without paying for every step. This refusal
    // gives the second message; the one for lack of Ruvizaz came first.
    sock->Data->Level = float(sock->MaxLevel());
    EXPECT_FALSE(Items().UpgradeEquipment(sock, {}, {}));
    EXPECT_THAT(Screens->Messages,
                ElementsAre(Translated("UIEquipment_ErrorCost"), Translated("UIEquipment_ErrorMaxLevel")));
}

TEST_F(Inventory, KeepsWhatThisGameDoesNotKnowOutOfSight) {
    Launch();
    // Asks for a newer client than this one, which makes the bell as unknown as an id without a
    // definition.
    TunedConfig().Equipment.EquipmentData.at(Bell)->Version = Backend::ClientVersion + 1;
    for (int id : {0, 19999, Bell, Sock})
        Items().AddNewEquipment(
            std::make_shared<Data::Equipment::EquipmentData>(Data::Equipment::EquipmentData{id, 1}));
    Items().UpdateEquipment();
    // Of the four ids three stay in the player's record, but only the sock is shown.
    EXPECT_EQ(Shown().Equipment.size(), 3u);
    EXPECT_THAT(Items().AllEquipment, ElementsAre(Items().GetEquipmentByID(Sock)));
}

TEST_F(Shopping, SortsGoodsByWholeTagsAndFeaturesTheBestOffer) {
    Launch();
    // The letters "rez" occur in three tags, yet only one good may end up among the packs: "rezz"
    // is a tag of its own.
    Offer({Good("a", "special,rez"), Good("b", "chest, rez"), Good("c", "rezz, special"),
           Good("Bundle_Monthly", "special"), Good("Bundle_Tier_1", "special"),
           Good("Bundle_Tier_2_Weekend", "special")});
    EXPECT_EQ(std::tuple(Shop().RezPacks().size(), Shop().ChestItems().size(), Shop().SpecialOffers().size()),
              std::tuple(1u, 1u, 3u));
    EXPECT_EQ(Shop().GetCurrentActiveSpecialOffer()->ShortCode, "Bundle_Tier_2_Weekend");
    // The weekend is not read from a special offer's name; further down Large_Weekend, a Ruvizaz
    // good, does switch it on.
    EXPECT_FALSE(Shop().CurrentShopState().Weekend);
    EXPECT_FALSE(Shop().CurrentShopState().EquipmentIds) << "the reply had no shop data";

    Offer({Good("Bundle_Starter", "special"), Good("Bundle_Tier_1", "special"), Good("Large_Weekend", "ruvizaz")});
    EXPECT_EQ(Shop().GetCurrentActiveSpecialOffer()->ShortCode, "Bundle_Starter");
    EXPECT_TRUE(Shop().CurrentShopState().Weekend);
}

TEST_F(Shopping, GoodsThatWerePaidForArriveAtTheNextStartOnce) {
    Open();
    // Bought past the shop manager, so the goods are paid for but not handed out until the next
    // start.
    Ask(Backend::Request::Shop::BuyGoodRequest(*Shop().RuvizazBundles().front()));
    const ShopManager::Item first = Shop().ChestItems().at(0), second = Shop().ChestItems().at(1);
    for (const auto& chest : {first, second}) Ask(Backend::Request::Shop::BuyGoodRequest(*chest));
    Relaunch();
    EXPECT_THAT(Screens->RewardPopups, ElementsAre(first->ChestRarity, second->ChestRarity));
    int ruvizaz = Currencies::Ruvizaz();
    // More than the start less both chests, because the bundle has added to it.
    EXPECT_GT(ruvizaz, 100'000 - first->RuvizazCost - second->RuvizazCost);
    Relaunch();
    EXPECT_EQ(Screens->RewardPopups.size(), 2u);
    EXPECT_EQ(Currencies::Ruvizaz(), ruvizaz);
}

TEST_F(Shopping, BoughtRezRemindsOfLinkingAndAFailedDeliveryIsTriedAgain) {
    Open();
    int deliveries = 0;
    Shop().OnConsumePurchasedGoods.Add(&Shop(), [&] { ++deliveries; });
    Line->Break("Shop_ConsumeGoods");
    // The purchase itself succeeds; only handing out the goods fails.
    EXPECT_TRUE(Succeeds([](auto done, auto failed) { Shop().BuyShopItem(Shop().RezPacks().front(), done, failed); }));
    Wait(11);
    // Three tries within 11 seconds, and no Rez yet beyond the 1000 from Open.
    EXPECT_EQ(std::tuple(deliveries, Currencies::Rez()), std::tuple(3, 1000));
    // One message for all the failed tries, not one each.
    EXPECT_THAT(Screens->Messages, ElementsAre(Translated("UIShop_DeliveryLate")));

    Line->Mend();
    Wait(5);
    EXPECT_GT(Currencies::Rez(), 1000);
    EXPECT_EQ(Screens->LinkReminders, 1);
    EXPECT_EQ(Shop().UserData()->RezOffersBought.size(), 1u);
}

TEST_F(Shopping, AsksForNewOffersWhenTheirTimeHasComeAndEveryFiveSecondsUntilItHasThem) {
    Open();
    const int catalogues = Line->Sent["Shop_ListAvailableItems"];
    Wait(20);
    // Nothing is asked while the present offers still run.
    EXPECT_EQ(Line->Sent["Shop_GetUserData"], 0);
    Line->Break("Shop_GetUserData");
    Skip(8 * Hour);
    Wait(11);
    // Tries at about 0, 5 and 10 seconds make three in 11.
    EXPECT_EQ(Line->Sent["Shop_GetUserData"], 3);
    EXPECT_EQ(Screens->Messages.size(), 1u);
    Line->Mend();
    Wait(20);
    // The fourth try succeeds, and the rest of the 20 seconds must bring no other.
    EXPECT_EQ(Line->Sent["Shop_GetUserData"], 4);
    EXPECT_GT(Shop().NextEquipmentShopUpdateTime(), TimeHelper::ServerTimeUpdated());

    EXPECT_EQ(Line->Sent["Shop_ListAvailableItems"], catalogues);
    Skip(8 * Hour);  // to another day, which may have other goods
    Wait(10);
    EXPECT_EQ(Line->Sent["Shop_ListAvailableItems"], catalogues + 1);
}

TEST_F(Shopping, SkinsCostWhatIsShownAndCanBeWorn) {
    Open();
    // Picks a skin that is not on offer, so that one is bought in the shop and the other unlocked
    // directly.
    int offered = Shop().CurrentSkinID(), other = offered == 1005 ? 1006 : 1005;
    // Worked out before either is bought, from the prices shown.
    int rez = Currencies::Rez() - Skins().GetSkinCost(offered) - Skins().GetSkinCost(other);
    EXPECT_FALSE(Succeeds([&](auto done, auto failed) { Skins().SetSkin(other, done, failed); }));
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Shop().BuySkin(done, failed); }));
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Skins().UnlockSkin(other, done, failed); }));
    EXPECT_EQ(Currencies::Rez(), rez);
    EXPECT_TRUE(Skins().GetSkinDataFromID(offered)->Unlocked);
    EXPECT_EQ(Told["Skin_Unlock"], 1);

    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Skins().SetSkin(other, done, failed); }));
    EXPECT_EQ(std::pair(Skins().CurrentTorvekSkinID(), Skins().CurrentLunsaSkinID()), std::pair(other, 2001));
    // An id that no skin has falls back to the default one.
    Skins().SkinsData().TorvekCurrentSkin = 1999;
    EXPECT_EQ(Skins().CurrentTorvekSkinID(), Skins().DefaultTorvekSkinID());
}

TEST_F(Shopping, ARandomSkinIsAnotherOwnedOneWhereThereIsOne) {
    Launch();
    Give(CheatType::AddSkinCopy, 1, 1002);
    TheRun->LevelStarted();
    std::string worn = Skins().CurrentTorvekSkinConfig()->TextureName;
    EXPECT_EQ(Skins().GetRandomTorvekSkinName(worn), Skins().GetSkinConfigFromID(1002)->TextureName);
    // She owns no second skin, so the name passed in comes back.
    EXPECT_EQ(Skins().GetRandomLunsaSkinName("hers"), "hers");
    // Two entries of the worn skin are still no other one, so it is kept.
    Skins().TorvekInventorySkinNames = {worn, worn};
    EXPECT_EQ(Skins().GetRandomTorvekSkinName(worn), worn);
}
