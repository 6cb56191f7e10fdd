/*
 * Builds the requests that sign a player in, by name and password or by a sign-in service. Connect
 * and Link share Identify, which runs the steps of the chosen service, collects its proof and puts
 * it into a request made by the function they pass in. They differ only in that function: Link
 * marks the request as a link and may send the player's present name.
 */
#include "backend/request/UserRequests.h"

#include "backend/user/UserManager.h"
#include "engine/data/Digest.h"
#include "engine/data/Preferences.h"

namespace Backend::Request::User {

using Kind = BackendRequest::Kind;
using SocialServices::Services;

RoutineOf<BackendReply> Register(const std::string& username, const std::string& password) {
    // The user name serves as the first display name too.
    return ToRoutine(BackendRequest::Of(Kind::Registration)
                         .Set("userName", username)
                         .Set("password", password)
                         .Set("displayName", username));
}
RoutineOf<BackendReply> Authenticate(const std::string& username, const std::string& password) {
    return ToRoutine(BackendRequest::Of(Kind::Authentication).Set("userName", username).Set("password", password));
}
RoutineOf<BackendReply> SetUsernamePassword(const std::string& username, const std::string& password) {
    return ToRoutine(BackendRequest::Of(Kind::ChangeDetails).Set("userName", username).Set("newPassword", password));
}

namespace {

std::string Base64(const std::vector<uint8_t>& bytes) {
    // Pointer and size are passed together, so zero bytes within the data do not cut it short.
    return ToBase64({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

constexpr auto LongestSignIn = 60s;  // the player may have to type there; some services never answer

// Signs in at the service, waiting between the steps as it needs, and ends with the request that `connect`
// makes of a kind. That is called last, when all that it may want to know is there.
template <class F>
RoutineOf<BackendReply> Identify(Services service, F connect) {
    // Timeout stands before the last Chain, so the limit is for the service's steps and not for
    // the backend's request. The fixed delays count towards it: for GooglePlay 1 + 1 + 2 + 1 = 5
    // of the 60 seconds, for GameCenter 2 + 1 = 3.
    switch (service) {
        case Services::GooglePlay:
            // Initialize does not report its outcome, hence the pause after it. Disconnecting
            // before Connect makes the sign-in start from a signed-out service, and the code can
            // be read only after Connect.
            return SocialServices::GooglePlay::Initialize()
                .Delay(1s)
                .Chain([] { return SocialServices::GooglePlay::Disconnect(); })
                .Delay(1s)
                .Chain([] { return SocialServices::GooglePlay::Connect(); })
                .Delay(2s)
                .Chain([] { return SocialServices::GooglePlay::GetAuthCode(); })
                .Delay(1s)
                .Timeout(LongestSignIn)
                .Chain([connect](const std::string& code) {
                    return ToRoutine(connect(Kind::ConnectGooglePlay)
                                         .Set("code", code)
                                         .Set("redirectUri", Preferences::Setting("googlePlayRedirectUri")));
                });
        case Services::GameCenter:
            return SocialServices::GameCenter::Connect()
                .Delay(2s)
                .Chain([] { return SocialServices::GameCenter::GetSignature(); })
                .Delay(1s)
                .Timeout(LongestSignIn)
                .Chain([connect](const SignIn::Signature& signature) {
                    // Salt and signature are raw bytes and travel as Base64 text. The timestamp
                    // belongs to what was signed, so it has to be the one that came with this
                    // signature.
                    return ToRoutine(connect(Kind::ConnectGameCenter)
                                         .Set("publicKeyUrl", signature.PublicKeyUrl)
                                         .Set("salt", Base64(signature.Salt))
                                         .Set("signature", Base64(signature.Bytes))
                                         .Set("timestamp", signature.Timestamp)
                                         .Set("externalPlayerId", SignIn::Of(SignIn::Provider::GameCenter).Id()));
                });
        case Services::Facebook:
            // Without the Disconnect, GetToken would hand back the token of a login still in force
            // and the player could not choose another account. Connect only initializes; the login
            // itself happens in GetToken.
            return SocialServices::Facebook::Disconnect()
                .Chain([] { return SocialServices::Facebook::Connect(); })
                .Chain([] { return SocialServices::Facebook::GetToken(); })
                .Timeout(LongestSignIn)
                .Chain([connect](const std::string& token) {
                    return ToRoutine(connect(Kind::ConnectFacebook).Set("accessToken", token));
                });
        // A guest has no service to ask, so he ends in the failure below, as does a value outside
        // the enumeration.
        case Services::Guest: break;
    }
    return Routine::Failure<BackendReply>(
        {FailureCodes::Social_InvalidService, "Service " + NameOf(service) + " is not supported."});
}

// Facebook tells the name itself.
BackendRequest ConnectAs(Kind kind, const std::string& displayName) {
    BackendRequest request = BackendRequest::Of(kind).Set("syncDisplayName", false);
    if (kind != Kind::ConnectFacebook) request.Set("displayName", displayName);
    return request;
}

}  // namespace

RoutineOf<BackendReply> Connect(Services service) {
    return Identify(service, [](Kind kind) { return ConnectAs(kind, "Player"); });
}
RoutineOf<BackendReply> Link(Services service, bool defaultDisplayName) {
    return Identify(service, [defaultDisplayName](Kind kind) {
        // Identify calls this after the service's steps, so the name is the one in the record at
        // that moment, not the one when Link was called.
        const Data::User::Server& player = *UserManager::Instance()->User->Server;
        return ConnectAs(kind, defaultDisplayName ? "Player" : player.DisplayName).AsLink();
    });
}

}  // namespace Backend::Request::User
