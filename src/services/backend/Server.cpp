/*
 * Takes each request as text and answers it as JSON text, inside one database transaction. Answer
 * opens the transaction, Carry picks the service by kind, and RunEvent brings the world and the
 * signed-in player up to date before it runs the event's handler and saves him. A reply that holds
 * an error is not committed, so refused requests leave the database as it was. _player and _login
 * say who is signed in here; they live outside the database and so are put back by hand. Settle
 * does the time-dependent part of this work between requests.
 */
#include "services/backend/Server.h"

#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "services/backend/Accounts.h"
#include "services/backend/Boards.h"
#include "services/backend/Events.h"
#include "services/backend/Rewards.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Settling.h"

using namespace engine;

namespace host {

namespace {

constexpr size_t LongestRequest = 2 * LongestGhost;

JsonTree ErrorOf(const std::string& text) { return {{"error", {{"DETAILS", text}}}}; }
JsonTree ErrorOf(FailureCodes code) {
    return {{"error", {{"FAILURE", {{"code", int(code)}, {"message", NameOf(code)}}}}}};
}

// Built once, at the first call. The keys and pointers refer into the features themselves, so
// these must live as long as the program and keep their Events unchanged. If two events had the
// same key, the later one would win.
const std::map<std::string_view, std::pair<const Feature*, const Event*>>& EventsByKey() {
    static const auto events = [] {
        std::map<std::string_view, std::pair<const Feature*, const Event*>> all;
        for (const Feature* feature : AllFeatures())
            for (const Event& event : feature->Events) all[event.Key] = {feature, &event};
        return all;
    }();
    return events;
}

void SettleWorld(World& world) {
    SettleEvents(world);
    SettleSeededPlayers(world);  // who answer a challenge before its time is over
    SettleChallenges(world);
}

// What these calls change in the player's record and notes is kept only if Save follows.
// SettleShop also writes its own table at once, so loading and saving belong in one transaction.
std::optional<Player> LoadSettled(World& world, const std::string& id) {
    std::optional<Player> player = Player::Load(world, id);
    if (!player) return {};
    SettleTickets(*player);
    SettleObjectives(*player);
    SettleShop(*player);
    SettleInvitations(*player);
    return player;
}

}  // namespace

Server::Server(const Options& options, std::shared_ptr<const host::Content> content)
    : _world(options.File, std::move(content), options.Ahead), _allowsCheats(options.AllowsCheats) {}

std::string Server::Answer(BackendRequest::Kind kind, const std::string& eventKey, const std::string& data) {
    JsonTree reply;
    // The transaction can take back rows but not these two members, so their old values are kept
    // here.
    std::string player = _player, login = _login;
    try {
        // Measured on the raw text, before anything is parsed or a transaction is opened.
        if (data.size() > LongestRequest) return Json::Write(ErrorOf("request too long"));
        _world.TakeTime();
        Store::Transaction transaction(_world.Database);
        reply = Carry(kind, eventKey, Json::Parse(data));
        // With an error, Commit is skipped and what SettleWorld wrote is dropped too. Nothing is
        // lost by that, as the next request works it out again from the stored times.
        if (!reply.contains("error")) {
            reply["scriptData"]["time"] = _world.Now();
            _world.RememberTime();
            transaction.Commit();
            if (eventKey == "Level_End") _world.Database.KeepCopy();  // so that no lost file costs more than one run
        }
    } catch (const StoreError&) {
        // The throw passes by the line after the handlers that does the same, so the login has to
        // be put back here as well.
        _player = player, _login = login;
        throw;  // the next request may fare better
    } catch (const std::exception& error) {
        Log::Error("backend, {}: {}", eventKey, error.what());
        reply = ErrorOf("the backend failed");
    }
    // SignIn may have run before the failure. Its new login was then never committed, and
    // KeepsLogin would find that _login and the player's row differ.
    if (reply.contains("error")) _player = player, _login = login;
    return Json::Write(reply);
}

// Registration, Authentication and the kinds that end in Connect work without a login, so Connect
// may be given an empty _player.
JsonTree Server::Carry(BackendRequest::Kind kind, const std::string& eventKey, const JsonTree& data) {
    using Kind = BackendRequest::Kind;
    if (kind == Kind::Event) return RunEvent(eventKey, data);
    if (kind == Kind::LeaderboardAroundMe || kind == Kind::ChallengeEvent) return ErrorOf("not served here");

    bool needsLogin = kind == Kind::ChangeDetails || kind == Kind::PlatformFriends || kind == Kind::LeaderboardData ||
                      kind == Kind::LeaderboardEntries;
    if (needsLogin && !IsSignedIn()) return ErrorOf("nobody is signed in");
    if (needsLogin) SettleWorld(_world);
    if (kind == Kind::PlatformFriends) return {{"friends", PlatformFriends(_world, _player)}};
    if (kind == Kind::LeaderboardData) return QueryBoard(_world, _player, data);
    if (kind == Kind::LeaderboardEntries) return QueryEntries(_world, _player, data);

    AccountAnswer answer = kind == Kind::Registration     ? Register(_world, data)
                           : kind == Kind::Authentication ? Authenticate(_world, data)
                           : kind == Kind::ChangeDetails  ? ChangeDetails(_world, _player, data)
                                                          : Connect(_world, _player, kind, data);
    if (const Refusal* refusal = std::get_if<Refusal>(&answer)) return ErrorOf(refusal->Text);
    const std::string& player = std::get<std::string>(answer);
    // Authentication signs in even the player who is here already, which gives him a new login.
    // Registration signs nobody in. The others do so only when the answer names another player:
    // when ChangeDetails answers with the same id, the login stays.
    if (kind == Kind::Authentication || (kind != Kind::Registration && player != _player)) SignIn(player);
    return {{"userId", player}};
}

// The new identifier overwrites the one in the player's row, by which KeepsLogin in another
// program learns that he has moved on. A _playerChangesAt of 0 makes the next Settle load him
// whatever the time.
void Server::SignIn(const std::string& player) {
    ShowUp(_world);
    _player = player;
    _playerChangesAt = 0;
    _login = NewIdentifier();
    _world.Database.Run("UPDATE player SET login = ?, last_online = ? WHERE id = ?", _login, _world.Now(), player);
    _world.Database.Run("DELETE FROM message WHERE player = ?", player);  // whoever signs in loads everything
}

// The checks that need no player come first, so a malformed or disabled event costs no settling.
JsonTree Server::RunEvent(const std::string& key, const JsonTree& attributes) {
    if (!IsSignedIn()) return ErrorOf("nobody is signed in");
    auto found = EventsByKey().find(key);
    // The key comes from the request, so it is cut before it goes into the reply.
    if (found == EventsByKey().end()) return ErrorOf("no event " + key.substr(0, LongestId));
    auto [feature, event] = found->second;
    if (feature == &CheatEvents && !_allowsCheats) return ErrorOf(FailureCodes::BackendSdk_EventDisabled);
    if (feature->IsOn && !feature->IsOn(_world.Config())) return ErrorOf(FailureCodes::FeatureDisabled);
    if (!AreComplete(*event, attributes)) return ErrorOf(event->Malformed);
    SettleWorld(_world);  // which may change players too, so it comes before the one who asks is loaded
    std::optional<Player> me = LoadSettled(_world, _player);
    if (!me) return ErrorOf(FailureCodes::Server_FailedToGetUserServerData);
    host::Answer answer;
    try {
        // A handler may still meet a value it cannot read; the JsonError then becomes the event's
        // own answer for malformed input.
        answer = event->Run(*me, Given(attributes));
    } catch (const JsonError&) {
        return ErrorOf(event->Malformed);
    }
    if (answer.Refusal) return ErrorOf(*answer.Refusal);
    // Prices change while he makes up his mind. What is refused changes nothing.
    if (me->Paid() > Json::Integer(attributes, "price")) return ErrorOf(FailureCodes::Shop_OfferExpired);
    // A price of 100 in the request lets a charge of 80 through, while 120 has been refused above,
    // before anything was saved.
    Save(*me);
    return {{"scriptData", std::move(answer.Members)}};
}

// Reading and writing a player takes milliseconds, which a run would feel: he is left alone until something is due.
void Server::Save(Player& me) {
    me.Save();
    // The earliest of the three counts: with tickets due at 5000, objectives at 9000 and the shop
    // at 7000, Settle leaves him alone until 5000. Events can move any of them, so this is worked
    // out after each one.
    _playerChangesAt =
        std::min({NextTicketTime(me), me.Record.Objectives.NextDailyRefillTime, me.Notes.NextShopChange});
}

void Server::Settle() {
    _world.TakeTime();
    Store::Transaction transaction(_world.Database);
    SettleWorld(_world);
    if (_world.Now() >= _playerChangesAt) {
        if (std::optional<Player> me = LoadSettled(_world, _player)) Save(*me);
    }
    // Written only when the stored time is more than a minute old, so that frequent calls do not
    // each change the row.
    _world.Database.Run("UPDATE player SET last_online = ?1 WHERE id = ?2 AND last_online < ?1 - ?3", _world.Now(),
                        _player, Minute);
    transaction.Commit();
}

// Goes by the id it is given, whoever is signed in here. An unknown player counts as not paid.
bool Server::HasPaidOfferToday(const std::string& player, const std::string& offer) {
    _world.TakeTime();
    std::optional<Player> worker = Player::Load(_world, player);
    return worker && IsOfferRewardedToday(*worker, offer);
}

void Server::PayOffer(const std::string& player, const std::string& offer, int rez) {
    _world.TakeTime();
    Store::Transaction transaction(_world.Database);
    if (std::optional<Player> worker = Player::Load(_world, player)) RewardOffer(*worker, offer, rez);
    transaction.Commit();
}

// Deletes only up to the last id it has read, so a message that another program adds in between
// stays for the next call.
std::vector<Server::Message> Server::TakeMessages() {
    std::vector<Message> messages;
    auto rows = _world.Database.Select("SELECT id, code, data FROM message WHERE player = ? ORDER BY id", _player);
    for (const Store::Row& row : rows) messages.push_back({row.Text(1), Json::Parse(row.Text(2))});
    if (!rows.empty())
        _world.Database.Run("DELETE FROM message WHERE player = ? AND id <= ?", _player, rows.back().Integer(0));
    return messages;
}

// With nobody signed in there is no login to lose, hence true. A player whose row is gone is
// signed out like one whose login was replaced.
bool Server::KeepsLogin() {
    if (!IsSignedIn()) return true;
    auto row = _world.Database.First("SELECT login FROM player WHERE id = ?", _player);
    if (row && row->Text(0) == _login) return true;
    SignOut();
    return false;
}

}  // namespace host
