/*
 * Plays the part of the players who come with the game. ShowUp creates their accounts,
 * PutSeededPlayersOn gives them results on level and event boards, and the settling functions let
 * them answer friend requests, take up challenges and send their own. Their results are not stored
 * as a plan: they are worked out anew from fixed words such as event and player IDs, so each look
 * at a board gives the same ones. The skill in the content scales what they reach, measured
 * against what players here usually do.
 */
#include "services/backend/SeededPlayers.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "backend/request/Contract.h"
#include "engine/data/Digest.h"
#include "services/backend/Boards.h"
#include "services/backend/Competitions.h"
#include "services/backend/Drops.h"
#include "services/backend/Ghosts.h"
#include "services/backend/InventedRuns.h"
#include "services/backend/Runs.h"
#include "services/backend/Settling.h"
#include "services/backend/Social.h"

using Data::Challenge::ChallengeState;

namespace host {

namespace {

// Null for an ID that is not among the seeded players. The pointer leads into the content's own
// list.
const SeededPlayer* Find(const World& world, std::string_view id) {
    const std::vector<SeededPlayer>& all = world.Content().Players;
    auto found = std::find_if(all.begin(), all.end(), [&](const SeededPlayer& player) { return player.Id == id; });
    return found == all.end() ? nullptr : &*found;
}

// The same for the same words, between the two.
double Between(const World& world, const std::string& words, double low, double high) {
    // The words are the seed, so callers must pass the same ones to get the same number again. A
    // draw of 0.25 between 0.92 and 1.08 gives 0.96.
    return low + (high - low) * world.Rotation(words, 0).Next();
}

// Create supplies an ordinary new player, and the fields that the content defines then replace his
// defaults. The account is marked as seeded, which is how SettleInvitations recognizes him among
// friends.
void Make(World& world, const SeededPlayer& seeded) {
    world.Database.Run("INSERT INTO account (player, salt, password_hash, seeded, skill) VALUES (?, '', '', 1, ?)",
                       seeded.Id, seeded.Skill);
    Player player = Player::Create(world, seeded.Id);
    player.Record.DisplayName = seeded.Name;
    // Must be set before the first Save, because a later one does not update the friend code
    // column.
    player.Record.FriendCode = seeded.FriendCode;
    player.Record.Level = seeded.Level;
    player.Record.Skins.TorvekCurrentSkin = seeded.TorvekSkin;
    player.Record.Skins.LunsaCurrentSkin = seeded.LunsaSkin;
    // 0 means no item in that place. GiveItem comes first, since the entry it makes is the one
    // marked as equipped.
    for (int item : {seeded.BallItem, seeded.RiderItem})
        if (item) GiveItem(player, item, 1), player.Record.Equipment[item]->Equipped = true;
    player.Save();
}

// Built from the content alone, without loading the player. The items he wears go along as JSON.
Standing StandingOf(const SeededPlayer& player, int64_t score) {
    std::vector<Data::Equipment::EquipmentData> worn;
    for (int item : {player.BallItem, player.RiderItem})
        if (item) worn.push_back({item, 1, 0, true, true, 0});
    return {player.Id,
            player.Name,
            0,
            score,
            player.TorvekSkin,
            player.LunsaSkin,
            player.Level,
            0,
            engine::Json::Serialize(worn)};
}

// ---- boards ----

constexpr double Form = 0.08;  // by so much a player's result lies above or below his skill

// One row to be entered on a board. The pointer leads into the content's list, so a Result is only
// for use within one call.
struct Result {
    const SeededPlayer* Player;
    int64_t Score, Time;
};

// Their rows follow what is usual, also downwards. Most looks at a board find nothing to change.
void Enter(World& world, const std::string& board, const std::vector<Result>& results) {
    std::unordered_map<std::string, int64_t> stored;
    for (const Store::Row& row : world.Database.Select("SELECT player, score FROM board WHERE code = ?", board))
        stored[row.Text(0)] = row.Integer(1);
    for (const auto& [player, score, time] : results) {
        auto before = stored.find(player->Id);
        if (before != stored.end() && before->second == score) continue;
        // The old row goes first so that a lower result can take its place too.
        world.Database.Run("DELETE FROM board WHERE code = ? AND player = ?", board, player->Id);
        PutOnBoard(world, board, StandingOf(*player, score), time);
    }
}

void PutOnLevel(World& world, const std::string& level, const std::string& board) {
    double usual = UsualDistance(world, level);
    std::vector<Result> results;
    for (const SeededPlayer& player : world.Content().Players) {
        // Level and player ID fix his form, so his place changes only with the usual distance or
        // the content. With a usual 1000, a skill of 1.1 and a form of 0.95 he reaches 1045.
        double distance = usual * player.Skill * Between(world, level + player.Id, 1 - Form, 1 + Form);
        results.push_back({&player, StoredScore(world, distance), world.Now()});
    }
    Enter(world, board, results);
}

// The speed at a skill of 1: the usual one, but so that the best of them in his best form stays below a ball's top
// speed, with something to spare for the start and for a finish line that lies far out.
double FieldSpeed(const World& world, double usualSpeed) {
    constexpr double ShareOfTopSpeed = 0.92;
    double topSpeed = world.Config().Equipment.BaseGameplayValues[size_t(Data::Equipment::Stats::MaxSpeed)];
    double bestSkill = 1;
    for (const SeededPlayer& player : world.Content().Players) bestSkill = std::max(bestSkill, player.Skill);
    // With a top speed of 50 and a best skill of 1.2 the limit is 46 / 1.296, about 35.5. The best
    // player in his best form then comes to 46, while a usual speed of 30 would stay as it is.
    return std::min(usualSpeed, ShareOfTopSpeed * topSpeed / (bestSkill * (1 + Form)));
}

// He has an attempt in each third of the event, each better than the last. None before the first, which most make
// soon: a board fills quickly.
std::optional<Result> ResultSoFar(World& world, const Data::Event::EventData& event, const SeededPlayer& player,
                                  double fieldSpeed) {
    // The order of the draws matters: first his form, then one for each attempt. An additional
    // draw in between would change results that players have already seen.
    engine::SeededRandom draws = world.Rotation(event.GUID + player.Id, 0);
    double bestSpeed = fieldSpeed * player.Skill * (1 + Form * (2 * draws.Next() - 1));
    std::optional<Result> result;
    for (int attempt = 0; attempt < 3; ++attempt) {
        // The cube pulls the first attempt forward: a draw of 0.5 gives 0.125 / 3, about 4% of the
        // event. The same draw puts the second at 50% and the third at 83%.
        double share = (attempt + std::pow(draws.Next(), attempt == 0 ? 3 : 1)) / 3;
        int64_t time = event.StartDate + Minute + int64_t(share * double(event.ExpireDate - event.StartDate - Minute));
        // Each attempt lies in a later third than the one before, so after the first that is still
        // to come there is nothing more to find.
        if (time > world.Now()) break;
        // The attempts reach 90%, 95% and 100% of his best speed, so the latest can simply replace
        // the earlier ones.
        double speed = bestSpeed * (0.9 + 0.05 * attempt);
        // A race is scored by time and the other modes by distance: at a speed of 30, a race of
        // 3000 gives 100, and a RaceTotal of 60 gives 1800.
        double score = event.Mode == Data::Event::Mode::Race ? event.LengthOfRace() / speed : event.RaceTotal * speed;
        result = {&player, StoredScore(world, score), time};
    }
    return result;
}

void PutInEvent(World& world, const Data::Event::EventData& event, double usualSpeed) {
    double fieldSpeed = FieldSpeed(world, usualSpeed);
    std::vector<Result> results;
    for (const SeededPlayer& player : world.Content().Players) {
        // He takes part only where a player of his level could.
        if (player.Level < event.UnlockPlayerLevel) continue;
        if (std::optional<Result> result = ResultSoFar(world, event, player, fieldSpeed)) results.push_back(*result);
    }
    Enter(world, EventBoard(event), results);
}

// ---- friends and challenges ----

void AnswerFriendRequests(World& world) {
    // Requests whose answer_at is 0 are not picked up here; the others are answered once their
    // time has come.
    for (const Store::Row& row : world.Database.Select(
             "SELECT maker, addressee FROM friend_request WHERE answer_at > 0 AND answer_at <= ?", world.Now())) {
        const std::string &maker = row.Text(0), &addressee = row.Text(1);
        // Checked again at the time of the answer, since things may have changed after the request
        // was made.
        if (ObstacleToFriendship(world, maker, addressee))
            RejectFriendRequest(world, maker, addressee);
        else
            AcceptFriendRequest(world, maker, addressee);
    }
}

// Makes the next move in a challenge to a seeded player: a pending one is accepted, and one
// already accepted is played. The time passed in is when the move was due, which may be long ago.
void Move(World& world, Data::Challenge::Entry challenge, int64_t time) {
    const SeededPlayer* player = Find(world, challenge.ToID);
    if (!player) return SaveChallenge(world, challenge);
    if (challenge.State == ChallengeState::Pending) {
        challenge.State = ChallengeState::Accepted;
        challenge.ExpireDate = time + TimeToAnswer;
        // He plays 1 to 5 minutes after accepting, counted from the due time and not from now, so
        // that a late call can catch up with both moves.
        SaveChallenge(world, challenge, time + int64_t(Between(world, challenge.ChallengeID, 1, 5) * Minute));
        world.Tell(challenge.FromID, "Challenge_Accept", {{"challengeID", challenge.ChallengeID}});
    } else {
        // From 0.7 to 1.15 of what he has to beat, the better the more skilled.
        double skill = std::clamp((player->Skill - 0.6) / 0.7, 0.0, 1.0);
        // A skill of 0.95 gives 0.5; with 0.2 added the share is 0.7 + 0.45 * 0.7, about 1.015,
        // and he just beats the score. The ID gives the same draw as for the delay above, so a
        // longer wait goes with a better result.
        double share = 0.7 + 0.45 * std::clamp(skill + Between(world, challenge.ChallengeID, -0.4, 0.4), 0.0, 1.0);
        if (!FinishChallenge(world, challenge.ChallengeID, challenge.ScoreFrom * share))
            SaveChallenge(world, challenge);
    }
}

// The levels in which the player has come far enough for a challenge. Lessons do not count.
std::vector<std::string> LevelsToBeChallengedIn(const Player& player) {
    std::vector<std::string> levels;
    for (const auto& [id, best] : player.Record.BestScores) {
        const ListedLevel* level = player.Content().FindLevel(id);
        // Levels that are no longer listed are passed over, as are those not open at his level or
        // where his best is below the least distance for challenges.
        if (level && level->IsOpenAt(player.Record.Level) && best.Distance >= player.Config().Challenges.MinDistance)
            levels.push_back(id);
    }
    return levels;
}

// A run on a new road, never much beyond the player's own best.
Data::Challenge::Entry InventChallenge(Player& player, const SeededPlayer& maker, const std::string& level) {
    // Puts the challenge together and stores the ghost that goes with it; saving the challenge
    // itself is left to the caller.
    World& world = player.Home();
    Data::Challenge::Entry challenge;
    // Needed before the draws below, which take this ID as their seed.
    challenge.ChallengeID = engine::NewIdentifier();
    challenge.FromID = maker.Id, challenge.ToID = player.Id;
    challenge.RequestDate = player.Now(), challenge.ExpireDate = player.Now() + TimeToAnswer;
    challenge.ClientVersion = Backend::ClientVersion;
    challenge.LevelGUID = level, challenge.Seed = player.Draws().Next(1 << 30);
    challenge.EquipmentLoadout = {maker.BallItem, maker.RiderItem};
    challenge.TorvekFromSkin = maker.TorvekSkin, challenge.LunsaFromSkin = maker.LunsaSkin;

    // The lower of what the maker could reach and what the player has reached: 1000 * 1.2 against
    // a best of 800 gives 800. The factor below then makes it 640 to 840.
    double withinReach = std::min(UsualDistance(world, level) * maker.Skill, player.Record.BestScores[level].Distance);
    double distance = withinReach * Between(world, challenge.ChallengeID, 0.8, 1.05);
    // Raised to the least distance that a challenge may have, even if that lies beyond the reach
    // worked out above.
    challenge.ScoreFrom = int(std::max<double>(distance, player.Config().Challenges.MinDistance));
    // How long the run takes at the maker's speed: 700 at a speed of 28 is 25 seconds. The ghost
    // is invented to fit both numbers.
    double seconds = challenge.ScoreFrom / (FieldSpeed(world, UsualSpeed(world)) * maker.Skill);
    challenge.GhostIDFrom =
        AddGhost(world, maker.Id,
                 {Data::Level::GhostDataType::Challenge, level, challenge.Seed,
                  float(challenge.ScoreFrom) * player.Config().Level.DistanceModifier, challenge.ClientVersion,
                  InventRun(challenge.ScoreFrom, seconds, world.Rotation(challenge.ChallengeID, 0))});
    return challenge;
}

// Makes the moves that are due. The second round asks the database again, so a challenge accepted
// in the first is played at once if that time has passed as well.
void PlayChallenges(World& world) {
    // Accepting and playing may both be due after a long time.
    for (int round = 0; round < 2; ++round)
        for (const Store::Row& row : world.Database.Select(
                 "SELECT data, move_at FROM challenge WHERE move_at > 0 AND move_at <= ?", world.Now()))
            Move(world, row.Record<Data::Challenge::Entry>(0), row.Integer(1));
}

}  // namespace

bool IsSeeded(World& world, const std::string& player) { return Find(world, player) != nullptr; }

// Creates the seeded players who are missing; those already there keep their stored record even
// when the content differs.
void ShowUp(World& world) {
    for (const SeededPlayer& player : world.Content().Players) {
        if (!world.Database.First("SELECT 1 FROM player WHERE id = ?", player.Id)) Make(world, player);
        // Set anew with each call, so they always seem to have been away equally long: 1.5 hours
        // away means 1.5 hours before now.
        world.Database.Run("UPDATE player SET last_online = ? WHERE id = ?",
                           world.Now() - int64_t(player.HoursAway * double(Hour)), player.Id);
    }
}

void PutSeededPlayersOn(World& world, const std::string& board) {
    // What follows the last dot is taken as the ID of a level or an event. Without a dot it is the
    // whole code.
    std::string id = board.substr(board.rfind('.') + 1);
    const ListedLevel* level = world.Content().FindLevel(id);
    // The ID alone is not enough: the full code must be that of the level's board, so another
    // board that ends in the same ID is not filled.
    if (level && !level->IsTutorial() && board == Backend::LevelBoard(id)) return PutOnLevel(world, id, board);
    auto row = world.Database.First("SELECT data, speed FROM event WHERE id = ? AND state = ?", id,
                                    int(Data::Event::EventState::Current));
    if (!row) return;
    auto event = row->Record<Data::Event::EventData>(0);
    // A speed stored with the event takes precedence, so that new runs do not shift results
    // already on the board. Until one is stored, the usual speed of the moment is used.
    if (board == EventBoard(event)) PutInEvent(world, event, row->Number(1) > 0 ? row->Number(1) : UsualSpeed(world));
}

// The condition on 0 lets the first call decide; later ones leave the stored speed as it is.
void FixUsualSpeed(World& world, const std::string& event) {
    world.Database.Run("UPDATE event SET speed = ? WHERE id = ? AND speed = 0", UsualSpeed(world), event);
}

void AskForFriendship(Player& player) {
    // Only at exactly these two levels, and with one request a call, from the first seeded player
    // whom nothing prevents.
    if (player.Record.Level != 2 && player.Record.Level != 4) return;
    for (const SeededPlayer& seeded : player.Content().Players) {
        if (ObstacleToRequest(player.Home(), seeded.Id, player.Id)) continue;
        AddFriendRequest(player.Home(), seeded.Id, player.Id);
        return;
    }
}

// Both steps choose their rows by due time, so a call with nothing due changes nothing.
void SettleSeededPlayers(World& world) {
    AnswerFriendRequests(world);
    PlayChallenges(world);
}

// Once a day a friend who came with the game sends a challenge. A new friend leaves the first move to the player.
void SettleInvitations(Player& player) {
    if (player.Notes.LastSeededChallengeDay == player.Today() || !player.Config().Challenges.IsActive) return;
    // Leaves out friends of less than an hour and those with whom a challenge is stored in either
    // direction. The fixed order gives the drawn index the same meaning each time.
    std::vector<Store::Row> friends =
        player.Database().Select(R"(SELECT b FROM friend JOIN account ON player = b WHERE a = ?1 AND seeded = 1
        AND b NOT IN (SELECT maker FROM challenge WHERE addressee = ?1) AND b NOT IN (SELECT addressee FROM challenge WHERE maker = ?1)
        AND since <= ?2 ORDER BY b)",
                                 player.Id, player.Now() - Hour);
    if (friends.empty()) return;
    std::vector<std::string> levels = LevelsToBeChallengedIn(player);
    if (levels.empty()) return;
    const SeededPlayer* maker = Find(player.Home(), friends[size_t(player.Draws().Next(int(friends.size())))].Text(0));
    // An account can be marked as seeded although the content no longer lists its player.
    if (!maker) return;
    // Noted only now that there is a friend and a level. On a day when either was lacking, the
    // next call tries again.
    player.Notes.LastSeededChallengeDay = player.Today();

    const std::string& level = levels[size_t(player.Draws().Next(int(levels.size())))];
    Data::Challenge::Entry challenge = InventChallenge(player, *maker, level);
    SaveChallenge(player.Home(), challenge);
    player.Tell("Challenge_Request", engine::Json::ToTree(challenge));
}

}  // namespace host
