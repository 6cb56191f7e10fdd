/*
 * Decides what the shop offers a player at this moment and sells it to him. Goods take two
 * requests: BuyGood takes the payment and stores the good in pending_goods, and ConsumeGoods hands
 * over whatever waits there. Equipment and the skin on offer are given in the request that pays
 * for them. The player's side of the shop is one UserShopData, read by ShopOf and written back
 * whole by SaveShop, so changes to a copy count only once it is saved. SettleShop renews the stock
 * and the monthly offers, and has to run before the handlers look at them.
 */
#include <algorithm>

#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/PriceRules.h"
#include "services/backend/Competitions.h"
#include "services/backend/Drops.h"
#include "services/backend/Events.h"
#include "services/backend/Settling.h"
#include "services/backend/ShopOffers.h"

using Data::SkinRarity;
using Data::Shop::ShopItemInfo;
using Data::Shop::UserShopData;
using Data::Shop::VirtualGoodDropData;
using Data::Statistic::Stat;

namespace host {

namespace {

// Rounds down to a multiple of the duration, so a period begins at the same moment for everybody:
// 1050 with a duration of 300 gives 900. A duration of 0 is taken as 1, which avoids a division by
// zero and gives now itself.
int64_t PeriodStart(int64_t now, int duration) { return now - now % std::max(duration, 1); }

// From Friday 18:00 to the end of Sunday.
constexpr int64_t WeekendStart = 4 * Day + 18 * Hour;
// The 3 days set where the week begins: a calendar time of 0 counts as Thursday, as 1 January 1970
// was, and 4 * Day wraps round to 0, a Monday.
int64_t SinceMonday(const World& world) { return (world.Calendar() + 3 * Day) % (7 * Day); }
bool IsWeekend(const World& world) { return SinceMonday(world) >= WeekendStart; }

// Days of the calendar, in the backend's time.
int64_t EndOfDay(const World& world) { return world.Now() - world.Calendar() % Day + Day; }
// Days of the month count from 1. On the 10th, the end of the day is the start of the 11th, and 10
// days before that is the start of the 1st.
int64_t StartOfMonth(const World& world) { return EndOfDay(world) - world.Date().Day * Day; }

// Why the good cannot be had now.
std::optional<FailureCodes> Obstacle(const Player& me, const UserShopData& shop, const Good& good) {
    // The level comes before everything else, so even an open offer is refused to a player below
    // the good's minimum.
    if (me.Record.Level < good.MinimumLevel) return FailureCodes::Shop_OfferUnavailableAtLevel;
    if (good.When == Availability::Always) return {};
    if (good.When == Availability::Weekend || good.When == Availability::Weekdays) {
        // On a Tuesday IsWeekend is false, which matches a Weekdays good and not a Weekend one.
        bool isNow = IsWeekend(me.Home()) == (good.When == Availability::Weekend);
        return isNow ? std::nullopt : std::optional(FailureCodes::Shop_NotAvailableToday);
    }
    // Goods of the other kinds, such as Offered, Once and Monthly, need an offer that was opened
    // for this player. It can be used once, and until Duration has passed since its StartTime; a
    // Duration of 0 sets no end.
    const auto* offer = shop.SpecialOffers.Find(good.Item.Name);
    if (!offer) return FailureCodes::Shop_OfferExpired;
    if ((*offer)->TimesBought > 0) return FailureCodes::Shop_CannotBuyOfferAgain;
    bool isOver = good.Item.Duration > 0 && me.Now() >= (*offer)->StartTime + good.Item.Duration;
    return isOver ? std::optional(FailureCodes::Shop_OfferExpired) : std::nullopt;
}

// Replaces the whole record of an earlier offer, purchases included, so that the good can be
// bought again. The caller has to save the shop.
void OpenOffer(UserShopData& shop, const Good& good, int64_t start) {
    shop.SpecialOffers[good.Item.Name] =
        std::make_shared<Data::Shop::UserShopOffersData>(Data::Shop::UserShopOffersData{start});
}

// ---- what is on offer ----

void RenewEquipment(const Player& player, UserShopData& shop) {
    // Only items whose tier is unlocked at the player's level, and which are no newer than the
    // current client version, can be drawn.
    const Data::GameConfiguration& config = player.Config();
    std::vector<const Data::EquipmentConfigData*> items;
    for (const auto& [id, item] : config.Equipment.EquipmentData)
        if (player.Record.Level >= Rules::TierUnlockLevel(config.Equipment, item->Tier) &&
            item->Version <= config.CurrentClientVersion)
            items.push_back(item.get());
    // The seed is the start of the period, so LastEquipmentUserRefreshTime must be set before this
    // call. The draws do not depend on who the player is, but the list they pick from depends on
    // his level.
    engine::SeededRandom draws = player.Home().Rotation("equipment", shop.LastEquipmentUserRefreshTime);
    shop.ShopEquipment.clear();
    for (int key = 0; key < config.Shop.EquipmentItemsCount && !items.empty(); ++key) {
        auto next = items.begin() + draws.Next(int(items.size()));
        // A rarity without details gets a stock of 0, which BuyEquipment answers as out of stock.
        const auto* details = config.Shop.EquipmentByRarity.Find(int((*next)->Rarity));
        shop.ShopEquipment[key] = std::make_shared<Data::Shop::UserShopEquipmentData>(
            Data::Shop::UserShopEquipmentData{(*next)->ID, 0, details ? details->MaxPurchase : 0});
        // Taken out so that no item is drawn twice. With 3 items and a count of 6, the loop ends
        // after keys 0 to 2.
        items.erase(next);
    }
}

// When the goods change by themselves, whatever takes turns beside them. Weekends and months end with a day.
int64_t NextChange(const Player& me, const UserShopData& shop) {
    const int64_t now = me.Now();
    int64_t next = EndOfDay(me.Home());
    // Subtracting SinceMonday gives Monday 0:00 in the backend's time. This matters on Fridays: at
    // 10:00 the weekend goods come at 18:00, before the day ends. On a Tuesday the end of the day
    // is earlier.
    if (!IsWeekend(me.Home())) next = std::min(next, now - SinceMonday(me.Home()) + WeekendStart);
    for (const Good& good : me.Content().Goods) {
        const auto* offer = good.Item.Duration > 0 ? shop.SpecialOffers.Find(good.Item.Name) : nullptr;
        const int64_t end = offer ? (*offer)->StartTime + good.Item.Duration : 0;
        // Offers that are over, and goods without an offer or a duration, have an end that is not
        // after now and are passed over.
        if (end > now) next = std::min(next, end);
    }
    return next;
}

// Reads the shop afresh, so a handler has to save its changes before it calls this. The equipment
// and the skin are sent with the start of their periods, because NextChange leaves their turns
// out.
Answer WithShopData(const Player& me, Answer answer) {
    const auto& config = me.Config().Shop;
    const UserShopData shop = ShopOf(me);
    return std::move(answer)
        .With("userShopData", shop)
        .With("lastEquipmentShopUpdateTime", PeriodStart(me.Now(), config.EquipmentOfferDuration))
        .With("lastSkinShopUpdateTime", PeriodStart(me.Now(), config.SkinOfferDuration))
        .With("nextShopUpdateTime", NextChange(me, shop))
        .With("currentSkinID", OfferedSkin(me.Home()));
}

Answer GetUserData(Player& me, const Given&) { return WithShopData(me, {}); }

Answer ListItems(Player& me, const Given&) {
    UserShopData shop = ShopOf(me);
    std::vector<ShopItemInfo> items;
    // One-time goods are left out even while their offer is open; OpenOffersOfLevel hands them to
    // its caller instead.
    for (const Good& good : me.Content().Goods)
        if (good.When != Availability::Once && !Obstacle(me, shop, good)) items.push_back(good.Item);
    return WithShopData(me, Answer().With("items", items));
}

// ---- goods: paid first, delivered by a request of their own ----

Answer BuyGood(Player& me, const Given& given) {
    const Good* good = me.Content().FindGood(given.Text("shortCode"));
    if (!good) return FailureCodes::Shop_MissingReference;
    if (good->Item.CurrencyCode != given.Text("currencyShortCode")) return FailureCodes::Shop_InvalidCurrency;
    UserShopData shop = ShopOf(me);
    if (auto obstacle = Obstacle(me, shop, *good)) return *obstacle;
    // If the rez falls short, the ruvizaz has already been taken from the loaded player. The
    // refusal undoes that, since the server then neither saves him nor commits.
    if (!me.PayRuvizaz(good->Item.RuvizazCost)) return FailureCodes::Currency_NotEnoughRuvizaz;
    if (!me.PayRez(good->Item.RezCost)) return FailureCodes::Currency_NotEnoughRez;
    // Counting the purchase is what makes Obstacle refuse the same offer a second time. Goods
    // without an offer are not counted and can be bought again.
    if (auto* offer = shop.SpecialOffers.Find(good->Item.Name)) {
        ++(*offer)->TimesBought, (*offer)->LastBoughtTime = me.Now();
        SaveShop(me, shop);
    }
    // Whole, for it is his also when the catalogue has changed before the delivery.
    me.Database().Run("INSERT INTO pending_goods (player, data) VALUES (?, ?)", me.Id,
                      engine::Json::Serialize(good->Item));
    return Answer().With("ruvizazBalance", me.Record.Currencies.Ruvizaz).With("rezBalance", me.Record.Currencies.Rez);
}

// Hands over one paid good and lists what it brought. It changes the shop but leaves saving to the
// caller, so that several deliveries share one copy.
VirtualGoodDropData Deliver(Player& me, const ShopItemInfo& item, int clientVersion, UserShopData& shop,
                            std::vector<Data::LootBox::LootBoxOpenedData>& opened) {
    VirtualGoodDropData goods;
    goods.ShortCode = item.ShortCode;
    if (item.Tags == "chest") {
        Data::LootBox::LootBoxDropData drop = OpenBox(me, item.ChestRarity, clientVersion);
        goods.RuvizazDropped = drop.RuvizazDropped, goods.RezDropped = drop.RezDropped, goods.XPEarned = drop.XPEarned;
        goods.EquipmentDropped = drop.EquipmentDropped, goods.SkinsDropped = drop.SkinsDropped;
        opened.push_back({item.ChestRarity, Data::LootBox::LootBoxOrigin::Shop});
    }
    int rez = item.RezAwarded;
    auto& packs = shop.RezOffersBought;
    // The first purchase of each pack, by name, is multiplied: 100 rez become 100 times
    // FirstRezPackFactor, and later ones stay 100. If two of the same pack wait together, the
    // first is already noted when the second is delivered.
    if (item.Tags == "rez" && std::find(packs.begin(), packs.end(), item.Name) == packs.end()) {
        rez *= Rules::FirstRezPackFactor;
        packs.push_back(item.Name);
    }
    me.Earn(item.RuvizazAwarded, rez);
    // Added, not set, because a chest may have put its own drops there.
    goods.RuvizazDropped += item.RuvizazAwarded, goods.RezDropped += rez;
    for (const Data::Shop::ShopEquipmentPack& pack : item.EquipmentAwarded)
        goods.EquipmentDropped.push_back(GiveItem(me, pack.Id, pack.Quantity));
    // A pack may yield no skin, and is then left out of the list. The ruvizaz given in a skin's
    // place count towards the total.
    for (const Data::Shop::ShopSkinPack& pack : item.SkinsAwarded)
        if (auto skin =
                GiveRandomSkin(me, SkinRarity(pack.Rarity), Data::Shop::SkinPerson(pack.Person), clientVersion)) {
            goods.RuvizazDropped += skin->RuvizazSubstitute;
            goods.SkinsDropped.push_back(*skin);
        }
    // Read last, so that the balances include everything this good has brought.
    goods.RuvizazBalance = me.Record.Currencies.Ruvizaz, goods.RezBalance = me.Record.Currencies.Rez;
    return goods;
}

// Delivers in the order of purchase. With nothing waiting it still succeeds, with empty lists.
Answer ConsumeGoods(Player& me, const Given& given) {
    UserShopData shop = ShopOf(me);
    std::vector<VirtualGoodDropData> goods;
    std::vector<Data::LootBox::LootBoxOpenedData> opened;
    for (const Store::Row& row :
         me.Database().Select("SELECT data FROM pending_goods WHERE player = ? ORDER BY id", me.Id))
        goods.push_back(Deliver(me, row.Record<ShopItemInfo>(0), given.Integer("clientVersion"), shop, opened));
    // Belongs to the same transaction as the deliveries. If one of them fails, the rows stay for
    // the next request, and nothing is lost or given twice.
    me.Database().Run("DELETE FROM pending_goods WHERE player = ?", me.Id);
    SaveShop(me, shop);
    return Answer()
        .With("virtualGoodDropData", goods)
        .With("lootBoxOpenData", opened)
        .With("rezOffersBought", shop.RezOffersBought);
}

// ---- items and the skin on offer ----

Answer BuyEquipment(Player& me, const Given& given) {
    if (!me.Config().Shop.IsVariableShopActive) return FailureCodes::FeatureDisabled;
    UserShopData shop = ShopOf(me);
    int index = given.Integer("index"), amount = given.Integer("amount");
    auto* offer = shop.ShopEquipment.Find(index);
    const Data::EquipmentConfigData* item = offer ? me.Content().FindItem((*offer)->EquipmentID) : nullptr;
    // The index alone is not enough: after a renewal the same place can hold another item, and the
    // player would pay for something he did not choose.
    if (!item || item->ID != given.Integer("equipmentID") || (*offer)->LeftInShop < 1)
        return FailureCodes::Shop_ItemOutOfStock;
    // An amount below 1 would raise the stock and lower TimesBought.
    if (amount < 1 || amount > (*offer)->LeftInShop) return FailureCodes::Shop_MaxQuantityExceeded;
    if (me.HasAtMaximum(*item)) return FailureCodes::Shop_EquipmentMaxReached;

    const auto* details = me.Config().Shop.EquipmentByRarity.Find(int(item->Rarity));
    // The price depends on how many he has bought of this offer, so it is worked out before
    // TimesBought goes up. A tier without a cost starts from 0.
    int64_t price = Rules::OfferedItemPrice(details ? details->CostByTier.ValueOr(int(item->Tier), 0) : 0,
                                            (*offer)->TimesBought, amount);
    // A price below 1 is refused as well, so an item without a configured cost is not given away.
    if (price < 1 || !me.PayRuvizaz(price)) return FailureCodes::Currency_NotEnoughRuvizaz;
    (*offer)->TimesBought += amount;
    (*offer)->LeftInShop -= amount;
    SaveShop(me, shop);
    me.Tell("User_ReduceShopEquipment", {{"Index", index}, {"Left", (*offer)->LeftInShop}});
    me.Count(Stat::EquipmentPurchases, amount);
    me.Advance(Data::ObjectiveType::PurchaseEquipment, amount);
    return Answer()
        .With("timesBought", (*offer)->TimesBought)
        .With("equipment", GiveItem(me, item->ID, amount))
        .With("inStock", (*offer)->LeftInShop)
        .With("ruvizazBalance", me.Record.Currencies.Ruvizaz)
        .With("ruvizazSpent", int(price));
}

Answer BuySkin(Player& me, const Given& given) {
    if (!me.Config().Shop.IsVariableShopActive) return FailureCodes::FeatureDisabled;
    // The skin is chosen here and not by the request. The id that was sent only shows whether the
    // player still saw the present offer.
    int id = OfferedSkin(me.Home());
    const Data::SkinConfigData* definition = me.Content().FindSkin(id);
    if (!definition) return FailureCodes::Skin_DoesNotExist;
    if (id != given.Integer("skinID")) return FailureCodes::Shop_OfferExpired;
    if (me.Skin(id).Unlocked) return FailureCodes::Skin_AllCopiesAcquired;
    // The copies he already holds enter into the price.
    int price = Rules::SkinPrice(me.Config().Skins, definition->Rarity, me.Skin(id).Copies, true);
    if (!me.PayRez(price)) return FailureCodes::Currency_NotEnoughRez;

    std::vector<Data::Skins::SkinData> skins = {GiveWholeSkin(me, id)};
    // OfferedSkin picks only ball skins among the exclusive ones; the rider's skin that goes with
    // it comes along at no further cost.
    if (definition->Rarity == SkinRarity::ShopExclusive) skins.push_back(GiveWholeSkin(me, Rules::RiderSkinFor(id)));
    return Answer().With("skins", skins).With("rezBalance", me.Record.Currencies.Rez).With("rezSpent", price);
}

}  // namespace

// Returns a copy of its own, empty for a player without a row. The player's id and the skin on
// offer are set anew each time, whatever was stored.
UserShopData ShopOf(const Player& player) {
    auto row = player.Database().First("SELECT data FROM shop_user WHERE player = ?", player.Id);
    UserShopData shop = row ? row->Record<UserShopData>(0) : UserShopData();
    shop.BackendPlayerID = player.Id;
    shop.GlobalSkinID = shop.CurrentSkinID = OfferedSkin(player.Home());
    return shop;
}

// Writes the whole state over the old one. Of two copies loaded side by side, the one saved last
// wins, so do not keep one across a call that saves its own.
void SaveShop(const Player& player, const UserShopData& shop) {
    player.Database().Run("INSERT OR REPLACE INTO shop_user VALUES (?, ?)", player.Id, engine::Json::Serialize(shop));
}

// Every seventh is one that only the shop has.
int OfferedSkin(const World& world) {
    const auto& config = world.Config();
    // Numbers the periods from time 0. With a duration of 100, a time of 1450 falls in period 14,
    // which divides by 7 and is exclusive; 1550 falls in period 15 and is not.
    int64_t period = world.Now() / std::max(config.Shop.SkinOfferDuration, 1);
    bool isExclusive = period % 7 == 0;
    std::vector<int> skins;
    for (const auto& [id, skin] : config.Skins.SkinsData) {
        bool fits = isExclusive ? skin->Rarity == SkinRarity::ShopExclusive && Rules::IsBallSkin(id)
                                : skin->Rarity != SkinRarity::ShopExclusive;
        bool isFromTheStart = id == config.Skins.DefaultTorvekSkinID || id == config.Skins.DefaultLunsaSkinID;
        if (fits && !isFromTheStart && IsInSeason(world, skin->Celebration)) skins.push_back(id);
    }
    // The draw uses only the world and the period, so repeated calls agree as long as the same
    // skins fit. That is how BuySkin finds the skin that was shown. 0 means that none fits.
    return skins.empty() ? 0 : skins[size_t(world.Rotation("skin", period).Next(int(skins.size())))];
}

// Opens the offers that belong to exactly the player's present level, so it has to be called at
// each level he reaches, once the record holds it. Returns the one-time good it opened, or null.
const Good* OpenOffersOfLevel(Player& player) {
    UserShopData shop = ShopOf(player);
    const Good* once = nullptr;
    for (const Good& good : player.Content().Goods) {
        if (good.MinimumLevel != player.Record.Level) continue;
        if (good.When == Availability::Offered) OpenOffer(shop, good, player.Now());
        // A player at level 5 with 3 noted gets the one-time offer, and 5 is noted. A second such
        // good of level 5, or another call, then finds 5 >= 5 and opens nothing. Goods that are
        // Offered have no such mark and open again with each call.
        if (good.When != Availability::Once || shop.OneTimeOfferShown >= good.MinimumLevel) continue;
        OpenOffer(shop, good, player.Now());
        shop.OneTimeOfferShown = good.MinimumLevel;
        once = &good;
    }
    SaveShop(player, shop);
    return once;
}

void SettleShop(Player& player) {
    // Runs whenever the player is loaded for a request, so it returns at once until something is
    // due.
    if (player.Now() < player.Notes.NextShopChange) return;
    UserShopData shop = ShopOf(player);
    const auto& config = player.Config().Shop;
    int64_t equipment = PeriodStart(player.Now(), config.EquipmentOfferDuration),
            skin = PeriodStart(player.Now(), config.SkinOfferDuration);
    // Compares for difference, not for later, so a clock that was put back renews the stock too.
    // Within a period the stock is left alone, and what he has bought stays counted.
    if (shop.LastEquipmentUserRefreshTime != equipment) {
        shop.LastEquipmentUserRefreshTime = equipment;
        RenewEquipment(player, shop);
    }
    shop.LastSkinUserRefreshTime = skin;
    int64_t month = StartOfMonth(player.Home());
    for (const Good& good : player.Content().Goods) {
        // With a Duration of 3 days the offer opens only from the 1st to the end of the 3rd;
        // whoever first comes on the 5th gets none that month.
        if (good.When != Availability::Monthly || player.Now() >= month + good.Item.Duration) continue;
        // The shortest month has 28 days, so an offer from 1 February does not hold up the one of
        // 1 March, while a second one in the same month is held back.
        const auto* offer = shop.SpecialOffers.Find(good.Item.Name);
        // At most one in 27 days: a clock that is put back and forth makes no more months.
        if (!offer || (*offer)->StartTime + 27 * Day <= month) OpenOffer(shop, good, month);
    }
    SaveShop(player, shop);
    // The end of the day is among these because months begin with a day. The time goes into the
    // player's notes and not into the shop's row, so the caller has to save the player as well.
    player.Notes.NextShopChange =
        std::min({equipment + config.EquipmentOfferDuration, skin + config.SkinOfferDuration, EndOfDay(player.Home())});
}

// The server tests the condition before it runs any of these events, and answers malformed
// attributes with the code beside the name. Both names for buying a skin lead to the same handler.
const Feature ShopEvents = {[](const Data::GameConfiguration& config) { return config.Shop.IsActive; },
                            {
                                {"Shop_ListAvailableItems", FailureCodes::Shop_FailedToGetUserData, ListItems},
                                {"Shop_GetUserData", FailureCodes::Shop_FailedToGetUserData, GetUserData, false},
                                {"Shop_BuyGood", FailureCodes::Shop_MissingReference, BuyGood},
                                {"Shop_ConsumeGoods", FailureCodes::Shop_FailedToUpdate, ConsumeGoods},
                                {"Shop_BuyEquipment", FailureCodes::Shop_MaxQuantityExceeded, BuyEquipment},
                                {"Shop_BuySkinFromShop", FailureCodes::Skin_DoesNotExist, BuySkin},
                                {"Shop_BuySkin", FailureCodes::Skin_DoesNotExist, BuySkin},
                            }};

}  // namespace host
