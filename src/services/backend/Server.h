#pragma once
#include "backend/request/BackendClient.h"
#include "services/backend/Player.h"

namespace host {

// The backend as one program talks to it: it knows who is signed in here, and answers texts with texts, as
// over a network. Several programs may share the database.
class Server {
public:
    struct Options {
        std::string File;
        int64_t Ahead = 0;  // milliseconds that the backend's clock is ahead
        bool AllowsCheats = false;
    };
    explicit Server(const Options& options, std::shared_ptr<const Content> content = Content::Shipped());

    // Carries one request out, whole or not at all. Throws a StoreError when the database cannot serve.
    std::string Answer(BackendRequest::Kind kind, const std::string& eventKey, const std::string& data);

    // Brings up to date what depends on the time, as each request does.
    void Settle();

    // What the offerwall's service asks and tells; no client can.
    bool HasPaidOfferToday(const std::string& player, const std::string& offer);
    void PayOffer(const std::string& player, const std::string& offer, int rez);

    struct Message {
        std::string Code;
        engine::JsonTree Data;
    };
    // What others and the last request have told the signed-in player.
    std::vector<Message> TakeMessages();

    bool IsSignedIn() const { return !_player.empty(); }
    // False once the player has signed in elsewhere; he is signed out here then.
    bool KeepsLogin();
    void SignOut() { _player.clear(), _login.clear(); }

    World& Home() { return _world; }

private:
    engine::JsonTree Carry(BackendRequest::Kind kind, const std::string& eventKey, const engine::JsonTree& data);
    engine::JsonTree RunEvent(const std::string& key, const engine::JsonTree& attributes);
    void SignIn(const std::string& player);
    void Save(Player& me);

    World _world;
    bool _allowsCheats;
    std::string _player, _login;   // the login is this program's own mark in the database
    int64_t _playerChangesAt = 0;  // by himself, at the earliest
};

// The one message that reaches clients as a kind of its own.
constexpr const char* NewHighScoreMessage = "NewHighScore";  // board, row, rank

}  // namespace host
