/*
 * Runs challenges between two players, from the request to the reward. Request stores a Pending
 * entry; Accept or Reject answers it, FinishChallenge takes an Accepted one to Done, and GetReward
 * then pays each side once. The entry is kept as JSON in the challenge table, beside columns for
 * its id, the two players and the expiry, by which the queries find it. Every change of state
 * reads the entry, checks its state, and writes the whole row back through SaveChallenge.
 * SettleChallenges clears away what has run out.
 */
#include <algorithm>

#include "engine/data/Digest.h"
#include "services/backend/Events.h"
#include "services/backend/Ghosts.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Settling.h"
#include "services/backend/Social.h"

using Data::Challenge::ChallengeState;
using Data::Challenge::Entry;
using Data::Statistic::Stat;

namespace host {

namespace {

// The first goes to the addressee on accepting, the other two are what GetReward pays to either
// side.
constexpr int RezForAccepting = 1, RuvizazForWinning = 150, RuvizazForLosing = 30;

std::vector<Entry> ReadChallenges(const std::vector<Store::Row>& rows) {
    std::vector<Entry> challenges;
    for (const Store::Row& row : rows) challenges.push_back(row.Record<Entry>(0));
    return challenges;
}

// Open ones count towards the addressee's limit, and only they are announced to both players when
// they expire.
bool IsOpen(const Entry& challenge) {
    return challenge.State == ChallengeState::Pending || challenge.State == ChallengeState::Accepted;
}

// GetReward sets the flag of the side that collects, and FinishChallenge sets it for seeded
// players. So a finished challenge against a seeded player is paid out as soon as the other side
// has collected.
bool IsPaidOut(const Entry& challenge) { return challenge.RewardFromCollected && challenge.RewardToCollected; }

// The state is only in the JSON, not in a column, so all rows of the addressee are read and
// counted here. Challenges that he sent himself don't count.
int ReceivedAndOpen(World& world, const std::string& player) {
    std::vector<Entry> received =
        ReadChallenges(world.Database.Select("SELECT data FROM challenge WHERE addressee = ?", player));
    return int(std::count_if(received.begin(), received.end(), IsOpen));
}

// Challenges go by whole units. What falls short of one by less than the game shows counts as one, as in its results.
int ScoreOf(double distance) {
    // With this slack 999.995 counts as 1000, while 999.98 stays 999, since the conversion cuts
    // off the fraction.
    constexpr double slack = 0.01;
    return int(distance + slack);
}

// ---- events ----

Answer GetRandomPlayer(Player& me, const Given&) {
    // Leaves out the player himself, his friends, and everyone who shares a challenge row with him
    // in either direction, whatever its state. The draw is among the first 200 by id; when nobody
    // is left, nothing is drawn and the reply holds an empty list.
    std::vector<Store::Row> rows = me.Database().Select(R"(SELECT * FROM profile WHERE id <> ?1
        AND id NOT IN (SELECT b FROM friend WHERE a = ?1) AND id NOT IN (SELECT maker FROM challenge WHERE addressee = ?1)
        AND id NOT IN (SELECT addressee FROM challenge WHERE maker = ?1) ORDER BY id LIMIT 200)",
                                                        me.Id);
    std::vector<Data::User::Public> players;
    if (!rows.empty()) players.push_back(ReadProfile(rows[size_t(me.Draws().Next(int(rows.size())))]));
    return Answer().With("players", players);
}

// Checks everything before a challenge is stored or an old one deleted, so a refused request
// leaves the challenge table as it was and doesn't count towards the daily limit.
Answer Request(Player& me, const Given& given) {
    auto request = given.Record<Data::Challenge::Request>("requestData");
    std::optional<Data::User::Public> other = ProfileOf(me.Home(), request.FriendID);
    if (!other || request.FriendID == me.Id) return FailureCodes::Challenge_InvalidUser;
    const auto& limits = me.Config().Challenges;
    // Unless guest challenges are switched on, only friends can be challenged.
    if (!limits.IsGuestChallengeActive && !AreFriends(me.Home(), me.Id, request.FriendID))
        return FailureCodes::Challenge_InvalidUser;
    // A score of zero is refused even where the configured minimum is zero.
    bool isWorthBeating = request.Score > 0 && request.Score >= limits.MinDistance;
    bool isPossible = me.Content().FindLevel(request.LevelGUID) && isWorthBeating && request.Score < LongestWay;
    if (!isPossible || !me.CanWear(request.Loadout) || !MayShowGhost(me, request.GhostID))
        return FailureCodes::Challenge_RequestFail;

    // The two have one row for each other, so there is one challenge between them until both have had its reward.
    const std::vector<Entry> earlier = ReadChallenges(me.Database().Select(
        "SELECT data FROM challenge WHERE (maker = ?1 AND addressee = ?2) OR (maker = ?2 AND addressee = ?1)", me.Id,
        request.FriendID));
    // A Pending one in either direction blocks a new request, and so does an Accepted or Done one
    // until both flags are set. Nothing here sets the flags of a Rejected one, so it blocks as
    // well, until SettleChallenges deletes it at its expiry.
    for (const Entry& challenge : earlier) {
        if (challenge.State == ChallengeState::Pending) return FailureCodes::Challenge_AlreadyRequested;
        if (!IsPaidOut(challenge)) return FailureCodes::Challenge_RequestOngoing;
    }
    // The counter belongs to LastChallengeDay. On another day it starts again at zero, which has
    // to happen before it is compared with the limit.
    if (me.Notes.LastChallengeDay != me.Today()) me.Notes.ChallengesToday = 0;
    if (me.Notes.ChallengesToday >= limits.MaxChallengeSentPerDay) return FailureCodes::Challenge_MaxTodayReached;
    if (ReceivedAndOpen(me.Home(), request.FriendID) >= limits.MaxActiveChallenge)
        return FailureCodes::Challenge_FriendHasTooMany;
    me.Notes.LastChallengeDay = me.Today();
    ++me.Notes.ChallengesToday;
    // The loop above has returned for anything unfinished, so only paid out rows are left to
    // delete. This makes room for the one new row of the pair.
    for (const Entry& paidOut : earlier) me.Database().Run("DELETE FROM challenge WHERE id = ?", paidOut.ChallengeID);

    Entry challenge;
    challenge.ChallengeID = engine::NewIdentifier();
    challenge.FromID = me.Id, challenge.ToID = request.FriendID;
    challenge.RequestDate = me.Now(), challenge.ExpireDate = me.Now() + TimeToAnswer;
    challenge.ClientVersion = request.ClientVersion;
    challenge.LevelGUID = request.LevelGUID, challenge.Seed = request.Seed;
    challenge.EquipmentLoadout = request.Loadout;
    challenge.TorvekFromSkin = request.TorvekSkin, challenge.LunsaFromSkin = request.LunsaSkin;
    challenge.ScoreFrom = ScoreOf(request.Score);
    challenge.GhostIDFrom = request.GhostID;
    // For a seeded addressee the row also gets a time, Next(20, 61) seconds from now; for others
    // it is 0.
    SaveChallenge(me.Home(), challenge,
                  IsSeeded(me.Home(), request.FriendID) ? me.Now() + me.Draws().Next(20, 61) * Second : 0);
    me.Home().Tell(request.FriendID, "Challenge_Request", engine::Json::ToTree(challenge));
    me.Count(Stat::FriendChallenges);
    me.Advance(Data::ObjectiveType::SendChallenge);
    return Answer().With("requestData", challenge);
}

// Only the addressee can accept, and only while the challenge is Pending, so the payment for
// accepting comes once for each challenge.
Answer Accept(Player& me, const Given& given) {
    std::optional<Entry> challenge = FindChallenge(me.Home(), given.Text("challengeID"));
    if (!challenge) return FailureCodes::Challenge_NotFound;
    if (challenge->ToID != me.Id) return FailureCodes::Challenge_InvalidUser;
    if (challenge->State != ChallengeState::Pending) return FailureCodes::Challenge_AlreadyProcessed;
    challenge->State = ChallengeState::Accepted;
    // The time starts afresh: from here on, the expiry limits the run and no longer the answer.
    challenge->ExpireDate = me.Now() + TimeToAnswer;
    SaveChallenge(me.Home(), *challenge);
    me.Home().Tell(challenge->FromID, "Challenge_Accept", {{"challengeID", challenge->ChallengeID}});
    // The first argument is ruvizaz, the second rez. It is paid before the answer is built,
    // because rezTotal reads the new balance.
    me.Earn(0, RezForAccepting);
    me.Advance(Data::ObjectiveType::AcceptChallenge);
    Answer answer = Answer()
                        .With("challengeData", *challenge)
                        .With("rezAwarded", RezForAccepting)
                        .With("rezTotal", me.Record.Currencies.Rez);
    // The maker's ghost may not be found; the challenge is accepted all the same and the answer
    // just goes without ghostData.
    if (auto ghost = FindGhost(me.Home(), challenge->GhostIDFrom)) return std::move(answer).With("ghostData", *ghost);
    return answer;
}

// The expiry stays as it was set by the request, so the rejected row remains until then. Someone
// who is not the addressee gets the same answer as for an unknown id.
Answer Reject(Player& me, const Given& given) {
    std::optional<Entry> challenge = FindChallenge(me.Home(), given.Text("challengeID"));
    if (!challenge || challenge->ToID != me.Id) return FailureCodes::Challenge_NotFound;
    if (challenge->State != ChallengeState::Pending) return FailureCodes::Challenge_AlreadyProcessed;
    challenge->State = ChallengeState::Rejected;
    SaveChallenge(me.Home(), *challenge);
    me.Home().Tell(challenge->FromID, "Challenge_Reject", {{"challengeID", challenge->ChallengeID}});
    return {};
}

Answer GetChallenges(Player& me, const Given&) { return Answer().With("requests", ChallengesOf(me)); }

// Either side collects for himself, in any order, once the challenge is Done. The loser is paid
// too, but less.
Answer GetReward(Player& me, const Given& given) {
    std::optional<Entry> challenge = FindChallenge(me.Home(), given.Text("challengeID"));
    if (!challenge) return FailureCodes::Challenge_NotFound;
    bool isMaker = challenge->FromID == me.Id;
    if (!isMaker && challenge->ToID != me.Id) return FailureCodes::Challenge_InvalidUser;
    if (challenge->State != ChallengeState::Done) return FailureCodes::Challenge_NotYetFinished;
    // A reference into the entry, so that setting it below changes what SaveChallenge writes.
    bool& isCollected = isMaker ? challenge->RewardFromCollected : challenge->RewardToCollected;
    if (isCollected) return FailureCodes::Challenge_RewardAlreadyCollected;
    isCollected = true;
    SaveChallenge(me.Home(), *challenge);
    // The other side hears of it, with the entry as it is now, including both flags.
    me.Home().Tell(isMaker ? challenge->ToID : challenge->FromID, "Challenge_RewardUpdate",
                   engine::Json::ToTree(*challenge));
    int ruvizaz = challenge->Winner == me.Id ? RuvizazForWinning : RuvizazForLosing;
    me.Earn(ruvizaz);
    return Answer()
        .With("ruvizazAwarded", ruvizaz)
        .With("ruvizazTotal", me.Record.Currencies.Ruvizaz)
        .With("entry", *challenge);
}

}  // namespace

// Both those sent and those received, in every state as long as their row exists, the soonest to
// expire first.
std::vector<Entry> ChallengesOf(const Player& player) {
    return ReadChallenges(player.Database().Select(
        "SELECT data FROM challenge WHERE maker = ?1 OR addressee = ?1 ORDER BY expires", player.Id));
}

std::optional<Entry> FindChallenge(World& world, const std::string& id) {
    auto row = world.Database.First("SELECT data FROM challenge WHERE id = ?", id);
    if (!row) return {};
    return row->Record<Entry>(0);
}

// Replaces the whole row by its id. The columns for players and expiry are copied from the entry,
// so an entry must be changed first and saved afterwards, and a moveAt from an earlier save is
// overwritten by the one given now.
void SaveChallenge(World& world, const Entry& challenge, int64_t moveAt) {
    world.Database.Run("INSERT OR REPLACE INTO challenge VALUES (?, ?, ?, ?, ?, ?)", challenge.ChallengeID,
                       challenge.FromID, challenge.ToID, engine::Json::Serialize(challenge), challenge.ExpireDate,
                       moveAt);
}

// Gives nothing for an unknown id or a challenge that is not Accepted, so finishing the same one
// twice has no effect the second time.
std::optional<Entry> FinishChallenge(World& world, const std::string& id, double distance) {
    std::optional<Entry> challenge = FindChallenge(world, id);
    if (!challenge || challenge->State != ChallengeState::Accepted) return {};
    challenge->State = ChallengeState::Done;
    challenge->ScoreTo = ScoreOf(distance);
    // The addressee has to beat the maker by a whole unit. Against 1200, a distance of 1200.5
    // counts as 1200 and the maker wins; 1201 wins for the addressee.
    challenge->Winner = challenge->ScoreTo > challenge->ScoreFrom ? challenge->ToID : challenge->FromID;
    challenge->ExpireDate = world.Now() + PauseAfterChallenge;
    // Players who come with the game claim nothing.
    challenge->RewardFromCollected = IsSeeded(world, challenge->FromID);
    challenge->RewardToCollected = IsSeeded(world, challenge->ToID);
    SaveChallenge(world, *challenge);
    world.Tell(challenge->FromID, "Challenge_End", engine::Json::ToTree(*challenge));
    return challenge;
}

// Deletes expired rows. Rejected and paid out ones go silently, while for open ones both players
// are told.
void SettleChallenges(World& world) {
    for (const Entry& challenge :
         ReadChallenges(world.Database.Select("SELECT data FROM challenge WHERE expires <= ?", world.Now()))) {
        // A finished challenge stays past its expiry until both sides have their reward; otherwise
        // a player who is away for long would lose his.
        if (challenge.State == ChallengeState::Done && !IsPaidOut(challenge)) continue;
        world.Database.Run("DELETE FROM challenge WHERE id = ?", challenge.ChallengeID);
        if (!IsOpen(challenge)) continue;
        for (const std::string& player : {challenge.FromID, challenge.ToID})
            world.Tell(player, "Challenge_Expired", {{"challengeID", challenge.ChallengeID}});
    }
}

const Feature ChallengeEvents = {
    [](const Data::GameConfiguration& config) { return config.Challenges.IsActive; },
    {
        {"Challenge_GetRandomPlayer", FailureCodes::Challenge_RequestFail, GetRandomPlayer},
        {"Challenge_Request", FailureCodes::Challenge_RequestFail, Request},
        {"Challenge_Accept", FailureCodes::Challenge_AcceptFail, Accept},
        {"Challenge_Reject", FailureCodes::Challenge_RejectFail, Reject},
        {"Challenge_GetRequests", FailureCodes::Challenge_NotFound, GetChallenges},
        {"Challenge_GetReward", FailureCodes::Challenge_NotFound, GetReward},
    }};

}  // namespace host
