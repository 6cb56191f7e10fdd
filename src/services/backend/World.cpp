#include "services/backend/World.h"

#include <algorithm>

using namespace engine;

namespace host {

uint64_t HashOf(std::string_view text) {  // FNV-1a
    uint64_t hash = 14695981039346656037u;
    for (unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
    return hash;
}

World::World(const std::string& file, std::shared_ptr<const host::Content> content, int64_t ahead)
    : Database(file), _content(std::move(content)), _ahead(ahead) {
    int64_t salt = Remembered("salt");
    if (salt == 0) Remember("salt", salt = Random::RangeInclusive(1, INT32_MAX));
    _salt = uint64_t(salt);
    _now = Remembered("time");
}

DateTime::Parts World::Date() const {
    return DateTime{DateTime::EpochTicks + _now * DateTime::TicksPerMillisecond, DateKind::Utc}.Split();
}

void World::TakeTime() {
    DateTime date = Clock::Utc();
    int64_t system = (date.Ticks - DateTime::EpochTicks) / DateTime::TicksPerMillisecond,
            remembered = Remembered("time");
    // A clock that was set back runs on from where it was.
    _ahead = std::max(_ahead, std::max(_now, remembered) - system);
    _now = system + _ahead;
    if (_now >= remembered + Minute) RememberTime();
}

SeededRandom World::Rotation(std::string_view what, int64_t period) const {
    return SeededRandom(HashOf(fmt::format("{}/{}/{}", _salt, what, period)));
}

void World::Tell(const std::string& player, std::string_view code, const JsonTree& data) {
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
