/*
 * Keeps what outlasts a single request: the salt, the time and small numbers in the meta table,
 * and messages for players. The constructor restores the time, and from then on only TakeTime
 * moves it, adding the time passed since the last reading. Draws are not stored but computed anew
 * from the salt.
 */
#include "services/backend/World.h"

#include <algorithm>

using namespace engine;

namespace host {

uint64_t HashOf(std::string_view text) {  // FNV-1a
    // The product wraps at 64 bits by design. Another hash would change every draw made through
    // Rotation.
    uint64_t hash = 14695981039346656037u;
    for (unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
    return hash;
}

World::World(const std::string& file, std::shared_ptr<const host::Content> content, int64_t ahead)
    : Database(file), _content(std::move(content)), _ahead(ahead) {
    // 0 means that no salt is stored yet, so the draw starts at 1. It is made once for each
    // database.
    int64_t salt = Remembered("salt");
    if (salt == 0) Remember("salt", salt = Random::RangeInclusive(1, INT32_MAX));
    _salt = uint64_t(salt);
    _time = RememberedTime();
}

DateTime::Parts World::Date() const {
    return DateTime{DateTime::EpochTicks + Calendar() * DateTime::TicksPerMillisecond, DateKind::Utc}.Split();
}

// ---- time ----

void World::TakeTime() {
    int64_t reading = (Clock::Utc().Ticks - DateTime::EpochTicks) / DateTime::TicksPerMillisecond + _ahead;
    Moment remembered = RememberedTime();
    if (remembered.Now > _time.Now) _time = remembered;  // by another window
    bool wasSetBack = reading < _time.Reading;
    _time = {_time.Now + TimePassed(_time.Reading, reading), reading};
    // A clock set back is saved at once, since its row in clock_set_back is already written;
    // otherwise a minute's progress is needed.
    if (wasSetBack || _time.Now >= remembered.Now + Minute) RememberTime();
}

// The backend's time runs on from where it was when the computer's clock is set back. When that clock later
// returns past the place that it was set back from, the way there was no time: it has been counted once.
int64_t World::TimePassed(int64_t fromReading, int64_t toReading) {
    if (toReading < fromReading) {
        Database.Run("INSERT OR IGNORE INTO clock_set_back VALUES (?)", fromReading);
        return 0;
    }
    int64_t returnedTo =
        Database.First("SELECT MAX(reading) FROM clock_set_back WHERE reading <= ?", toReading)->Integer(0);
    // With 5000 noted as a place set back from, a step from 3000 to 6000 counts 1000, and one from
    // 5200 to 6000 counts 800.
    return toReading - std::max(fromReading, returnedTo);
}

World::Moment World::RememberedTime() {
    // In a new database both are 0, so the first TakeTime counts everything since 1970 and Now
    // starts equal to the reading.
    int64_t now = Remembered("time");
    return {now, Remembered("reading", now)};
}

void World::RememberTime() {
    Database.Run("INSERT OR REPLACE INTO meta VALUES ('time', ?), ('reading', ?)", _time.Now, _time.Reading);
}

// ---- for all players ----

SeededRandom World::Rotation(std::string_view what, int64_t period) const {
    return SeededRandom(HashOf(fmt::format("{}/{}/{}", _salt, what, period)));
}

void World::Tell(const std::string& player, std::string_view code, const JsonTree& data) {
    // The SELECT gives no row for an unknown player or an empty login, and then nothing is
    // inserted.
    Database.Run("INSERT INTO message (player, code, data) SELECT id, ?2, ?3 FROM player WHERE id = ?1 AND login <> ''",
                 player, code, Json::Write(data));
}

int64_t World::Remembered(std::string_view name, int64_t otherwise) {
    auto row = Database.First("SELECT value FROM meta WHERE name = ?", name);
    return row ? row->Integer(0) : otherwise;
}
void World::Remember(std::string_view name, int64_t value) {
    Database.Run("INSERT INTO meta VALUES (?, ?) ON CONFLICT DO UPDATE SET value = excluded.value", name, value);
}

}  // namespace host
