/*
 * Compares the shop state the player last saw with the current one to decide which sections
 * deserve a notification. The functions keep no state; they differ in how they treat a missing
 * earlier state.
 */
#include "screens/store/shop/ShopNews.h"

namespace ShopNews {

namespace {
// A list that has only become shorter is no news.
template <class Id>
bool BringsNews(const std::vector<Id>& last, const std::vector<Id>& current) {
    // From {1, 2} to {1, 3} is news, to {1} is not. Order counts too, so {2, 1} is news.
    return current.size() >= last.size() && current != last;
}
}  // namespace

bool HasNewOffers(const std::optional<State>& last, const State& current) {
    if (!current.OfferIds || current.OfferIds->empty()) return false;
    // Without an earlier list, any offer is new.
    return !last || !last->OfferIds || BringsNews(*last->OfferIds, *current.OfferIds);
}

bool HasNewEquipment(const std::optional<State>& last, const State& current) {
    // Unlike offers, equipment needs an earlier list to compare with.
    return last && last->EquipmentIds && current.EquipmentIds && BringsNews(*last->EquipmentIds, *current.EquipmentIds);
}

bool HasWeekendBegun(const std::optional<State>& last, const State& current) {
    return current.Weekend && !(last && last->Weekend);
}

}  // namespace ShopNews
