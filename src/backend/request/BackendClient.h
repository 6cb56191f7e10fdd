#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Notice.h"
#include "engine/data/Json.h"
#include "platform/Service.h"

// One question to the hosted backend. Its data cross as JSON text, as over a network.
struct BackendRequest {
    enum class Kind {
        Event,           // a script of the backend; Data holds its attributes
        Registration,    // userName, password, displayName
        Authentication,  // userName, password
        ChangeDetails,   // userName, newPassword
        // All three with syncDisplayName off; AsLink adds three more flags.
        ConnectGooglePlay,  // code, displayName, redirectUri
        ConnectGameCenter,  // publicKeyUrl, salt, signature, timestamp, externalPlayerId, displayName
        ConnectFacebook,    // accessToken
        PlatformFriends,
        // leaderboardShortCode, entryCount, offset, social, friendIds, includeFirst, includeLast,
        // challengeInstanceId, teamIds, teamTypes, dontErrorOnNotSocial
        LeaderboardData,
        LeaderboardEntries,  // leaderboards (codes), player (none: the one signed in)
        // The game sends neither of these.
        LeaderboardAroundMe,  // as LeaderboardData, without offset and challengeInstanceId
        ChallengeEvent,       // as Event, with challengeInstanceId
    };
    Kind Type = Kind::Event;
    std::string EventKey;
    engine::JsonTree Data = engine::JsonTree::object();
    bool IsDurable = false;  // kept for sending again after a lost connection
    static constexpr int UsualTimeLimit = 20'000;
    int TimeLimit = UsualTimeLimit;  // milliseconds until the request counts as failed

    static BackendRequest Event(std::string key) { return {Kind::Event, std::move(key)}; }
    static BackendRequest Of(Kind kind) { return {kind}; }

    // Event attributes are texts, 64-bit integers and objects; flags cross as 0 and 1 there.
    BackendRequest& Set(const std::string& name, engine::JsonTree value) {
        if (Type == Kind::Event && value.is_boolean()) value = int(value.get<bool>());
        Data[name] = std::move(value);
        return *this;
    }
    // A connect request that adds the identity to the signed-in player instead of signing in another.
    BackendRequest& AsLink() {
        return Set("doNotCreateNewPlayer", true).Set("switchIfPossible", false).Set("errorOnSwitch", true);
    }
    // An event, with its attributes set, within one of the backend's own challenges. Those between friends
    // are plain events.
    BackendRequest& InChallenge(const std::string& instanceId) {
        Type = Kind::ChallengeEvent;
        return Set("challengeInstanceId", instanceId);
    }
};

struct BackendReply {
    // {"scriptData": {...}, "error": {...}} and, by kind of request:
    //   registration, authentication, connect: "userId"
    //   platform friends: "friends", a list of {"id", "displayName"}
    //   leaderboard data: "data", "first", "last", lists of rows with "rank", "userId", "userName" and
    //     the members of the board
    //   leaderboard entries: one member for each board code with an entry; "counts" in the script data
    engine::JsonTree Whole = engine::JsonTree::object();

    // None when absent.
    const engine::JsonTree* Member(std::string_view name) const { return engine::Json::Member(Whole, name); }
    const engine::JsonTree* ScriptData() const { return Member("scriptData"); }
    const engine::JsonTree* Error() const { return Member("error"); }
    std::string UserId() const { return engine::Json::Text(Whole, "userId"); }
    std::string Text() const { return engine::Json::Write(Whole); }
};

// The conversation with the hosted backend. Everything runs and calls back on the main thread.
class BackendClient : public Service<BackendClient> {
public:
    using Callback = std::function<void(const BackendReply&)>;

    virtual ~BackendClient() = default;
    virtual bool Available() const = 0;      // connected; asked before every request
    virtual bool Authenticated() const = 0;  // a player is signed in
    // Calls one of the two, once, in a later frame and in the order of the requests: `onError` for a
    // reply with an error object and when the time limit has passed.
    virtual void Send(const BackendRequest& request, Callback onReply, Callback onError) = 0;

    // Messages that nobody asked for. One that a request causes comes after its reply.
    engine::Notice<const std::string& /*code*/, const engine::JsonTree& /*data*/> OnScriptMessage;
    engine::Notice<const std::string& /*board*/, const engine::JsonTree& /*row*/, int64_t /*globalRank*/>
        OnNewHighScore;
    engine::Notice<> OnSessionTerminated;
};
