#pragma once
#include <deque>

#include "backend/request/BackendClient.h"
#include "services/ServicePanel.h"
#include "services/backend/Server.h"

// The hosted backend, inside the game. All players of this computer share its database; each program
// answers for the one who plays in it.
//
// "settings.json" can say:
//   "backend": {"latency": 0.05, "hoursAhead": 192, "cheats": true}
// and, as for the other services, how to answer: "services": {"Backend": {"fail": "offline"}} makes it
// unavailable, "Backend.Shop_BuyGood" means one event and "Backend.Authentication" one other request. When
// "Backend.Login" fails, it is as if the player had signed in elsewhere.
class LocalBackend final : public BackendClient {
public:
    LocalBackend();  // by the settings, with the database in the shared folder
    LocalBackend(host::Server::Options options, float latency);
    ~LocalBackend() override;

    bool Available() const override;
    bool Authenticated() const override { return _server && _server->IsSignedIn() && Available(); }
    void Send(const BackendRequest& request, Callback onReply, Callback onError) override;

    void Step();    // every frame
    void Finish();  // the game ends: what it has sent arrives all the same

    host::Server& TheServer();

private:
    struct Waiting {
        BackendRequest::Kind Kind;
        std::string EventKey, Name, Data;
        Callback OnReply, OnError;
        int64_t Frame;        // asked in this one, so not answered in it
        double Due, Limit;    // real time
        bool IsLost = false;  // done, but the answer is on no way
    };
    void AnswerNext();
    void PassOnMessages();
    void KeepUp();
    void WarnOf(const std::exception& error);

    host::Server::Options _options;
    float _latency;
    std::unique_ptr<host::Server> _server;  // opened by the first request
    std::deque<Waiting> _waiting;
    std::vector<host::Server::Message> _news;  // for the next frame
    double _nextSettling = 0;
    Ref<ServicePanel> _warning;  // about the disk, as long as it shows
};
