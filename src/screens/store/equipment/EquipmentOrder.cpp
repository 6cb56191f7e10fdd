/*
 * Compares two items by one criterion and goes on to the next ones while they are equal. The
 * result is ascending, and items equal in all listed criteria stay equivalent.
 */
#include "screens/store/equipment/EquipmentOrder.h"

#include "engine/data/TextFormat.h"
#include "metagame/equipment/Equipment.h"

ENUMERATION(SortBy, Alphabetical, Level, Quantity, Rarity, Recent, Tier, Seen)
RECORD(SortConfig, void, PrimaryCriteria, SecondaryCriteria, (TitleTranslationID, TextKey))

namespace {

std::weak_ordering CompareItemsBy(SortBy criterion, const Equipment& a, const Equipment& b) {
    switch (criterion) {
        case SortBy::Alphabetical: return engine::CompareTexts(a.Name(), b.Name()) <=> 0;
        // Levels are floating point, whose own <=> gives a partial order that does not convert to
        // this return type.
        case SortBy::Level: return std::weak_order(a.Level(), b.Level());
        case SortBy::Quantity: return a.Quantity() <=> b.Quantity();
        case SortBy::Rarity: return a.Rarity() <=> b.Rarity();
        case SortBy::Recent: return a.TimeUnlocked() <=> b.TimeUnlocked();
        case SortBy::Tier: return a.Tier() <=> b.Tier();
        // False sorts before true, so seen items come before unseen ones.
        case SortBy::Seen: return !a.Seen() <=> !b.Seen();
    }
    return std::weak_ordering::equivalent;
}

}  // namespace

std::weak_ordering SortConfig::Compare(const Equipment& a, const Equipment& b) const {
    std::weak_ordering order = CompareItemsBy(PrimaryCriteria, a, b);
    for (SortBy criterion : SecondaryCriteria)
        if (order == 0) order = CompareItemsBy(criterion, a, b);
    return order;
}
