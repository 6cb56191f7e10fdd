/*
 * Takes a run from its beginning to its end and pays for it. Begin checks level, items and
 * invitation, then stores a session with the worn items and the tuning; End measures the game's
 * report against that session, hands out what was earned and closes it. A player has one session,
 * which a new run replaces and which outlives its end so that BoostLastRun can add to it once.
 * Finished runs also go into a history, from which the usual speed and distance are read.
 */
#include <algorithm>
#include <cmath>

#include "engine/data/Digest.h"
#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/RunRules.h"
#include "services/backend/Boards.h"
#include "services/backend/Boxes.h"
#include "services/backend/Competitions.h"
#include "services/backend/Runs.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Social.h"
#include "services/backend/Tickets.h"

using Data::ObjectiveType;
using Data::Event::EventType;
using Data::Event::Mutators;
using Data::Level::CheckpointGrade;
using Data::Level::EndLevelData;
using Data::Level::StartLevelData;
using Data::Statistic::Stat;

namespace host {

// The run that a player has open, or the last one.
struct RunSession {
    std::string Id, Level, Event, Challenge;
    // Copies as they were at the start, so an upgrade during the run changes neither its tuning
    // nor what the board shows.
    std::vector<Data::Equipment::EquipmentData> Worn;
    std::vector<float> Values;  // the run's tuning
    bool IsOpen = true;
    bool OffersVideo = false;  // for more Ruvizaz, afterwards
};

}  // namespace host

// Names the fields that are written to the database and read back. One that is left out here would
// have its default again when the run ends.
RECORD(host::RunSession, void, Id, Level, Event, Challenge, Worn, Values, IsOpen, OffersVideo)

namespace host {

namespace {

constexpr int MostVideosADay = 10;
constexpr int KeptRuns = 500;
constexpr int64_t LongestRun = Day;  // which keeps distances and scores within an int
constexpr int MostOfAKind = 10'000;  // things met in a run

// Empty for a player who has not begun a run yet. A closed session is still found, so callers have
// to look at `IsOpen`.
std::optional<RunSession> SessionOf(const Player& player) {
    auto row = player.Database().First("SELECT data FROM session WHERE player = ?", player.Id);
    if (!row) return {};
    return row->Record<RunSession>(0);
}

void Save(const Player& player, const RunSession& session) {
    player.Database().Run("INSERT OR REPLACE INTO session VALUES (?, ?, ?)", player.Id, session.Id,
                          engine::Json::Serialize(session));
}

// False without an event, so callers need not ask for one first.
bool HasMutator(const std::optional<Data::Event::EventData>& event, Mutators mutator) {
    return event && std::count(event->Mutators.begin(), event->Mutators.end(), mutator) > 0;
}

// ---- start ----

std::vector<float> TuningOf(const Player& me, const std::vector<Data::Equipment::EquipmentData>& items,
                            const std::optional<Data::Event::EventData>& event) {
    // Starts from the base values and adds the items, unless equipment is switched off or the
    // event allows none. Mutators come last because they work on the finished values.
    const auto& config = me.Config().Equipment;
    std::vector<Rules::WornItem> worn;
    if (config.IsActive && !HasMutator(event, Mutators::SkillzOnly))
        for (const Data::Equipment::EquipmentData& item : items)
            if (const Data::EquipmentConfigData* definition = me.Content().FindItem(item.EquipmentID))
                worn.push_back({definition, item.Level});
    std::vector<float> values = Rules::TuningValues(config, config.BaseGameplayValues, worn);
    if (event) Rules::ApplyMutators(config, config.BaseGameplayValues, event->Mutators, values);
    return values;
}

std::optional<FailureCodes> EnterEvent(Player& me, const std::optional<Data::Event::EventData>& event,
                                       const StartLevelData& start) {
    if (!me.Config().Events.IsActive) return FailureCodes::FeatureDisabled;
    // Without an event this is false, and the next line then refuses before it looks at the
    // event's level.
    bool isCurrent = event && event->State == Data::Event::EventState::Current && event->LevelGUID == start.LevelID;
    if (!isCurrent || me.Record.Level < event->UnlockPlayerLevel) return FailureCodes::Level_InvalidEvent;
    if (event->ClientVersion > start.ClientVersion) return FailureCodes::Event_IncompatibleClient;
    bool isDaily = event->Type == EventType::Daily;
    // Comes after the other checks, so that being refused for level, state or version costs no
    // ticket.
    if (!TakeTicket(me, event->Type))
        return isDaily ? FailureCodes::Currency_NotEnoughDailyTicket : FailureCodes::Currency_NotEnoughWeeklyTicket;
    (isDaily ? me.Record.LastPlayedDailyID : me.Record.LastPlayedWeeklyID) = event->GUID;
    return {};
}

std::optional<FailureCodes> EnterChallenge(Player& me, const StartLevelData& start) {
    if (!me.Config().Challenges.IsActive) return FailureCodes::FeatureDisabled;
    std::optional<Data::Challenge::Entry> challenge = FindChallenge(me.Home(), start.ChallengeID);
    // A challenge to somebody else is answered like one that does not exist.
    if (!challenge || challenge->ToID != me.Id || challenge->LevelGUID != start.LevelID)
        return FailureCodes::Challenge_NotFound;
    if (challenge->State != Data::Challenge::ChallengeState::Accepted) return FailureCodes::Challenge_AlreadyProcessed;
    if (challenge->ClientVersion > start.ClientVersion) return FailureCodes::Challenge_IncompatibleClient;
    return {};
}

// Checks come first, then the ticket of an event, then the session. Whatever was open before is
// replaced, and an End for it will be refused because the ids differ.
Answer Begin(Player& me, const Given& given) {
    auto start = given.Record<StartLevelData>("startLevelData");
    const ListedLevel* level = me.Content().FindLevel(start.LevelID);
    if (!level) return FailureCodes::Level_NotFound;
    // Events and challenges lead into levels that are still closed otherwise.
    bool isInvited = !start.EventID.empty() || !start.ChallengeID.empty();
    if (!level->IsTutorial() && !isInvited && !level->IsOpenAt(me.Record.Level))
        return FailureCodes::Level_InvalidLevel;
    // Must come before the worn items are copied below, where each one is taken for owned.
    if (!me.CanWear(start.EquipmentLoadout)) return FailureCodes::Level_InvalidEquipments;
    if (!start.EventID.empty() && !start.ChallengeID.empty())
        return FailureCodes::Challenge_NotFound;  // none is part of an event

    std::optional<Data::Event::EventData> event;
    if (!start.EventID.empty()) {
        event = FindEvent(me.Home(), start.EventID);
        if (auto refusal = EnterEvent(me, event, start)) return *refusal;
    } else if (!start.ChallengeID.empty()) {
        if (auto refusal = EnterChallenge(me, start)) return *refusal;
    }
    // A skin that he does not own is passed over and does not refuse the run.
    for (int skin : {start.TorvekSkin, start.LunsaSkin})
        if (auto* owned = me.Record.Skins.Inventory.Find(skin)) ++(*owned)->TimesUsed;

    RunSession session{engine::NewIdentifier(), start.LevelID, start.EventID, start.ChallengeID};
    // An id of 0 is an empty slot.
    for (int id : {start.EquipmentLoadout.StatID, start.EquipmentLoadout.PowerUpID})
        if (id != 0) session.Worn.push_back(*me.Record.Equipment.at(id));
    // The same values are stored and sent, so End judges the run by the tuning it was really
    // played with.
    session.Values = TuningOf(me, session.Worn, event);
    Save(me, session);
    return Answer()
        .With("sessionID", session.Id)
        .With("currentGameplayValues", session.Values)
        .With("currencies", me.Record.Currencies);
}

// ---- end ----

// What the game reports has to be possible; nothing more can be known here.
bool IsPossible(const RunSession& session, const EndLevelData& end, double distance) {
    // Anything below a second counts as one. With a top speed of 100, ten seconds allow up to 4000
    // units and 200 milliseconds still allow 400.
    double seconds = std::max(double(end.Time) / 1000, 1.0);
    return std::isfinite(distance) && distance >= 0 &&
           distance <= 4 * session.Values[size_t(Data::Equipment::Stats::MaxSpeed)] * seconds;
}
bool IsPossible(const RunSession& session, const EndLevelData& end) {
    // The time is bounded before the distance is judged by it, as a longer time would permit any
    // distance. The lists are bounded because each entry is worked through or counted.
    return end.Time >= 0 && end.Time <= LongestRun && IsPossible(session, end, end.Distance) &&
           end.Performance.size() <= 1000 && end.LootBoxCollected.size() <= 20;
}

struct Gains {
    float Score;
    int Experience, Ruvizaz;
};

Gains GainsOf(const Player& me, const RunSession& session, const EndLevelData& end,
              const std::optional<Data::Event::EventData>& event) {
    using Data::Equipment::Stats;
    const Data::GameConfiguration& config = me.Config();
    // How much more than usual the run's items and the event's rules bring.
    auto factor = [&](Stats stat, Mutators mutator, int withMutator) {
        // Compares the run's tuning with the base: 1.2 over a base of 1, with a mutator that
        // doubles, gives 2.4. A base of 0 counts as a ratio of 1 instead of dividing by it.
        float base = config.Equipment.BaseGameplayValues[size_t(stat)];
        return (base > 0 ? session.Values[size_t(stat)] / base : 1) *
               float(HasMutator(event, mutator) ? withMutator : 1);
    };
    float learning = factor(Stats::ExpFactor, Mutators::QuickLearner, config.Events.QuickLearnerFactor);
    float earning = factor(Stats::RuvizazFactor, Mutators::RuvizazBonanza, config.Events.RuvizazBonanzaFactor);
    // Experience and Ruvizaz both follow from this one score. Ruvizaz also depends on the player's
    // level, so this has to be worked out before the run's experience is added.
    float score = Rules::RunScore(config.Level, end.Distance, end.Performance);
    return {score, Rules::RunExperience(config.Level, score, event.has_value(), learning),
            Rules::RunRuvizaz(config.Level, score, event.has_value(), me.Record.Level, earning)};
}

struct Finds {
    std::vector<Data::LootBox::LootBoxData> Boxes;
    std::vector<Data::LootBox::LootBoxMissionData> Missions;  // that have changed
};

// Chests that were picked up become boxes while there is room; a run that missed all of them brings them nearer.
Finds CollectChests(Player& me, const RunSession& session, const EndLevelData& end,
                    Data::LootBox::UserLootBoxes& boxes) {
    Finds finds;
    auto& missions = me.Record.LootBoxMissions;
    std::vector<std::string> left;
    for (const std::string& id : end.LootBoxCollected) {
        auto* mission = missions.Find(id);
        // Chests of other levels and unknown ids are ignored. A chest reported twice brings one
        // box, since its mission is gone after the first.
        if (!mission || (*mission)->LevelGUID != session.Level) continue;
        // Without room there is no box and the mission stays, so the chest can be found again.
        auto box = AddBox(me, boxes, (*mission)->Rarity, Data::LootBox::LootBoxOrigin::Regular);
        if (box)
            finds.Boxes.push_back(*box), missions.erase(id);
        else
            left.push_back(id);
    }
    if (!finds.Boxes.empty()) {
        // The game has forgotten them all by now.
        for (const std::string& id : left) finds.Missions.push_back(*missions.at(id));
        return finds;
    }
    for (auto& [id, mission] : missions) {
        // Missed means that the run went clearly far enough. With a share of 0.5 and a chest at
        // 1000, a run of 600 counts as a miss and one of exactly 500 does not.
        bool wasMissed = mission->LevelGUID == session.Level &&
                         end.Distance > me.Config().LootBox.MinDistanceFailPercentage * mission->Distance;
        if (wasMissed) ++mission->MissionFailCount, finds.Missions.push_back(*mission);
    }
    return finds;
}

void AdvanceObjectivesOfRun(Player& me, const EndLevelData& end, const Finds& finds,
                            const std::optional<Data::Event::EventData>& event) {
    // The counts come from the game and cannot be verified, so -3 becomes 0 and 25'000 becomes
    // 10'000.
    auto plausible = [](int count) { return std::clamp(count, 0, MostOfAKind); };
    me.Advance(ObjectiveType::PickupChest, int(finds.Boxes.size()));
    me.Advance(ObjectiveType::PickupOrbs, plausible(end.OrbsCollected));
    // The condition is passed on as 1 or 0.
    me.Advance(ObjectiveType::PlayDailyEvent, event && event->Type == EventType::Daily);
    me.Advance(ObjectiveType::CrossCheckpoints, int(end.Performance.size()));
    me.Advance(ObjectiveType::ToppleFans, plausible(end.FansHit));
    me.Advance(ObjectiveType::TravelAccumulatedDistance, int(end.Distance * me.Config().Level.DistanceModifier));
    me.Advance(ObjectiveType::UseMagnet, plausible(end.MagnetsUsed));
    me.Advance(ObjectiveType::UseStopwatch, plausible(end.StopwatchesUsed));
    me.Advance(ObjectiveType::UseGhost, plausible(end.GhostsUsed));
    me.Advance(ObjectiveType::GetGold,
               int(std::count(end.Performance.begin(), end.Performance.end(), CheckpointGrade::Gold)));
}

void EnterBoards(Player& me, const RunSession& session, const EndLevelData& end,
                 const std::optional<Data::Event::EventData>& event) {
    // Runs for a challenge have no event and so enter the level's board too.
    if (!event) return EnterBoard(me, Backend::LevelBoard(session.Level), end.Distance, session.Worn);
    // An event may have ended while the run was on; the run then still pays but does not enter the
    // board.
    if (event->State != Data::Event::EventState::Current) return;
    FixUsualSpeed(me.Home(), event->GUID);
    if (event->Mode == Data::Event::Mode::Timed) return EnterBoard(me, EventBoard(*event), end.Distance, session.Worn);
    // The time is the score in a race, so the whole length has to be possible in it, whatever
    // distance was reported. With a top speed of 100, a race of 4000 units takes at least ten
    // seconds.
    bool hasArrived = end.EventSuccess && end.Time > 0 && IsPossible(session, end, event->LengthOfRace());
    if (hasArrived) EnterBoard(me, EventBoard(*event), double(end.Time) / 1000, session.Worn);
}

void Remember(Player& me, const RunSession& session, const EndLevelData& end) {
    // Very short runs say little about what is usual, and leaving them out also keeps UsualSpeed
    // from dividing by zero.
    if (end.Time < 5000) return;
    me.Database().Run("INSERT INTO run_history (player, level, distance, seconds) VALUES (?, ?, ?, ?)", me.Id,
                      session.Level, double(end.Distance), double(end.Time) / 1000);
    // Goes by id over all players and levels: if the newest is 1200, those up to 700 are deleted.
    me.Database().Run("DELETE FROM run_history WHERE id <= (SELECT MAX(id) FROM run_history) - ?", KeptRuns);
}

// Nothing is changed before the report has passed all checks. As the session is closed further
// down, a second report of the same run is refused and pays nothing.
Answer End(Player& me, const Given& given) {
    auto end = given.Record<EndLevelData>("endLevelData");
    std::optional<RunSession> session = SessionOf(me);
    if (!session) return FailureCodes::Level_NoActiveSession;
    if (session->Id != end.SessionID) return FailureCodes::Level_InvalidSessionID;
    if (!session->IsOpen) return FailureCodes::Level_NoActiveSession;
    if (!IsPossible(*session, end)) return FailureCodes::Level_FailedToEnd;

    const ListedLevel* level = me.Content().FindLevel(session->Level);
    std::optional<Data::Event::EventData> event;
    if (!session->Event.empty()) event = FindEvent(me.Home(), session->Event);
    // Goes by the id in the session, not by the event found. A run for an event that has since
    // disappeared is still no normal run and cannot become a best one.
    bool isEvent = !session->Event.empty(), isNormal = !isEvent && session->Challenge.empty();
    bool wasPlayed = end.Distance > 0;  // otherwise it costs no ticket and counts for nothing
    if (event && wasPlayed) {
        me.Count(Stat::EventParticipations);
        me.Advance(ObjectiveType::UseAllEventTickets);
    } else if (event) {
        GiveTicketBack(me, event->Type);
    }

    auto [score, experience, ruvizaz] = GainsOf(me, *session, end, event);
    me.Earn(ruvizaz);

    // Challenge runs can set a personal best, event runs cannot. Distances are compared, while the
    // score is stored beside them.
    bool isBest = !isEvent && end.Distance > me.Record.BestScores.ValueOr(session->Level, {}).Distance;
    if (isBest) me.Record.BestScores[session->Level] = {std::floor(score), end.Distance};

    Finds finds;
    // Loaded once, changed by the chests and by the fans hit, then saved once. Fan chests progress
    // in events and challenges as well, picked up chests count in normal runs only.
    Data::LootBox::UserLootBoxes boxes = BoxesOf(me);
    if (isNormal) finds = CollectChests(me, *session, end, boxes);
    for (auto& [id, chest] : boxes.FanChests) chest->Progress += std::clamp(end.FansHit, 0, MostOfAKind);
    SaveBoxes(me, boxes);

    session->IsOpen = false;
    // The count belongs to the day noted with it. On another day it is out of date and must not
    // hold back the offer; BoostLastRun resets it when a video is used.
    session->OffersVideo =
        isNormal && ruvizaz > 0 && (me.Notes.LastRunVideoDay != me.Today() || me.Notes.RunVideosToday < MostVideosADay);
    Save(me, *session);
    if (wasPlayed && end.AdvanceObjectives) AdvanceObjectivesOfRun(me, end, finds, event);
    if (wasPlayed && level && !level->IsTutorial()) {
        Remember(me, *session, end);
        EnterBoards(me, *session, end, event);
    }
    me.GainExperience(experience, "LevelPlayed");

    // Built after all gains have been booked, so the totals already include what objectives and
    // experience may have added.
    Answer answer = Answer()
                        .With("score", int(score))
                        .With("distance", end.Distance)
                        .With("bestDistance", isBest)
                        .With("ruvizazAwarded", ruvizaz)
                        .With("ruvizazTotal", me.Record.Currencies.Ruvizaz)
                        .With("xpEarned", experience)
                        .With("offerAd", session->OffersVideo)
                        .With("adExtraRuvizaz", me.Config().Level.AdBoostExtraRuvizaz)
                        .With("awardedLootBoxes", finds.Boxes)
                        .With("missionsData", finds.Missions)
                        .With("dailyTicket", me.Record.Currencies.DailyTicket)
                        .With("weeklyTicket", me.Record.Currencies.WeeklyTicket);
    if (session->Challenge.empty()) return answer;
    if (auto challenge = FinishChallenge(me.Home(), session->Challenge, end.Distance))
        return std::move(answer).With("challengeData", *challenge);
    return answer;
}

// ---- what is usual here ----

// The middle one of the newest, or the other when there are none.
double Median(std::vector<Store::Row> rows, double otherwise) {
    std::vector<double> values;
    for (const Store::Row& row : rows) values.push_back(row.Number(0));
    if (values.empty()) return otherwise;
    // Of four values this takes the second, of five the third.
    auto middle = values.begin() + long((values.size() - 1) / 2);  // of two the lower: a record is not yet usual
    // Puts only the middle value in its place, which is all that is needed; the rest stays
    // unsorted.
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

}  // namespace

// Units per second over the newest runs of everybody on all levels, or 250 before there are any.
double UsualSpeed(World& world) {
    return Median(world.Database.Select("SELECT distance / seconds FROM run_history ORDER BY id DESC LIMIT 20"), 250);
}

double UsualDistance(World& world, const std::string& level) {
    return Median(
        world.Database.Select("SELECT distance FROM run_history WHERE level = ? ORDER BY id DESC LIMIT 20", level),
        3000);
}

// Pays extra for the last run, if it is closed and its offer still stands. The offer is withdrawn
// in the stored session before paying, so a second call is refused. The daily limit is not tested
// again, as End made the offer only below it.
Answer BoostLastRun(Player& player) {
    std::optional<RunSession> session = SessionOf(player);
    if (!session || session->IsOpen || !session->OffersVideo) return FailureCodes::Deck_SessionResultAdBoostNotAllowed;
    session->OffersVideo = false;
    Save(player, *session);
    // Has to come before the day is overwritten, or yesterday's count would be carried into today.
    if (player.Notes.LastRunVideoDay != player.Today()) player.Notes.RunVideosToday = 0;
    player.Notes.LastRunVideoDay = player.Today();
    ++player.Notes.RunVideosToday;
    int ruvizaz = player.Config().Level.AdBoostExtraRuvizaz;
    player.Earn(ruvizaz);
    return Answer().With("ruvizazAwarded", ruvizaz).With("ruvizazTotal", player.Record.Currencies.Ruvizaz);
}

// Levels have no switch of their own; those of events and challenges are asked when such a run
// begins.
const Feature LevelEvents = {nullptr,
                             {
                                 {"Level_Begin", FailureCodes::Level_InvalidLevel, Begin},
                                 {"Level_End", FailureCodes::Level_FailedToEnd, End},
                             }};

}  // namespace host
