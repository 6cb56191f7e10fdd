#pragma once
#include <memory>

#include "backend/records/GameConfiguration.h"
#include "backend/records/Level.h"
#include "backend/records/Rewards.h"
#include "backend/records/Shop.h"
#include "backend/records/Tuning.h"
#include "engine/data/Json.h"

namespace host {

// When the shop sells something.
enum class Availability {
    Always,
    Weekdays,
    Weekend,
    Offered,  // for its duration after the level-up to its level
    Monthly,  // for its duration from the first of each month on
    Once,     // shown at the level-up to its level and never again
};
struct Good {
    Data::Shop::ShopItemInfo Item;
    Availability When{};
    int MinimumLevel = 0;
};

// A player who comes with the game.
struct SeededPlayer {
    std::string Id, Name, FriendCode;
    int Level = 1;
    int TorvekSkin = 0, LunsaSkin = 0;
    int BallItem = 0, RiderItem = 0;  // 0: none
    double Skill = 1;                 // share of what players here usually reach
    double HoursAway = 0;             // since he was last seen, when the database is made
};

struct ListedLevel : Data::Level::LevelData {
    int Theme = 0;
    std::string EndPattern;  // a race needs one
    bool IsTutorial() const { return Theme == 10; }
    // He can start it from its card. Without an unlock level it has none.
    bool IsOpenAt(int playerLevel) const { return !IsTutorial() && UnlockLevel >= 1 && UnlockLevel <= playerLevel; }
};

// What the backend decides by. The configuration and the levels are those that come with the game.
struct Content {
    Data::GameConfiguration Configuration;
    engine::JsonTree LevelTree;  // with what only the game reads
    std::vector<ListedLevel> Levels;

    Data::OrderedMap<int, Data::LootBoxRewardData> Chests;  // by LootBoxRarity
    std::vector<Data::User::RewardBundle> Brackets;
    std::vector<Good> Goods;
    Data::ObjectiveExportConfig Objectives;
    std::vector<SeededPlayer> Players;

    static std::shared_ptr<const Content> Shipped();  // throws when something is missing or unreadable
    std::vector<std::string> Faults() const;          // what does not fit together, one sentence for each

    const ListedLevel* FindLevel(const std::string& id) const;
    const Good* FindGood(const std::string& shortCode) const;
    const Data::EquipmentConfigData* FindItem(int id) const;
    const Data::SkinConfigData* FindSkin(int id) const;
    // What a rank in an event brings.
    const Data::User::RewardBundle* FindBracket(Data::User::RewardType type, int rank, int players) const;
};

}  // namespace host
