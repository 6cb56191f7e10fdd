/*
 * Lists the enumerators and fields of the equipment records for the registry macros. An owned item
 * and a loadout pair each field with a Key, while the configuration record lists bare member
 * names. A Key can differ from its member, as "base" does from StatID, so renaming a member is no
 * reason to change its Key.
 */
#include "backend/records/Equipment.h"

#include "engine/core/Registry.h"

using namespace Data;
using namespace Data::Equipment;

// Stats stand in header order, where each place is also an index into a run's tuning vector:
// Acceleration is 0, SweatNovaChanceFactor 30.
ENUMERATION(CelebrationType, None, Halloween, Christmas, Valentines)
ENUMERATION(RarityType, Common, Rare, Epic)
ENUMERATION(Tier, Tier1, Tier2, Tier3, Tier4)
ENUMERATION(StatCategory, Stat, Powerup, Substat)
ENUMERATION(Data::Equipment::Stats, Acceleration, MaxSpeed, LateralCompensation, MaxLifetimeFactor, LunsaSpeedFactor,
            FireDamageFactor, SpikeDamageFactor, ExplosionDamageFactor, ToxicDamageFactor, SlowCloudFactor,
            StickySurfaceFactor, ElectricityStunFactor, CheckpointLifetimeBonusFactor, MagnetRangeFactor,
            MagnetTimeFactor, TimeOrbMultiplierTimeFactor, TimeOrbMultiplierPowerFactor, MagnetChanceFactor,
            TimeOrbMultiplierChanceFactor, TimeOrbBreakableFactor, ExpFactor, RuvizazFactor, GhostPowerFactor,
            GhostTimeFactor, GhostChanceFactor, SharperTurns, ResistDamage, ResistSlows, SweatNovaRangeFactor,
            SweatNovaTimeFactor, SweatNovaChanceFactor)

RECORD(EquipmentData, void, (EquipmentID, Key("id")), (Level, Key("level")), (Quantity, Key("quantity")),
       (Equipped, Key("equipped")), (Seen, Key("seen")), (TimeUnlocked, Key("timeUnlocked")))
RECORD(EquipmentLoadout, void, (StatID, Key("base")), (PowerUpID, Key("powerUp")))
RECORD(EquipmentConfigData, void, ID, Version, Tier, Rarity, Stats, TextureName, VideoUrl)
