#pragma once
#include "backend/records/Social.h"
#include "backend/request/Contract.h"
#include "services/backend/Player.h"

namespace host {

// The rankings: one for each level and one for each event. Distances count upwards, times downwards; of
// equal scores the earlier one is better.
std::string EventBoard(const Data::Event::EventData& event);

struct Standing {
    std::string Player, Name;
    int Rank = 0;
    int64_t Score = 0;  // as stored: units or seconds times the configured factor
    int TorvekSkin = 0, LunsaSkin = 0, Level = 0, Tag = 0;
    std::string Loadout = "[]";  // the items worn, as JSON text
};
std::vector<Standing> StandingsOf(World& world, const std::string& code);  // the best first
std::optional<int> CountPlayersOn(World& world, const std::string& code);  // none: no level or event has this board

// One row for each player, replaced only by a better one, which he then hears of.
void EnterBoard(Player& player, const std::string& code, double score,
                const std::vector<Data::Equipment::EquipmentData>& worn);
// True when it was better than what was there.
bool PutOnBoard(World& world, const std::string& code, const Standing& standing, int64_t reached);
int64_t StoredScore(const World& world, double score);

// The two questions of leaderboard requests, with the whole reply.
engine::JsonTree QueryBoard(World& world, const std::string& player, const engine::JsonTree& question);
engine::JsonTree QueryEntries(World& world, const std::string& player, const engine::JsonTree& question);

}  // namespace host
