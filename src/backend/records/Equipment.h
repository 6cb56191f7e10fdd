#pragma once
#include "backend/records/Records.h"

namespace Data::Equipment {

enum class RarityType { Common, Rare, Epic };
enum class Tier { Tier1, Tier2, Tier3, Tier4 };
enum class StatCategory { Stat, Powerup, Substat };

// What an item can improve; also the place of each value in a run's tuning vector.
enum class Stats {
    Acceleration,
    MaxSpeed,
    LateralCompensation,
    MaxLifetimeFactor,
    LunsaSpeedFactor,
    FireDamageFactor,
    SpikeDamageFactor,
    ExplosionDamageFactor,
    ToxicDamageFactor,
    SlowCloudFactor,
    StickySurfaceFactor,
    ElectricityStunFactor,
    CheckpointLifetimeBonusFactor,
    MagnetRangeFactor,
    MagnetTimeFactor,
    TimeOrbMultiplierTimeFactor,
    TimeOrbMultiplierPowerFactor,
    MagnetChanceFactor,
    TimeOrbMultiplierChanceFactor,
    TimeOrbBreakableFactor,
    ExpFactor,
    RuvizazFactor,
    GhostPowerFactor,
    GhostTimeFactor,
    GhostChanceFactor,
    SharperTurns,
    ResistDamage,
    ResistSlows,
    SweatNovaRangeFactor,
    SweatNovaTimeFactor,
    SweatNovaChanceFactor,
};
constexpr int StatsCount = 31;

// One owned item.
struct EquipmentData {
    int EquipmentID = 0;
    float Level = 0;
    int Quantity = 0;  // copies owned
    bool Equipped = false;
    bool Seen = false;
    int64_t TimeUnlocked = 0;
};

// What is worn in a run: one item of the ball, one of the rider; 0 for none.
struct EquipmentLoadout {
    int StatID = 0;
    int PowerUpID = 0;
};

}  // namespace Data::Equipment

namespace Data {

// What an item is.
struct EquipmentConfigData {
    int ID = 0;
    int Version = 0;
    Equipment::Tier Tier{};
    Equipment::RarityType Rarity{};
    std::vector<Equipment::Stats> Stats;
    std::string TextureName;
    std::string VideoUrl;
};

}  // namespace Data
