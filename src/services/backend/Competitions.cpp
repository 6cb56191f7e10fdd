/*
 * Keeps one daily and one weekly event going and answers questions about them and about the
 * seasons. SettleEvents drives it: it closes events whose time is over, which ranks and rewards
 * their players, and then makes the next ones through MakeEvent. An event is stored as JSON in the
 * event table, with type, state, start and end in columns of their own for the queries. The season
 * of the day decides which levels an event can use.
 */
#include "services/backend/Competitions.h"

#include <algorithm>

#include "backend/request/Contract.h"
#include "services/backend/Boards.h"
#include "services/backend/Events.h"
#include "services/backend/Rewards.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Settling.h"

using namespace engine;
using namespace Data::Event;
using Data::CelebrationType;

namespace host {

namespace {

// ---- seasons ----

const Data::Celebration::CelebrationData Seasons[] = {
    // in the order of the year
    {CelebrationType::Valentines, Backend::ClientVersion, {7, 2}, {17, 2}},
    {CelebrationType::Halloween, Backend::ClientVersion, {17, 10}, {3, 11}},
    {CelebrationType::Christmas, Backend::ClientVersion, {10, 12}, {8, 1}},
};

// Only for comparing: 17 October becomes 1017 and 8 January 108. Differences between these numbers
// are not counts of days.
int DayOfYear(const Data::Celebration::CelebrationDate& date) { return date.Month * 100 + date.Day; }
int DayOfYear(const World& world) {
    DateTime::Parts date = world.Date();
    return DayOfYear({date.Day, date.Month});
}

// From the first moment of the first day to the first moment of the last.
bool IsRunning(const Data::Celebration::CelebrationData& season, int day) {
    int start = DayOfYear(season.Start), end = DayOfYear(season.End);
    // A season whose end comes before its start runs over the new year. Christmas goes from 1210
    // to 108, so 1225 and 105 are within it, and 108 no longer is.
    return start < end ? day >= start && day < end : day >= start || day < end;
}

// None between seasons.
CelebrationType CelebrationNow(const World& world) {
    // NextCelebration also gives a season that is still to come, so it has to be checked whether
    // this one is running.
    auto season = NextCelebration(world);
    return world.Config().Celebration.IsActive && IsRunning(season, DayOfYear(world)) ? season.Celebration
                                                                                      : CelebrationType::None;
}

// ---- making events ----

int64_t StartOf(EventType type, int64_t now) {
    int64_t day = now / Day;
    // Goes back to the Monday of the week. Day 10 was a Sunday: (10 + 3) % 7 is 6, which leads to
    // day 4, the Monday before. A Monday itself gives 0 and stays.
    if (type == EventType::Weekly) day -= (day + 3) % 7;  // 1970 began on a Thursday, weeks do on Monday
    return day * Day;
}
int64_t LengthOf(EventType type) { return type == EventType::Daily ? Day : 7 * Day; }

// Every mutator that has a rule leads an event in its turn; some events go plain. The length shares no factor with
// the days of a week, so the turns wander through the weekdays.
const std::optional<Mutators> Turns[] = {
    Mutators::SuperCorners,
    Mutators::Windy,
    Mutators::RuvizazBonanza,
    Mutators::Haunted,
    Mutators::GrandMaster,
    Mutators::PlentifulPowerups,
    std::nullopt,
    Mutators::AntiGravity,
    Mutators::DestructionDerby,
    Mutators::PassGo,
    Mutators::SkillzOnly,
    Mutators::ShockingDevelopment,
    Mutators::MagneticPersonality,
    std::nullopt,
    Mutators::FatNFurious,
    Mutators::NiceNEasy,
    Mutators::InstaDeath,
    Mutators::QuickLearner,
    Mutators::PurifyingFire,
    Mutators::OutfitRandomizer,
    std::nullopt,
    Mutators::ReBoot,
};

// These exchange the level's patterns, so two of them would undo each other.
bool ChangesRoad(Mutators mutator) {
    using enum Mutators;
    return mutator == GrandMaster || mutator == NiceNEasy || mutator == DestructionDerby || mutator == Windy ||
           mutator == ShockingDevelopment || mutator == PurifyingFire;
}

// Now and then a second one joins the one whose turn it is.
std::vector<Mutators> DrawMutators(int64_t period, SeededRandom& draws) {
    // The period counts days for daily events and weeks for weekly ones. There are 22 turns, so
    // period 45 has the index 1, which is Windy. Adding or removing a turn changes whose turn it
    // is from then on.
    std::optional<Mutators> leader = Turns[size_t(period) % std::size(Turns)];
    if (!leader) return {};
    std::optional<Mutators> second = Turns[draws.Next(int(std::size(Turns)))];
    // The second must be a real one, differ from the leader, and not change the road if the leader
    // does. Windy can be joined by Haunted, but not by GrandMaster.
    bool fits = second && second != leader && !(ChangesRoad(*leader) && ChangesRoad(*second));
    if (fits && draws.Next(2)) return {*leader, *second};
    return {*leader};
}

// Builds the event of the present period without storing it. All choices come from one row of
// draws, so adding, removing or moving a draw changes the ones after it.
EventData MakeEvent(const World& world, EventType type) {
    int64_t start = StartOf(type, world.Now());
    const char* kind = type == EventType::Daily ? "Daily" : "Weekly";
    SeededRandom draws = world.Rotation(kind, start / Day);

    CelebrationType season = CelebrationNow(world);
    std::vector<const ListedLevel*> levels;
    // Between seasons this takes the levels that belong to none; during a season, only those of
    // that season.
    for (const ListedLevel& level : world.Content().Levels)
        if (level.UseForEvent && level.Celebration == season) levels.push_back(&level);
    // Without a level there is nothing to draw from, and the index below would be out of range.
    if (levels.empty()) throw std::runtime_error("no level for events");
    const ListedLevel& level = *levels[size_t(draws.Next(int(levels.size())))];

    EventData event;
    // Made of the kind and the first day, so the same period gives the same id each time.
    // SettleEvents relies on this to see that an event was already there.
    event.GUID = fmt::format("{}{}", kind, start / Day);
    event.Name = level.Name;
    event.Type = type;
    event.Celebration = season;
    // Only a level with an end pattern can become a race, and then by an even chance of the draw;
    // all others are timed.
    event.Mode = !level.EndPattern.empty() && draws.Next(2) ? Mode::Race : Mode::Timed;
    event.State = EventState::Current;
    event.StartDate = start, event.ExpireDate = start + LengthOf(type);
    event.LevelGUID = level.GUID;
    event.LevelSeed = draws.Next(INT32_MAX);
    // A draw of 12 makes a race of 12000 less the final straight; a draw of 3 makes a timed event
    // of 90.
    event.RaceTotal = event.Mode == Mode::Race ? 1000.f * float(draws.Next(10, 21)) - EventData::FinalStraight
                                               : 30.f * float(draws.Next(2, 5));
    const auto& unlock = world.Config().Events.UnlockLevels;
    event.UnlockPlayerLevel = type == EventType::Daily ? unlock.Daily1 : unlock.Weekly1;
    event.ClientVersion = world.Config().CurrentPatternVersion;
    // The start divided by the length rises by one from each event to the next of its type, so the
    // turns follow one another without gaps.
    event.Mutators = DrawMutators(start / LengthOf(type), draws);
    return event;
}

// For an event that exists, only state and data are replaced. Its start and end columns stay, so
// an end that was moved forward by a cheat is kept when the event is closed.
void Save(World& world, const EventData& event) {
    world.Database.Run(R"(INSERT INTO event (id, type, state, starts, ends, data) VALUES (?, ?, ?, ?, ?, ?)
        ON CONFLICT DO UPDATE SET state = excluded.state, data = excluded.data)",
                       event.GUID, int(event.Type), int(event.State), event.StartDate, event.ExpireDate,
                       Json::Serialize(event));
}

// Stores the event as Done before any reward is given. SettleEvents picks only Current ones, so it
// won't take this one up again, even if the rewarding stops halfway.
void Close(World& world, EventData event) {
    std::vector<Standing> standings = StandingsOf(world, EventBoard(event));
    event.State = EventState::Done;
    Save(world, event);
    for (const Standing& standing : standings) {
        // Seeded players get no reward, but they keep their ranks and count in the total that is
        // passed to RewardRank.
        if (IsSeeded(world, standing.Player)) continue;
        std::optional<Player> player = Player::Load(world, standing.Player);
        if (!player) continue;
        int& best = event.Type == EventType::Daily ? player->Record.BestDailyRank : player->Record.BestWeeklyRank;
        // Zero or less means no rank so far; otherwise the lower number is better, so 3 replaces 5
        // but 7 does not.
        if (best <= 0 || standing.Rank < best) best = standing.Rank;
        player->Save();
        RewardRank(*player, event, standing, int(standings.size()));
    }
}

std::vector<EventData> ReadEvents(const std::vector<Store::Row>& rows) {
    std::vector<EventData> events;
    for (const Store::Row& row : rows) events.push_back(row.Record<EventData>(0));
    return events;
}

// ---- events ----

Answer GetCurrentAndDone(Player& me, const Given&) { return Answer().With("data", EventsFor(me)); }
Answer GetCurrent(Player& me, const Given&) { return Answer().With("data", CurrentEvents(me.Home())); }

Answer CountPlayers(Player& me, const Given& given) {
    std::optional<int> players = CountPlayersOn(me.Home(), given.Text("leaderboardCode"));
    if (!players) return FailureCodes::LevelLeaderboard_FailedToFindEntry;
    return Answer().With("playerCount", *players);
}

// Only the end of a run writes scores.
Answer Refuse(Player&, const Given&) { return FailureCodes::BackendSdk_EventDisabled; }

Answer GetNextCelebration(Player& me, const Given&) {
    return Answer().With("celebrationData", NextCelebration(me.Home()));
}

}  // namespace

// ---- reading ----

Data::Celebration::CelebrationData NextCelebration(const World& world) {
    // A running season comes first, then the first one that starts later in the year. The second
    // loop needs the table in the order of the year: on 1 March, 301, it finds Halloween at 1017.
    int today = DayOfYear(world);
    for (const auto& season : Seasons)
        if (IsRunning(season, today)) return season;
    for (const auto& season : Seasons)
        if (DayOfYear(season.Start) > today) return season;
    // No season is running or still to start this year, so the next is the first of the coming
    // year.
    return Seasons[0];
}

// What belongs to no season fits at any time.
bool IsInSeason(const World& world, CelebrationType season) {
    return season == CelebrationType::None || season == CelebrationNow(world);
}

std::optional<EventData> FindEvent(World& world, const std::string& id) {
    auto row = world.Database.First("SELECT data FROM event WHERE id = ?", id);
    if (!row) return {};
    return row->Record<EventData>(0);
}

std::vector<EventData> CurrentEvents(World& world) {
    return ReadEvents(
        world.Database.Select("SELECT data FROM event WHERE state = ? ORDER BY type", int(EventState::Current)));
}

// Gives the current events, the last finished one of each type, and older ones for which the
// player still has a reward waiting, so that he can see what it is for.
std::vector<EventData> EventsFor(Player& player) {
    World& world = player.Home();
    std::vector<EventData> events = CurrentEvents(world);
    for (EventType type : {EventType::Daily, EventType::Weekly})
        for (EventData& event : ReadEvents(
                 world.Database.Select("SELECT data FROM event WHERE state = ? AND type = ? ORDER BY ends DESC LIMIT 1",
                                       int(EventState::Done), int(type))))
            events.push_back(std::move(event));
    for (const Data::User::RewardData& reward : WaitingRewardsOf(player)) {
        std::optional<EventData> event = FindEvent(world, reward.ReferenceID);
        // The reference may lead to no event, and the event may be in the list already as the last
        // finished one.
        if (event && !std::ranges::count(events, event->GUID, &EventData::GUID)) events.push_back(std::move(*event));
    }
    return events;
}

// Closing comes before making, so the ranks of the old event are settled when its successor is
// stored. It does nothing while events are switched off, and then running ones are not closed
// either.
void SettleEvents(World& world) {
    if (!world.Config().Events.IsActive) return;
    // Indexed by the number of the type, so Daily and Weekly have to be 0 and 1.
    bool isRunning[2] = {};
    for (const Store::Row& row :
         world.Database.Select("SELECT data, type, ends FROM event WHERE state = ?", int(EventState::Current))) {
        // The end itself no longer belongs to the event: at exactly that moment it is closed.
        if (world.Now() < row.Integer(2))
            isRunning[row.Integer(1)] = true;
        else
            Close(world, row.Record<EventData>(0));
    }
    for (EventType type : {EventType::Daily, EventType::Weekly}) {
        if (isRunning[int(type)]) continue;
        EventData event = MakeEvent(world, type);
        // An event ended early has the same id as the one made here. Saving it would set it back
        // to Current, so there is none of this type until the next period begins.
        if (!FindEvent(world, event.GUID)) Save(world, event);  // a developer may have ended it early
    }
}

const Feature CompetitionEvents = {
    [](const Data::GameConfiguration& config) { return config.Events.IsActive; },
    {
        {"Event_GetCurrentAndDone", FailureCodes::Unknown, GetCurrentAndDone},
        {"Event_GetCurrent", FailureCodes::Unknown, GetCurrent},
        {"Event_LeaderboardPlayerCount", FailureCodes::LevelLeaderboard_FailedToFindEntry, CountPlayers},
        {"Leaderboard_SetLevelScore", FailureCodes::BackendSdk_EventDisabled, Refuse},
        {"Leaderboard_SetRaceScore", FailureCodes::BackendSdk_EventDisabled, Refuse},
        {"Leaderboard_SetTimedScore", FailureCodes::BackendSdk_EventDisabled, Refuse},
    }};

const Feature CelebrationEvents = {[](const Data::GameConfiguration& config) { return config.Celebration.IsActive; },
                                   {
                                       {"Celebration_GetNext", FailureCodes::FeatureDisabled, GetNextCelebration},
                                   }};

}  // namespace host
