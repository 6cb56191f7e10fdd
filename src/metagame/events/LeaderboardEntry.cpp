/*
 * Turns a leaderboard row from the backend into the entry that the game shows, with defaults for
 * the optional numbers.
 */
#include "metagame/events/LeaderboardEntry.h"

#include "backend/request/EventRequests.h"
#include "metagame/Meta.h"

namespace {

// Another player's game wrote the text.
std::vector<Data::Equipment::EquipmentData> ReadLoadout(const std::string& text) {
    if (text.empty()) return {};
    try {
        return Json::Deserialize<std::vector<Data::Equipment::EquipmentData>>(text);
    } catch (const JsonError&) {
        // An unreadable loadout costs only the equipment; the entry keeps its name, rank and
        // score.
        return {};
    }
}

}  // namespace

std::optional<LeaderboardEntry> LeaderboardEntry::FromRow(const Backend::Request::Leaderboard::Row& row) {
    // Tests for presence, not for zero, so a rank or score of 0 passes.
    if (!row.Rank || !row.Score) return {};
    // The board holds scores as scaled numbers: with a compensator of 100, a stored 12345 becomes
    // 123.45.
    return LeaderboardEntry{.Username = row.UserName,
                            .UserId = row.UserId,
                            .Rank = *row.Rank,
                            .Score = double(*row.Score) / Meta::Config().Events.LeaderboardPrecisionCompensator,
                            .TorvekSkin = int(row.TorvekSkin.value_or(0)),
                            .LunsaSkin = int(row.LunsaSkin.value_or(0)),
                            .Level = int(row.Level.value_or(0)),
                            .Tag = int(row.Tag.value_or(0)),
                            .Loadout = ReadLoadout(row.Loadout)};
}
