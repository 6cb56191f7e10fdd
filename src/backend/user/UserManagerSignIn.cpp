// How players sign in, and what their account needs so that they can do so again.
#include <algorithm>

#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/data/Digest.h"

using namespace Backend::Request::User;

namespace {

// GuestLogin and SwitchAccount stop a running login by this name, so it must be the one under
// which the login was started.
const char* const GuestLoginTask = "guest login";

// The backend's names for the services that an account can be linked to.
const OrderedMap<std::string, UserManager::Services> ServiceCodes = {
    {"GP", UserManager::Services::GooglePlay},
    {"GC", UserManager::Services::GameCenter},
    {"FB", UserManager::Services::Facebook},
};

// After such a failure HasGuestAccount stays as it was, false, so a later CheckGuestCredentials
// tries again.
void WarnOfCredentials(const Failure& failure) {
    Log::Warning("Failed to set guest account credentials: {} - {}", NameOf(failure.Code), failure.Message);
}

}  // namespace

bool UserManager::BackendIsAvailable() { return BackendClient::Current().Available(); }
// Static, so it may be asked when there is no manager; that counts as not signed in.
bool UserManager::BackendIsAuthenticated() {
    return Instance() && Instance()->_isSignedIn && BackendClient::Current().Authenticated();
}

// ---- as a guest ----

void UserManager::GuestLogin(Answer<const Failure&> onFailure) {
    if (UserSurroundings::Current().IsEditingPatterns()) return;
    StopTasks(GuestLoginTask);
    StartTask(LogInAsGuest(std::move(onFailure)), GuestLoginTask);
}

Task UserManager::LogInAsGuest(Answer<const Failure&> onFailure) {
    while (!BackendIsAvailable()) co_await RealSeconds(1);

    // All three are needed. A name and password without a player id mean that registering was
    // never confirmed: such a player counts as new, but keeps the pair, and TryToSignIn registers
    // him with it.
    bool isReturning = !User->BackendPlayerID.empty() && !User->Username.empty() && !User->Password.empty();
    if (!isReturning) Log::Info("No saved user, creating one...");
    bool mustAsk = !isReturning || User->Server->ConsentAnalytics == Consent::Unspecified;
    UserSurroundings::Current().AskForAnalyticsConsent(mustAsk);
    while (UserSurroundings::Current().IsAskingForAnalyticsConsent()) co_await NextFrame();

    if (isReturning) {
        Log::Info("Authenticating existing user:{}", User->Username.substr(0, 4));
    } else if (User->Username.empty() || User->Password.empty()) {
        // Kept from now on: should this login be replaced by another while the backend makes the account,
        // the other one gets the same.
        User->BackendPlayerID.clear();
        User->Username = NewIdentifier();
        User->Password = NewIdentifier();
    }
    // Three tries, with a wait after each failure, the last one too: onFailure comes after 1 + 2 +
    // 4 = 7 seconds of waiting, plus the time of the requests.
    for (float wait : {1.f, 2.f, 4.f}) {
        co_await TryToSignIn();
        if (!_loginFailure) co_return;
        co_await RealSeconds(wait);
    }
    onFailure(*_loginFailure);
}

// An account that the backend does not know, or not any more, is registered once.
Task UserManager::TryToSignIn() {
    // Only an unknown user name leads on to Register. Any other failure, such as a lost
    // connection, ends this try and leaves the account alone, for the next try to authenticate
    // again.
    if (!User->BackendPlayerID.empty()) {
        co_await Authenticate();
        if (!_loginFailure || _loginFailure->Message.find(Backend::UnknownUserName) == std::string::npos) co_return;
    }
    co_await Register();
    // Registering does not sign in yet. Register has cleared _loginFailure here, so the outcome of
    // Authenticate becomes that of the whole try.
    if (!_loginFailure) co_await Authenticate();
}

Task UserManager::Register() {
    auto request = Backend::Request::User::Register(User->Username, User->Password).Run();
    co_await Routine::Yield(request);
    // Cleared only once the answer is here, then set again if it is a failure: LogInAsGuest and
    // TryToSignIn read success from its being empty.
    _loginFailure.reset();
    request->Result().Match(
        [this](const BackendReply& reply) {
            Log::Info("Register: SUCCESS");
            // The id marks the account as made: with it saved, the next login authenticates
            // instead of registering. It is set before the notices, whose listeners may read it.
            User->BackendPlayerID = reply.UserId();
            AddService(Services::Guest);
            SaveLocal();
            OnRegistered();
            OnServicesChanged();
        },
        [this](const Failure& failure) {
            Log::Warning("Register: FAILED; Code:{}; Message:{}", NameOf(failure.Code), failure.Message);
            _loginFailure = failure;
        });
}

Task UserManager::Authenticate() {
    auto request = Backend::Request::User::Authenticate(User->Username, User->Password).Run();
    co_await Routine::Yield(request);
    _loginFailure.reset();
    request->Result().Match(
        [this](const BackendReply& reply) {
            // Set before OnAuthenticated, which starts a load and may notify others:
            // CheckGuestCredentials decides by this flag whether name and password are already
            // known to work.
            _isGuestSession = true;
            OnAuthenticated(reply);
        },
        [this](const Failure& failure) {
            Log::Warning("Authenticate: FAILED; Code:{}; Message:{}", NameOf(failure.Code), failure.Message);
            _loginFailure = failure;
        });
}

// ---- with a sign-in service ----

RoutineOf<BackendReply> UserManager::Connect(Services service) {
    return SignInBy(Backend::Request::User::Connect(service));
}
// Adds the service to the account already signed in, so it skips SignInBy and its OnAuthenticated.
// Recover passes true instead and does sign in, as the account may be another.
RoutineOf<BackendReply> UserManager::Link(Services service) { return Backend::Request::User::Link(service, false); }
RoutineOf<BackendReply> UserManager::Recover(Services service) {
    return SignInBy(Backend::Request::User::Link(service, true));
}

// A service may take its time. Once another player is here, it signs nobody in any more.
RoutineOf<BackendReply> UserManager::SignInBy(const RoutineOf<BackendReply>& request) {
    // Compares the record object, not an id: SwitchAccount puts a new object into User, which ends
    // the wait below with Canceled. Holding the old one also keeps its address from being used
    // again.
    auto isWanted = [player = User] { return Instance() && Instance()->User == player; };
    auto giveUp = [] { return Routine::Failure<BackendReply>({FailureCodes::Canceled, "Another player is here."}); };
    auto unlessTooLate = Routine::Any<BackendReply>({Routine::While(isWanted).Chain(giveUp), request});
    return unlessTooLate.Match(this, [this](const BackendReply& reply) {
        _isGuestSession = false;
        OnAuthenticated(reply);
    });
}

void UserManager::SwitchAccount(Services service) {
    // A guest login still running would go on with whatever User points to, and so register the
    // empty record that comes next.
    StopTasks(GuestLoginTask);
    _playerBefore = std::exchange(User, std::make_shared<Data::User::User>());
    User->Services = {int(service)};
    _isSignedIn = false;
    IsNewUser = false;
    UserSurroundings::Current().UpdateAnalyticsConsent();  // what the player before has allowed is over
}

// Only while IsSwitching, or User would become null. The record is back, but _isSignedIn stays
// false until he signs in again.
void UserManager::UndoSwitch() { User = std::exchange(_playerBefore, nullptr); }

// ---- the session ----

void UserManager::OnAuthenticated(const BackendReply& reply) {
    // From here the switch is final, and UndoSwitch has nobody to bring back.
    _playerBefore.reset();
    User->BackendPlayerID = reply.UserId();
    Load(Providers::Server);
    _isSignedIn = true;
    SessionTerminated = false;
    // The ids match if the record kept here is already his. After SwitchAccount the server's part
    // is blank, so the ids differ and OnPlayerKnown has to wait for the load.
    if (User->Server->BackendPlayerID == User->BackendPlayerID) OnPlayerKnown();  // else with his record
}

void UserManager::OnPlayerKnown() {
    // Consent comes first, so that those who hear OnSignedIn already work under what this player
    // has allowed.
    UserSurroundings::Current().UpdateAnalyticsConsent();
    OnSignedIn();
}

void UserManager::OnTerminated() {
    SessionTerminated = true;
    _isSignedIn = false;
}

// ---- what the account can be signed in with ----

void UserManager::AddService(Services service) {
    // Keeps each service once, however often it is added.
    if (!std::ranges::count(User->Services, int(service))) User->Services.push_back(int(service));
}

void UserManager::CheckLinkedServices() {
    LinkedServices.clear();
    // Codes that ServiceCodes does not list are passed over. LinkedServices is built anew each
    // time, while the record's own Services only gains entries here.
    for (const auto& [code, id] : User->Server->ExternalIDs) {
        const Services* service = ServiceCodes.Find(code);
        if (!service) continue;
        LinkedServices.push_back(*service);
        AddService(*service);
    }
    OnServicesChanged();
    // He was promised it, and the backend did not answer.
    if (IsLinkedToExternalService() && !User->Server->ClaimedLinkReward) ClaimLinkReward();
    // Level 3 is the first at which the reminder can show.
    CanShowLinkReminder = !User->HasSeenLinkReminder && !IsLinkedToExternalService() && User->Server->Level > 2;
}

// Every account can also be signed in as a guest.
void UserManager::CheckGuestCredentials() {
    if (User->Server->HasGuestAccount) return;
    // He signed in with name and password, so they exist; the backend only has to note it.
    if (_isGuestSession) return ConfirmGuestAccount();

    std::string username = NewIdentifier(), password = NewIdentifier();
    // The new pair goes into the record only after the backend has accepted it. Stored earlier, a
    // failed request would leave the player with credentials that do not work.
    SetUsernamePassword(username, password)
        .Match(
            this,
            [=, this, asked = User] {
                // If accounts were switched meanwhile, the pair belongs to the player before and
                // must not land in the new record.
                if (asked != User) return;
                User->Username = username;
                User->Password = password;
                AddService(Services::Guest);
                SaveLocal();
                OnServicesChanged();
                ConfirmGuestAccount();
            },
            WarnOfCredentials)
        .Run();
}

void UserManager::ConfirmGuestAccount() {
    // Holds on to the server's part it asked about, so a switch in the meantime cannot mark
    // another player's record.
    GuestAccountPresent()
        .Match(
            this, [server = User->Server] { server->HasGuestAccount = true; }, WarnOfCredentials)
        .Run();
}
