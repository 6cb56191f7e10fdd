#pragma once
#include "backend/records/User.h"
#include "backend/request/SocialServices.h"
#include "foundation/Singleton.h"
#include "platform/Answer.h"

// Nearly every screen includes this file, and few read a reply: a new field of one compiles only those again.
struct BackendReply;
namespace Backend {
struct GainXP;
}
namespace Backend::Request {
namespace AdBoost {
struct AdBoostEventTicketResponse;
}
namespace Event {
struct RefillEventTicketsResponse;
}
namespace User {
struct LevelUpResponse;
}
}  // namespace Backend::Request

// The player's account: signs him in, keeps his record, and loads it anew when the backend has changed it.
// It outlives all scenes.
class UserManager : public Singleton<UserManager> {
public:
    using Services = SocialServices::Services;
    enum class Providers { None = 0, Client = 1, Server = 2, All = -1 };  // where his data come from

    // Never none, and its server's part neither. Reloading replaces that part whole; whoever keeps some of
    // it keeps what was.
    Data::Shared<Data::User::User> User = std::make_shared<Data::User::User>();
    std::vector<Services> LinkedServices;  // those that the account can be signed in with, apart from Guest
    bool IsNewUser = false;                // this device knew no player when the game started
    bool CanShowLinkReminder = false;
    bool SessionTerminated = false;  // the backend has signed him out

    // ---- signing in ----
    static bool BackendIsAvailable();
    static bool BackendIsAuthenticated();
    // With the guest account of this device, made if there is none. Replaces a login that still runs, and
    // answers only when it gives up, after a few tries.
    void GuestLogin(Answer<const Failure&> onFailure = [](const Failure&) {});
    // Further routines: they do what is theirs and then answer whoever runs them.
    RoutineOf<BackendReply> Connect(Services service);
    RoutineOf<BackendReply> Link(Services service);
    RoutineOf<BackendReply> Recover(Services service);  // the account that the service belongs to
    void SwitchAccount(Services service);  // the player here makes way; signing in with the service comes next
    bool IsSwitching() const { return _playerBefore != nullptr; }  // until that succeeds
    void UndoSwitch();                                             // he comes back
    void AddService(Services service);  // to his record; OnServicesChanged is the caller's to raise
    bool IsLinkedToExternalService() const { return !LinkedServices.empty(); }

    // ---- the record ----
    std::shared_ptr<IRoutine> Load(Providers from);  // runs already; one reload is out at a time
    void SaveLocal();  // at the end of the frame, so that a reply with many things in it is saved once
    void SaveSettings(const Data::User::Settings& current);  // sent only if they have changed
    void UpdateLastShopState(const Data::Shop::ShopState& state);
    void OnShowLinkReminder();
    void ClaimLinkReward();

    // ---- event tickets ----
    using TicketBoost = Backend::Request::AdBoost::AdBoostEventTicketResponse;
    using TicketRefill = Backend::Request::Event::RefillEventTicketsResponse;
    RoutineOf<TicketBoost> ApplyAdBoostDailyTicket();
    RoutineOf<TicketBoost> ApplyAdBoostWeeklyTicket();
    RoutineOf<TicketRefill> RefillDailyTickets();
    RoutineOf<TicketRefill> RefillWeeklyTickets();

    // ---- experience ----
    static int64_t GetNextLevelXP(int level);
    bool CanLevelUp() const;
    void TryLevelUp();

    // ---- what others want to know ----
    using LevelUpResponse = Backend::Request::User::LevelUpResponse;
    Notice<> OnUserDataCloudLoad;  // the server's part is new
    // For analytics: a new guest account, the player's id, the services of his record, his experience.
    Notice<> OnRegistered, OnSignedIn, OnServicesChanged;
    Notice<int /*amount*/, const std::string& /*reason*/> OnXPGained;
    // The statistics count the levels gained, analytics hears of the new one, and the shop takes the offer, or
    // none, and lists its items anew.
    Notice<const LevelUpResponse&, int /*levels*/, int /*paragonLevels*/> OnLevelUp;

    void OnWake() override;
    void OnFrame() override;
    void OnLateFrame() override { WriteLocal(); }
    void OnDestroyed() override { WriteLocal(); }

private:
    Data::Shared<Data::User::User> LoadLocal();
    void WriteLocal();
    void ReloadServer();
    void MergeServer(Data::Shared<Data::User::Server> fresh);
    void CheckLinkedServices();
    void CheckGuestCredentials();
    void ConfirmGuestAccount();

    Task LogInAsGuest(Answer<const Failure&> onFailure);
    Task TryToSignIn();
    Task Register();
    Task Authenticate();
    RoutineOf<BackendReply> SignInBy(const RoutineOf<BackendReply>& request);
    void OnAuthenticated(const BackendReply& reply);
    void OnPlayerKnown();  // his record is here
    void OnTerminated();

    void OnGainXP(const Backend::GainXP& gain);
    void OnAchievementReached();
    void CheckForEventTickets();
    void ApplyLevelUp(const LevelUpResponse& response);

    Data::Shared<Data::User::User> _toSave;           // in this frame
    bool _isSignedIn = false;                         // all steps of signing in are done
    std::shared_ptr<Data::User::User> _playerBefore;  // while accounts are being switched
    bool _isGuestSession = false;                     // with name and password
    std::optional<Failure> _loginFailure;             // of the newest request of a guest's login

    bool _isReloading = false;
    bool _reloadAgain = false;      // asked for while one was out
    bool _forceLoadServer = false;  // with the next check
    float _timeSinceCheck = 0;

    bool _isLevelingUp = false;
};
