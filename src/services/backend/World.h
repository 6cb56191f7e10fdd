#pragma once
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "services/backend/Content.h"
#include "services/backend/Store.h"

namespace host {

// What all players share: the database, the content, the time, and word from one to another.
class World {
public:
    // `ahead` moves the clock into the future, in milliseconds.
    World(const std::string& file, std::shared_ptr<const Content> content, int64_t ahead);

    Store Database;

    const host::Content& Content() const { return *_content; }
    const Data::GameConfiguration& Config() const { return _content->Configuration; }

    // Milliseconds since 1970, the same throughout a request and never before an earlier one.
    int64_t Now() const { return _time.Now; }
    // What the computer's clock says: seasons, months and weekends are those of the player's calendar, however far
    // a clock that was once wrong has moved the backend's time.
    int64_t Calendar() const { return _time.Reading; }
    engine::DateTime::Parts Date() const;  // of the calendar, in UTC
    void TakeTime();                       // outside of any transaction: a refused request must not take it back
    void RememberTime();                   // for the next start; also happens by itself once a minute

    // The same draws for everybody as long as the period lasts: events, offers of the shop.
    engine::SeededRandom Rotation(std::string_view what, int64_t period) const;

    // Reaches the player after the running request, wherever he is signed in; otherwise it is dropped.
    void Tell(const std::string& player, std::string_view code,
              const engine::JsonTree& data = engine::JsonTree::object());

    // Small values of the whole backend.
    int64_t Remembered(std::string_view name, int64_t otherwise = 0);
    void Remember(std::string_view name, int64_t value);

private:
    struct Moment {
        int64_t Now = 0;      // the backend's
        int64_t Reading = 0;  // of the computer's clock then
    };
    Moment RememberedTime();
    int64_t TimePassed(int64_t fromReading, int64_t toReading);

    std::shared_ptr<const host::Content> _content;
    int64_t _ahead;
    Moment _time;
    uint64_t _salt = 0;
};

constexpr size_t LongestId = 64;
constexpr int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int64_t Slack = Second;  // the game counts whole seconds, so it may ask that much too early

// A number that depends on the text alone, on every computer.
uint64_t HashOf(std::string_view text);

}  // namespace host
