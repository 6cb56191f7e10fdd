/*
 * Keeps the player's record: it reads it from the local file, merges in what the backend sends and
 * saves it again. OnWake loads the file, and OnFrame then runs the regular checks about once a
 * second. Load asks the backend through ReloadServer, and MergeServer takes the answer over.
 * Messages from the backend change the record directly or ask for a reload, which OnFrame starts.
 */
#include "backend/user/UserManager.h"

#include "backend/cache/LocalDataPersistor.h"
#include "backend/request/Messages.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/data/Files.h"
#include "presentation/audio/SavedVolumes.h"

COMPONENT(UserManager, Component)

using namespace Backend::Request::User;

namespace {
const char* const DataPath = "game.json";
constexpr float CheckInterval = 1;  // seconds of the game's time

// Totals only grow, and what was counted while the answer was on its way is not in it.
template <class Totals>
void KeepHigher(const Totals& counted, Totals& fresh) {
    // With 12 counted here and 10 in the answer, 12 stays. A total that the answer lacks counts as
    // 0 there and is put in; one that only the answer has is left as it is.
    for (const auto& [what, total] : counted) fresh[what] = std::max(fresh.ValueOr(what, 0), total);
}

}  // namespace

void UserManager::OnWake() {
    Singleton::OnWake();
    // The record must be there before the language is set and before a message can arrive, since
    // both use it.
    User = LoadLocal();
    UserSurroundings::Current().InitLanguage();  // reads the record from here
    BackendClient::Current().OnSessionTerminated.Add(this, &UserManager::OnTerminated);
    Backend::OnMessage("User_GainXP", this, &UserManager::OnGainXP);
    Backend::OnMessage("User_AchievementReached", this, &UserManager::OnAchievementReached);
}

void UserManager::OnFrame() {
    if (!GameConfigurationManager::IsInitialized()) return;
    _timeSinceCheck += Time::Delta();
    // The time goes on adding up while the backend is away, so the checks run in the first frame
    // after it is back.
    if (_timeSinceCheck <= CheckInterval || !BackendIsAvailable()) return;
    _timeSinceCheck = 0;

    CheckForEventTickets();
    if (UserSurroundings::Current().IsLevelsMenuFree()) TryLevelUp();
    // The wish is cleared as it is read, so several messages since the last check lead to one
    // load.
    if (std::exchange(_forceLoadServer, false)) Load(Providers::Server);
}

// ---- the file ----

Data::Shared<Data::User::User> UserManager::LoadLocal() {
    // A save that still waits is written first, or the file would give back an older record than
    // the one in memory.
    WriteLocal();
    std::string text = LocalDataPersistor::LoadLocal(DataPath);
    try {
        if (auto user = Json::Deserialize<Data::Shared<Data::User::User>>(text)) {
            // Other methods use User->Server without a check, so a file that lacks it gets an
            // empty one.
            if (!user->Server) user->Server = std::make_shared<Data::User::Server>();
            return user;
        }
    } catch (const JsonError&) {
        // The unreadable file is put out of the way before a new record is begun, so the next save
        // does not write over it.
        Files::SetAside(DataPath);  // the error is not logged: it may quote his password
    }
    IsNewUser = true;
    return std::make_shared<Data::User::User>();
}

// Only notes the record. It is turned into text in WriteLocal, so changes made until then are
// saved too, and several calls cost one write.
void UserManager::SaveLocal() { _toSave = User; }

void UserManager::WriteLocal() {
    if (auto record = std::exchange(_toSave, nullptr)) LocalDataPersistor::SaveLocal(Json::Serialize(record), DataPath);
}

void UserManager::UpdateLastShopState(const Data::Shop::ShopState& state) {
    User->LastShopState = state;
    SaveLocal();
}

void UserManager::OnShowLinkReminder() {
    CanShowLinkReminder = false;
    User->HasSeenLinkReminder = true;
    SaveLocal();
}

// ---- the backend's part ----

std::shared_ptr<IRoutine> UserManager::Load(Providers from) {
    auto local = HasOneFlag(from, Providers::Client) ? LoadLocal() : nullptr;
    // The account may be known to the record in memory or only to the file. Without one there is
    // nothing to ask the backend for, and the file's record, if read, is taken instead.
    bool hasAccount = !User->BackendPlayerID.empty() || (local && !local->BackendPlayerID.empty());
    if (HasOneFlag(from, Providers::Server) && hasAccount) {
        ReloadServer();
        // Ends when the reload is over. The reference is checked because the manager may be gone
        // before that.
        return Routine::While([manager = Ref(this)] { return manager && manager->_isReloading; }).Run();
    }
    if (local) User = local;
    return Routine::Success().Run();
}

void UserManager::ReloadServer() {
    // While one request is on its way, another call only sets _reloadAgain. Three calls in a row
    // thus make one request now and one more after its answer, which may be too old for the later
    // callers.
    _reloadAgain = std::exchange(_isReloading, true);
    if (_reloadAgain) return;
    Backend::Request::User::Load()
        .Do(this, [this] { _isReloading = false; })
        .Match(
            this,
            [this, asked = User](const LoadUserResponse& response) {
                // Compares the record itself, not its contents: a User replaced since the request
                // must not receive this answer.
                if (asked != User) return;  // he has left in the meantime
                if (response.ServerData)
                    MergeServer(response.ServerData);
                else
                    Popup({FailureCodes::Server_FailedToGetUserServerData, {}});
            },
            Popup)
        .Do(this,
            [this] {
                // By way of Load: after a switch of accounts the backend still answers for the player before.
                if (std::exchange(_reloadAgain, false)) Load(Providers::Server);
            })
        .Run();
}

void UserManager::MergeServer(Data::Shared<Data::User::Server> fresh) {
    const auto& events = GameConfigurationManager::Instance()->Events;
    auto reportGain = [](CurrencyType ticket, int amount, int maximum, CurrencyUpdateReason reason) {
        // Must run before the record is replaced, as it compares with the old wallet. With a
        // maximum of 5, going from 2 to 3 is told as a natural gain of 1; from 5 to 6 is not,
        // because a full wallet gains nothing by itself. The new amount comes with the record in
        // either case.
        int before = Currencies::GetCurrency(ticket);
        if (amount > before && before < maximum) Currencies::UpdateCurrency(ticket, amount, reason);
    };
    reportGain(CurrencyType::DailyTicket, fresh->Currencies.DailyTicket, events.MaxDailyEventTicket,
               CurrencyUpdateReason::NaturalDailyTicketGain);
    reportGain(CurrencyType::WeeklyTicket, fresh->Currencies.WeeklyTicket, events.MaxWeeklyEventTicket,
               CurrencyUpdateReason::NaturalWeeklyTicketGain);

    // Totals and lessons are kept only for the same player. Without this check, those of the one
    // before would pass into another account.
    const bool isNewHere = User->Server->BackendPlayerID != fresh->BackendPlayerID;
    if (!isNewHere) {
        KeepHigher(User->Server->Stats.AllStats, fresh->Stats.AllStats);
        KeepHigher(User->Server->Stats.CheckpointStats, fresh->Stats.CheckpointStats);
        // Nor does he forget a lesson that the backend has not heard of.
        fresh->Tutorials.CompletedTutorials |= User->Server->Tutorials.CompletedTutorials;
    }
    User->Server = std::move(fresh);
    if (isNewHere) {
        // Language and volumes are settings of the player, so they are set again once his record
        // is in place, and before listeners hear of him.
        UserSurroundings::Current().InitLanguage();
        SavedVolumes::Current().Restore();
        OnPlayerKnown();
    }
    CheckLinkedServices();
    CheckGuestCredentials();
    SaveLocal();
    // Told last, so listeners find the merged record in place and already noted for saving.
    OnUserDataCloudLoad();
}

void UserManager::SaveSettings(const Data::User::Settings& current) {
    Data::User::Settings& known = User->Server->Settings;
    if (known == current) return;
    // `known` refers into the record, so this changes it at once. If the backend refuses, the
    // player sees a popup, but the new settings stay here.
    known = current;
    SaveLocal();
    Backend::Request::User::SaveSettings(current).Match(nullptr, Popup).Run();
}

void UserManager::ClaimLinkReward() {
    Backend::Request::User::ClaimLinkRewardRequest()
        .Match(
            this,
            [this](const ClaimLinkRewardResponse& response) {
                User->Server->ClaimedLinkReward = true;
                // The total is written, not the awarded amount added, so a balance that was out of
                // step here is put right as well.
                Currencies::UpdateCurrency(CurrencyType::Rez, response.RezTotal, CurrencyUpdateReason::LinkReward);
            },
            [](const Failure& failure) { Log::Warning("{}: {}", NameOf(failure.Code), failure.Message); })
        .Run();
}

// ---- what the backend tells ----

void UserManager::OnGainXP(const Backend::GainXP& gain) {
    // The total is taken as it comes; the amount gained is only passed on to listeners.
    User->Server->XP = gain.Total;
    OnXPGained(gain.Amount, gain.Reason);
}

void UserManager::OnAchievementReached() {
    // The reload is left to OnFrame. Starting the time again gives it more than a second from the
    // last such message, so messages close together share one load.
    _forceLoadServer = true;
    _timeSinceCheck = 0;
}
