#include "services/backend/SeededPlayers.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Digest.h"
#include "services/backend/Boards.h"
#include "services/backend/Competitions.h"
#include "services/backend/Drops.h"
#include "services/backend/Ghosts.h"
#include "services/backend/Runs.h"
#include "services/backend/Settling.h"
#include "services/backend/Social.h"

using Data::Challenge::ChallengeState;

namespace host {

namespace {

const SeededPlayer* Find(const World& world, std::string_view id) {
    const std::vector<SeededPlayer>& all = world.Content().Players;
    auto found = std::find_if(all.begin(), all.end(), [&](const SeededPlayer& player) { return player.Id == id; });
    return found == all.end() ? nullptr : &*found;
}

// The same for the same words, between the two.
double Between(const World& world, const std::string& words, double low, double high) {
    return low + (high - low) * world.Rotation(words, 0).Next();
}

void Make(World& world, const SeededPlayer& seeded) {
    world.Database.Run("INSERT INTO account (player, salt, password_hash, seeded, skill) VALUES (?, '', '', 1, ?)",
                       seeded.Id, seeded.Skill);
    Player player = Player::Create(world, seeded.Id);
    player.Record.DisplayName = seeded.Name;
    player.Record.FriendCode = seeded.FriendCode;
    player.Record.Level = seeded.Level;
    player.Record.Skins.TorvekCurrentSkin = seeded.TorvekSkin;
    player.Record.Skins.LunsaCurrentSkin = seeded.LunsaSkin;
    for (int item : {seeded.BallItem, seeded.RiderItem})
        if (item) GiveItem(player, item, 1), player.Record.Equipment[item]->Equipped = true;
    player.Save();
}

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

void PutOnLevel(World& world, const std::string& level, const std::string& board) {
    double usual = UsualDistance(world, level);
    for (const SeededPlayer& player : world.Content().Players) {
        double distance = usual * player.Skill * Between(world, level + player.Id, 0.92, 1.08);
        PutOnBoard(world, board, StandingOf(player, StoredScore(world, distance)), world.Now());
    }
}

// Each enters at a time of his own and does better once or twice after it.
void PutInEvent(World& world, const Data::Event::EventData& event, double speed) {
    const std::string board = EventBoard(event);
    world.Database.Run("DELETE FROM board WHERE code = ? AND player IN (SELECT player FROM account WHERE seeded = 1)",
                       board);
    for (const SeededPlayer& player : world.Content().Players) {
        if (player.Level < event.UnlockPlayerLevel) continue;
        std::string words = event.GUID + player.Id;
        double best = speed * player.Skill * Between(world, words, 0.92, 1.08);
        for (int attempt = 0; attempt < 3; ++attempt) {
            double share = (attempt + Between(world, words + std::to_string(attempt), 0, 1)) / 3;
            int64_t time = event.StartDate + int64_t(share * double(event.ExpireDate - event.StartDate));
            if (time > world.Now()) break;
            double reached = best * (0.9 + 0.05 * attempt);  // units per second
            double score =
                event.Mode == Data::Event::Mode::Race ? event.RaceTotal / reached : event.RaceTotal * reached;
            PutOnBoard(world, board, StandingOf(player, StoredScore(world, score)), time);
        }
    }
}

// ---- friends and challenges ----

void AnswerFriendRequests(World& world) {
    for (const Store::Row& row : world.Database.Select(
             "SELECT maker, addressee FROM friend_request WHERE answer_at > 0 AND answer_at <= ?", world.Now())) {
        const std::string &maker = row.Text(0), &addressee = row.Text(1);
        if (ObstacleToFriendship(world, maker, addressee))
            RejectFriendRequest(world, maker, addressee);
        else
            AcceptFriendRequest(world, maker, addressee);
    }
}

void Move(World& world, Data::Challenge::Entry challenge, int64_t time) {
    const SeededPlayer* player = Find(world, challenge.ToID);
    if (!player) return SaveChallenge(world, challenge);
    if (challenge.State == ChallengeState::Pending) {
        challenge.State = ChallengeState::Accepted;
        challenge.ExpireDate = time + TimeToAnswer;
        SaveChallenge(world, challenge, time + int64_t(Between(world, challenge.ChallengeID, 1, 5) * Minute));
        world.Tell(challenge.FromID, "Challenge_Accept", {{"challengeID", challenge.ChallengeID}});
    } else {
        // From 0.7 to 1.15 of what he has to beat, the better the more skilled.
        double skill = std::clamp((player->Skill - 0.6) / 0.7, 0.0, 1.0);
        double share = 0.7 + 0.45 * std::clamp(skill + Between(world, challenge.ChallengeID, -0.4, 0.4), 0.0, 1.0);
        if (!FinishChallenge(world, challenge.ChallengeID, challenge.ScoreFrom * share))
            SaveChallenge(world, challenge);
    }
}

// The newest recorded run that is good for a challenge. Lessons are not.
std::optional<Data::Level::GhostData> RunToBeat(World& world) {
    double least = double(world.Config().Challenges.MinDistance) * world.Config().Level.DistanceModifier;
    for (const Store::Row& row :
         world.Database.Select("SELECT id, level FROM ghost WHERE type = ? AND distance >= ? ORDER BY date DESC",
                               int(Data::Level::GhostDataType::Analytic), least)) {
        const ListedLevel* level = world.Content().FindLevel(row.Text(1));
        if (level && !level->IsTutorial()) return FindGhost(world, row.Text(0));
    }
    return {};
}

void PlayChallenges(World& world) {
    // Accepting and playing may both be due after a long time.
    for (int round = 0; round < 2; ++round)
        for (const Store::Row& row : world.Database.Select(
                 "SELECT data, move_at FROM challenge WHERE move_at > 0 AND move_at <= ?", world.Now()))
            Move(world, row.Record<Data::Challenge::Entry>(0), row.Integer(1));
}

}  // namespace

bool IsSeeded(World& world, const std::string& player) { return Find(world, player) != nullptr; }

void ShowUp(World& world) {
    for (const SeededPlayer& player : world.Content().Players) {
        if (!world.Database.First("SELECT 1 FROM player WHERE id = ?", player.Id)) Make(world, player);
        world.Database.Run("UPDATE player SET last_online = ? WHERE id = ?",
                           world.Now() - int64_t(player.HoursAway * double(Hour)), player.Id);
    }
}

void PutSeededPlayersOn(World& world, const std::string& board) {
    std::string id = board.substr(board.rfind('.') + 1);
    const ListedLevel* level = world.Content().FindLevel(id);
    if (level && !level->IsTutorial() && board == LevelBoard(id)) return PutOnLevel(world, id, board);
    auto row = world.Database.First("SELECT data, speed FROM event WHERE id = ? AND state = ?", id,
                                    int(Data::Event::EventState::Current));
    if (!row) return;
    auto event = row->Record<Data::Event::EventData>(0);
    if (board == EventBoard(event)) PutInEvent(world, event, row->Number(1) > 0 ? row->Number(1) : UsualSpeed(world));
}

void FixUsualSpeed(World& world, const std::string& event) {
    world.Database.Run("UPDATE event SET speed = ? WHERE id = ? AND speed = 0", UsualSpeed(world), event);
}

double PaceOf(World& world, const std::string& player, std::string_view run) {
    const SeededPlayer* seeded = Find(world, player);
    double skill = seeded ? seeded->Skill : 1;
    return std::clamp(Between(world, player + std::string(run), 0.95, 1.05) / skill, 0.9, 1.15);
}

void AskForFriendship(Player& player) {
    if (player.Record.Level != 2 && player.Record.Level != 4) return;
    for (const SeededPlayer& seeded : player.Content().Players) {
        if (ObstacleToRequest(player.Home(), seeded.Id, player.Id)) continue;
        AddFriendRequest(player.Home(), seeded.Id, player.Id);
        return;
    }
}

void SettleSeededPlayers(World& world) {
    AnswerFriendRequests(world);
    PlayChallenges(world);
}

// Once a day a friend who came with the game sends a challenge, with a run that somebody here has recorded.
void SettleInvitations(Player& player) {
    if (player.Notes.LastSeededChallengeDay == player.Today() || !player.Config().Challenges.IsActive) return;
    std::vector<Store::Row> friends =
        player.Database().Select(R"(SELECT b FROM friend JOIN account ON player = b WHERE a = ?1 AND seeded = 1
        AND b NOT IN (SELECT maker FROM challenge WHERE addressee = ?1) AND b NOT IN (SELECT addressee FROM challenge WHERE maker = ?1)
        ORDER BY b)",
                                 player.Id);
    if (friends.empty()) return;
    std::optional<Data::Level::GhostData> run = RunToBeat(player.Home());
    if (!run) return;
    const SeededPlayer* maker = Find(player.Home(), friends[size_t(player.Draws().Next(int(friends.size())))].Text(0));
    if (!maker) return;
    player.Notes.LastSeededChallengeDay = player.Today();

    Data::Challenge::Entry challenge;
    challenge.ChallengeID = engine::NewIdentifier();
    challenge.FromID = maker->Id, challenge.ToID = player.Id;
    challenge.RequestDate = player.Now(), challenge.ExpireDate = player.Now() + TimeToAnswer;
    challenge.ClientVersion = run->ClientVersion;
    challenge.LevelGUID = run->LevelID, challenge.Seed = run->Seed;
    challenge.EquipmentLoadout = {maker->BallItem, maker->RiderItem};
    challenge.TorvekFromSkin = maker->TorvekSkin, challenge.LunsaFromSkin = maker->LunsaSkin;
    challenge.ScoreFrom = int(std::lround(run->Distance / player.Config().Level.DistanceModifier));
    std::string recording = ChangePace(run->Ghost, PaceOf(player.Home(), maker->Id, challenge.ChallengeID));
    challenge.GhostIDFrom = AddGhost(player.Home(), maker->Id,
                                     {Data::Level::GhostDataType::Challenge, challenge.LevelGUID, challenge.Seed,
                                      run->Distance, challenge.ClientVersion, recording});
    SaveChallenge(player.Home(), challenge);
    player.Tell("Challenge_Request", engine::Json::ToTree(challenge));
}

}  // namespace host
