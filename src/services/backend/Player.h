#pragma once
#include "backend/records/User.h"
#include "services/backend/World.h"

namespace host {

// What the backend remembers of a player that no client reads.
struct PlayerNotes {
    int64_t NextDraws = 0;  // seed of his next random draws
    int MissionsMade = 0;
    bool ClaimedFreeRez = false;
    int64_t LastBoxVideo = 0, LastFanChest = 0, LastFanChestVideo = 0;
    int RunVideosToday = 0, LastRunVideoDay = 0;    // for more Ruvizaz
    int ChallengesToday = 0, LastChallengeDay = 0;  // sent
    int LastSeededChallengeDay = 0;                 // received
    int64_t NextShopChange = 0;
    Data::OrderedMap<std::string, int> Misses;  // of rare draws, in a row
};

// A player while one of his requests is answered. What is changed here is written at the end of it.
class Player {
public:
    // None when there is no such player.
    static std::optional<Player> Load(World& world, const std::string& id);
    // With everything that a new player has.
    static Player Create(World& world, const std::string& id);
    void Save();

    std::string Id;
    Data::User::Server Record;  // the client has a copy of it
    PlayerNotes Notes;

    World& Home() const { return *_world; }
    Store& Database() const { return _world->Database; }
    const host::Content& Content() const { return _world->Content(); }
    const Data::GameConfiguration& Config() const { return _world->Config(); }
    int64_t Now() const { return _world->Now(); }
    int Today() const { return int(_world->Now() / Day); }  // days since 1970
    void Tell(std::string_view code, const engine::JsonTree& data = engine::JsonTree::object()) {
        _world->Tell(Id, code, data);
    }

    // ---- purse ----
    void Earn(int64_t ruvizaz, int64_t rez = 0);
    bool PayRuvizaz(int64_t price);  // false, and nothing paid, when there are too few
    bool PayRez(int64_t price);
    int64_t Paid() const { return _paid; }  // with this request, of both
    void GainExperience(int amount, std::string_view reason);

    // ---- what he owns ----
    Data::Skins::SkinData Skin(int id) const;  // without copies when he has none
    bool HasAtMaximum(const Data::EquipmentConfigData& item) const;
    // Each place is empty or has an item of his that belongs there.
    bool CanWear(const Data::Equipment::EquipmentLoadout& loadout) const;

    // ---- what he does ----
    void Count(Data::Statistic::Stat statistic, double amount = 1);
    // Progress of the objectives of this kind.
    void Advance(Data::ObjectiveType kind, int amount = 1);

    engine::SeededRandom& Draws();

private:
    explicit Player(World& world) : _world(&world) {}

    World* _world;
    std::string _stored;  // how the database has him
    std::optional<engine::SeededRandom> _draws;
    int64_t _paid = 0;
};

// Marks whether the statistic's achievement has a reward waiting; true when it has just become so.
bool RefreshAchievement(Player& player, Data::Statistic::Stat statistic);

}  // namespace host
