#pragma once
#include "backend/records/Equipment.h"

// How screens present the value of a stat.
enum class StatApplication { AdditivePercentage, Time, TotalPercentage };

// One item: the player's record of it joined with what the configuration says it is.
class Equipment {
public:
    using Record = ::Data::Shared<::Data::Equipment::EquipmentData>;
    using Definition = ::Data::Shared<::Data::EquipmentConfigData>;
    using StatValues = ::Data::OrderedMap<::Data::Equipment::Stats, float>;

    explicit Equipment(Record data);            // its definition must exist
    explicit Equipment(Definition configData);  // one that he does not own, at level 0
    Equipment(const Equipment& other) : Data(other.Data), _configData(other._configData) {}
    Equipment& operator=(const Equipment&) = default;

    static Definition FindDefinition(int id);  // none: unknown, or made for a later game

    Record Data;

    int Id() const { return Data->EquipmentID; }
    float Level() const { return Data->Level; }
    int Quantity() const { return Data->Quantity; }  // spare copies
    void SetQuantity(int quantity) { Data->Quantity = quantity; }
    bool Equipped() const { return Data->Equipped; }
    void SetEquipped(bool equipped) { Data->Equipped = equipped; }
    bool Seen() const { return Data->Seen; }
    void SetSeen(bool seen) { Data->Seen = seen; }
    int64_t TimeUnlocked() const { return Data->TimeUnlocked; }

    const ::Data::EquipmentConfigData& ConfigData() const { return *_configData; }
    ::Data::Equipment::StatCategory Category() const;  // Stat: the ball's; Powerup: the rider's
    ::Data::Equipment::RarityType Rarity() const { return _configData->Rarity; }
    ::Data::Equipment::Tier Tier() const { return _configData->Tier; }
    const std::vector<::Data::Equipment::Stats>& DataStats() const { return _configData->Stats; }
    const std::string& TextureName() const { return _configData->TextureName; }
    const std::string& VideoUrl() const { return _configData->VideoUrl; }
    std::string NameID() const;
    std::string Name() const;
    int MaxLevel() const;

    // ---- what it adds ----
    const StatValues& Stats() const;
    const StatValues& NextLevelStats() const;
    static float GetBaseModifier(::Data::Equipment::Tier tier, ::Data::Equipment::RarityType rarity, float progress);
    float GetStatModifier(float level) const;
    static float GetMaximumPossibleModifier();
    float GetSubstatValue(::Data::Equipment::Stats substat, float modifier) const;
    StatApplication GetStatApplicationType(::Data::Equipment::Stats stat) const;
    void IncrementLevel();

    bool Equals(const Equipment& other) const { return Id() == other.Id(); }
    bool Equals(const ::Data::Equipment::EquipmentData& other) const { return Id() == other.EquipmentID; }
    bool Equals(const ::Data::EquipmentConfigData& other) const { return Id() == other.ID; }
    size_t GetHashCode() const { return std::hash<int>()(Id()); }

private:
    mutable std::optional<StatValues> _statValues, _nextLevelStats;  // computed when first asked for
    Definition _configData;
};
