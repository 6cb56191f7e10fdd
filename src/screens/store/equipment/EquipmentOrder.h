#pragma once
#include <compare>
#include <string>
#include <vector>

class Equipment;

enum class SortBy { Alphabetical, Level, Quantity, Rarity, Recent, Tier, Seen };

// One of the orders in which the inventory can list items.
struct SortConfig {
    SortBy PrimaryCriteria = SortBy::Alphabetical;
    std::vector<SortBy> SecondaryCriteria;  // break ties, one after the other
    std::string TitleTranslationID;

    std::weak_ordering Compare(const Equipment& a, const Equipment& b) const;  // ascending
};
