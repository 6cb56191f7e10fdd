/*
 * Answers backend requests inside the process through a host::Server, with delays and failures
 * taken from the settings and StandIn. Send only queues a request as text. A Loop callback in the
 * input phase then runs Step on each living backend, which passes on messages, does the upkeep and
 * answers from the front of the queue. Messages gathered in _news halt further answers until the
 * next Step has delivered them. Finish carries out what is still queued, without calling anyone
 * back.
 */
#include "services/backend/LocalBackend.h"

#include <utility>

#include "backend/request/Contract.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "foundation/Engine.h"
#include "services/ServicePanel.h"
#include "services/StandIn.h"

using Kind = BackendRequest::Kind;
ENUMERATION(BackendRequest::Kind, Event, Registration, Authentication, ChangeDetails, ConnectGooglePlay,
            ConnectGameCenter, ConnectFacebook, PlatformFriends, LeaderboardData, LeaderboardEntries)

namespace {

// Built on first call, so a backend created during static initialisation finds the list ready.
std::vector<LocalBackend*>& Running() {
    static std::vector<LocalBackend*> running;
    return running;
}

const bool isJoined = [] {
    Loop::Join(Loop::Phase::Input, 100, [] {
        for (size_t i = 0; i < Running().size(); ++i) Running()[i]->Step();  // callbacks may make and end others
    });
    return true;
}();

// A missing "backend" entry gives an empty object, so the constructor's lookups need no check of
// their own.
JsonTree Setting() {
    const JsonTree* setting = Json::Member(Preferences::Settings(), "backend");
    return setting ? *setting : JsonTree::object();
}

}  // namespace

// The hours are multiplied before the cast, so fractions count: 0.5 gives half of host::Hour.
LocalBackend::LocalBackend()
    : LocalBackend({Files::SharedFolder() + "/backend.db", int64_t(Json::Number(Setting(), "hoursAhead") * host::Hour),
                    Json::Flag(Setting(), "cheats")},
                   float(Json::Number(Setting(), "latency", 0.05))) {}

LocalBackend::LocalBackend(host::Server::Options options, float latency)
    : _options(std::move(options)), _latency(latency) {
    Running().push_back(this);
}

LocalBackend::~LocalBackend() { std::erase(Running(), this); }

// Opens the server on first use, so a repair of the database is reported once. If opening throws,
// _server stays empty and the next call tries again.
host::Server& LocalBackend::TheServer() {
    if (_server) return *_server;
    _server = std::make_unique<host::Server>(_options);
    switch (_server->Home().Database.Repaired()) {
        case host::Store::Repair::None: break;
        case host::Store::Repair::FromCopy: ServicePanel::Warn("Storage_Restored"); break;
        case host::Store::Repair::Anew: ServicePanel::Warn("Storage_Lost"); break;
    }
    return *_server;
}

bool LocalBackend::Available() const { return !StandIn::Of("Backend").Fail; }

void LocalBackend::Send(const BackendRequest& request, Callback onReply, Callback onError) {
    std::string name = "Backend." + (request.Type == Kind::Event ? request.EventKey : NameOf(request.Type));
    double now = Time::RealNow();
    // TimeLimit is in milliseconds, the clock in seconds. Sent at 100 with latency 0.05, no
    // lateness and a limit of 10000, a request is due at 100.05 and expires at 110.
    _waiting.push_back({request.Type, request.EventKey, name, Json::Write(request.Data), std::move(onReply),
                        std::move(onError), Time::FrameCount(), now + _latency + StandIn::Of(name).Late,
                        now + request.TimeLimit / 1000.0});
}

// ---- every frame ----

void LocalBackend::Step() {
    PassOnMessages();
    KeepUp();
    // What the answers ask for in turn waits for another frame. No answer overtakes a message: the totals in
    // that would undo it.
    for (size_t count = _waiting.size(); count > 0 && _news.empty(); --count) {
        const Waiting& next = _waiting.front();
        // Only the front is looked at, so a request not yet due holds back those behind it.
        // Reaching the limit also ends the wait, and AnswerNext then reports the timeout.
        if (next.Frame >= Time::FrameCount() || (next.Due > Time::RealNow() && next.Limit > Time::RealNow())) break;
        AnswerNext();
    }
}

void LocalBackend::Finish() {
    for (const Waiting& sent : std::exchange(_waiting, {})) {
        const StandIn::Behaviour behaviour = StandIn::Of(sent.Name);
        if (!behaviour.Fail && !behaviour.Silent) TheServer().Answer(sent.Kind, sent.EventKey, sent.Data);
    }
}

void LocalBackend::AnswerNext() {
    // Taken out of the queue before anything runs, because the callback may call Send and change
    // _waiting.
    Waiting next = std::move(_waiting.front());
    _waiting.pop_front();
    StandIn::Behaviour behaviour = StandIn::Of(next.Name);
    BackendReply reply;
    try {
        // A lost request is carried out once. The exchange marks it, so later rounds only wait for
        // its limit.
        if (behaviour.Lost && !std::exchange(next.IsLost, true))
            TheServer().Answer(next.Kind, next.EventKey, next.Data);
        const bool isSilent = behaviour.Silent || next.IsLost;
        // Step's count is fixed before its loop, so a silent request goes round once a frame
        // instead of spinning.
        if (isSilent && next.Limit > Time::RealNow())
            return _waiting.push_back(std::move(next));  // nobody waits for its turn
        if (isSilent || next.Due > next.Limit)
            reply.Whole["error"] = {{"DETAILS", Backend::NoReplyInTime}};
        else if (behaviour.Fail)
            reply.Whole["error"] = {{"DETAILS", *behaviour.Fail}};
        else
            reply.Whole = Json::Parse(TheServer().Answer(next.Kind, next.EventKey, next.Data));
        // Authenticated() is true only with a server present, so _server can be used directly.
        if (Authenticated()) _news = _server->TakeMessages();
    } catch (const std::exception& error) {
        WarnOf(error);
        // A filled reply means that only fetching the messages failed, so the player still gets
        // the real answer.
        if (reply.Whole.empty())
            reply.Whole["error"] = {{"DETAILS", "the backend cannot run"}};  // what is done stays done
    }
    const Callback& callback = reply.Error() ? next.OnError : next.OnReply;
    // Kept apart from the block above, so an exception in the callback is not taken for a failure
    // of the backend.
    try {
        if (callback) callback(reply);
    } catch (...) {
        Log::CaughtException("the answer of the backend");
    }
}

// Only the player can make room on his disk.
void LocalBackend::WarnOf(const std::exception& error) {
    Log::Error("the backend cannot run: {}", error.what());
    const auto* cause = dynamic_cast<const host::StoreError*>(&error);
    if (cause && !cause->IsDamage() && !_warning) _warning = ServicePanel::Warn("Storage_Full", Files::SharedFolder());
}

void LocalBackend::PassOnMessages() {
    // _news is emptied first, so the handlers run on a list that nothing else changes.
    for (const host::Server::Message& message : std::exchange(_news, {})) {
        if (message.Code != host::NewHighScoreMessage)
            OnScriptMessage(message.Code, message.Data);
        else
            OnNewHighScore(Json::Text(message.Data, "board"), message.Data["row"], Json::Integer(message.Data, "rank"));
    }
}

// Once a second others may have spoken, offers may have ended, tickets have come back.
void LocalBackend::KeepUp() {
    if (!Authenticated() || Time::RealNow() < _nextSettling) return;
    // Set before the work, so a failing store is tried again after a second and not every frame.
    _nextSettling = Time::RealNow() + 1;
    try {
        bool isLost = StandIn::Of("Backend.Login").Fail.has_value();
        if (isLost) _server->SignOut();
        if (isLost || !_server->KeepsLogin()) return OnSessionTerminated();
        _server->Settle();
        // Step has passed on the old messages just before, so this assignment drops none.
        _news = _server->TakeMessages();
    } catch (const std::exception& error) {
        Log::ErrorOnce("the backend cannot keep up: {}", error.what());
    }
}
