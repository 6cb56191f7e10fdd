/*
 * Checks whether the loaded tables fit together and describes each mismatch in a sentence.
 * Content::Faults() starts from the faults of the configuration itself, then runs five groups of
 * checks that append to the same list, so one fault does not hide the next. During static
 * initialization a check is also registered that loads the shipped content and reports its faults,
 * or the exception that kept it from loading. Nothing here changes the content.
 */
#include <algorithm>
#include <set>

#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"
#include "metagame/rules/ConfigurationCheck.h"
#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/PriceRules.h"
#include "services/backend/Content.h"

using Data::CelebrationType;
using Data::User::RewardType;

namespace host {

namespace {

// Is itself the list of faults: Unless adds its sentence when the condition does not hold. It
// keeps only a reference to the content and must not outlive it.
struct Checks : Rules::FaultList {
    const Content& All;
    explicit Checks(const Content& content) : FaultList(Rules::FaultsOf(content.Configuration)), All(content) {}

    void Levels() {
        std::set<std::string> ids;
        std::set<CelebrationType> withEvents;
        for (const ListedLevel& level : All.Levels) {
            // The insertion fails for a GUID seen before, so of two levels that share one the
            // second is reported. FindLevel would never reach that one.
            Unless(!level.GUID.empty() && ids.insert(level.GUID).second, "level {} has no GUID of its own", level.Name);
            if (level.UseForEvent) withEvents.insert(level.Celebration);
        }
        // Exactly three: a fourth level with the tutorial theme is a fault as well.
        Unless(std::ranges::count_if(All.Levels, &ListedLevel::IsTutorial) == 3,
               "the lessons need three tutorial levels");
        Unless(std::ranges::any_of(All.Levels, [](const ListedLevel& level) { return level.IsOpenAt(1); }),
               "no level is open to a new player");
        // None is in the list too, because events outside the seasons also need a level.
        for (CelebrationType season : {CelebrationType::None, CelebrationType::Halloween, CelebrationType::Christmas,
                                       CelebrationType::Valentines})
            Unless(withEvents.contains(season), "no level for the events of season {}", int(season));
    }

    void Goods() {
        double rezForRuvizaz = 0, ruvizazForRez = 0;  // at the best price
        for (const Good& good : All.Goods) {
            const Data::Shop::ShopItemInfo& item = good.Item;
            // FindGood returns the first good with a code, so comparing addresses exposes a later
            // duplicate. This works only because the loop goes by reference; a copy would never
            // have the same address.
            Unless(item.Name == item.ShortCode && All.FindGood(item.ShortCode) == &good,
                   "{}: name and code must be one, and nobody else's", item.ShortCode);
            Unless(item.Tags == "rez" || item.Tags == "chest" || item.Tags == "ruvizaz" || item.Tags == "special",
                   "{} has no place in the shop", item.ShortCode);
            bool isForRez = item.CurrencyCode == "REZ";
            Unless(isForRez ? item.RezCost > 0 : item.CurrencyCode == "RUVIZAZ" && item.RuvizazCost > 0,
                   "{} has no price", item.ShortCode);
            // Both rates are kept at their best over all goods. A price of 0, reported above, does
            // no harm to the loop: the division is one of doubles and gives infinity or NaN, and
            // std::max keeps the old value against NaN.
            if (isForRez)
                ruvizazForRez = std::max(ruvizazForRez, item.RuvizazAwarded / double(item.RezCost));
            else
                rezForRuvizaz =
                    std::max(rezForRuvizaz, Rules::FirstRezPackFactor * item.RezAwarded / double(item.RuvizazCost));
            bool isOffer = good.When == Availability::Offered || good.When == Availability::Monthly;
            Unless(!isOffer || item.Duration > 0, "{} ends before it begins", item.ShortCode);
            for (const auto& pack : item.EquipmentAwarded)
                Unless(All.FindItem(pack.Id), "{} holds an unknown item {}", item.ShortCode, pack.Id);
        }
        // The product is what one Rez becomes after a round trip. If 10 Rez buy 1000 Ruvizaz (100
        // each) and 4000 Ruvizaz buy 20 Rez (0.005 each), it is 0.5 and half is lost; from 1 on
        // the trip could be repeated without loss.
        Unless(rezForRuvizaz * ruvizazForRez < 1, "buying and selling Rez makes rich");
    }

    void Chests() {
        using enum Data::LootBoxRarity;
        for (int rarity = 0; rarity <= int(EquipmentShop); ++rarity) {
            const auto* chest = All.Chests.Find(rarity);
            // Kinds up to Crystal also need a Distance, those after it only their entry.
            Unless(chest && (rarity > int(Crystal) || chest->Distance > 0),
                   "chests of kind {} have no chances or no place in levels", rarity);
        }
    }

    void Rewards() {
        // With 200 players one rank is 0.5 % of the board, which is how finely gaps between the
        // brackets are looked for.
        constexpr int players = 200;
        for (RewardType type : {RewardType::DailyEventRank, RewardType::WeeklyEventRank,
                                RewardType::CelebrationDailyEventRank, RewardType::CelebrationWeeklyEventRank})
            for (int rank = 1; rank <= players; ++rank)
                Unless(All.FindBracket(type, rank, players), "rank {} of {} brings nothing in events of kind {}", rank,
                       players, int(type));
        const Data::ObjectiveExportConfig& drawn = All.Objectives;
        for (const std::vector<int>* ids :
             {&drawn.StartingIds, &drawn.RegularIds, &drawn.UserRefreshableIds, &drawn.AdRefreshableIds}) {
            Unless(!ids->empty(), "a list of objectives is empty");
            for (int id : *ids) Unless(All.Configuration.Objectives.ObjectivesData.contains(id), "no objective {}", id);
        }
    }

    void Players() {
        // 0 means nothing worn and passes. Other ids must exist and lie on the right side of
        // FirstRiderItem: below it for the ball, from it on for the rider.
        auto isWorn = [&](int item, bool isRider) {
            return item == 0 || (All.FindItem(item) && (item >= Rules::FirstRiderItem) == isRider);
        };
        for (const SeededPlayer& player : All.Players) {
            // The character is taken as unsigned because std::isalnum is undefined for negative
            // values.
            Unless(std::ranges::all_of(player.Name, [](unsigned char c) { return std::isalnum(c); }),
                   "{}: letters and digits only", player.Name);
            Unless(player.FriendCode.size() == 8, "{}: a friend code has 8 signs", player.Name);
            Unless(All.FindSkin(player.TorvekSkin) && All.FindSkin(player.LunsaSkin), "{} wears an unknown skin",
                   player.Name);
            Unless(isWorn(player.BallItem, false) && isWorn(player.RiderItem, true), "{} wears an unknown item",
                   player.Name);
        }
        const auto& opensAt = All.Configuration.Events;
        auto canEnter = [&](const SeededPlayer& player) { return player.Level >= opensAt.UnlockLevels.Weekly1; };
        // The seeded players whose level admits them to the weekly event, plus one for the player
        // himself: 30 of them make a field of 31.
        const int field = int(std::ranges::count_if(All.Players, canEnter)) + 1;
        for (const Data::User::RewardBundle& bracket : All.Brackets) {
            // A bracket can be hidden by an earlier one or be too narrow for so small a field.
            // Among 31 players one rank is about 3.2 %, so a bracket of 1 % may fall between two
            // ranks.
            bool isReached = false;
            for (int rank = 1; rank <= field; ++rank)
                isReached |= All.FindBracket(bracket.Type, rank, field) == &bracket;
            Unless(isReached, "no rank among {} players is in the bracket up to {} %", field, bracket.ToPercentileRank);
        }
        for (const std::string& guest : All.Configuration.Leaderboard.GuestLBPlayerIDs)
            Unless(std::ranges::count(All.Players, guest, &SeededPlayer::Id) == 1,
                   "{} stands on every board, but does not come with the game", guest);
    }
};

// The constant exists only so that its initializer runs and hands over the check; its value means
// nothing.
const bool isAdded = [] {
    engine::ContentCheck::Add([] {
        if (!engine::Resources::Exists(typeid(engine::TextAsset), "GameConfiguration"))
            return;  // the content of a test
        auto report = [](const std::string& fault) {
            engine::ContentProblem::Report({"what the backend decides by", "", fault});
        };
        try {
            // Faults() returns a list of its own, so the loop does not depend on the temporary
            // Content staying alive.
            for (const std::string& fault : Content::Shipped()->Faults()) report(fault);
        } catch (const std::exception& error) {
            report(error.what());
        }
    });
    return true;
}();

}  // namespace

std::vector<std::string> Content::Faults() const {
    Checks checks(*this);
    checks.Levels();
    checks.Goods();
    checks.Chests();
    checks.Rewards();
    checks.Players();
    // Only the sentences are handed back, not the reference to this content.
    return checks;
}

}  // namespace host
