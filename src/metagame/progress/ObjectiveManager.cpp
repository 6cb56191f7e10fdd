/*
 * Keeps the player's daily objectives, and the extra one tied to a video, in step with the
 * backend. A whole set comes through GetObjectives or with the player's record, a single count
 * through a pushed message, and these raise OnUpdateObjectives. OnFrame asks for a new set once
 * the refill time has passed. The player's actions send a request and, on success, put the
 * returned objective into its slot without raising that notice. The objectives themselves lie in
 * Meta::Player(); the manager adds only a timer, a flag and the notice.
 */
#include "metagame/progress/ObjectiveManager.h"

#include "backend/request/Messages.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"

COMPONENT(ObjectiveManager, Component)

void ObjectiveManager::OnWake() {
    Singleton::OnWake();
    Backend::OnMessage("User_ProgressObjective", this, &ObjectiveManager::OnProgress);
    // The player's record may bring the new day's before they are asked for.
    UserManager::Instance()->OnUserDataCloudLoad.Add(this, [this] { OnUpdateObjectives(); });
}

void ObjectiveManager::OnFrame() {
    _timeSinceLastUserDataChecks += Time::Delta();
    // The timer is reset only when the check goes ahead, so time spent without a backend stays
    // counted and an overdue check runs on the first frame that has one.
    if (_timeSinceLastUserDataChecks <= CheckIntervals || !UserManager::BackendIsAvailable()) return;
    _timeSinceLastUserDataChecks = 0;
    CheckForObjectives();
}

Data::Objective::ObjectivesUserData& ObjectiveManager::Objectives() const { return Meta::Player().Objectives; }

ObjectiveManager::Objective ObjectiveManager::GetObjectiveByID(int id) const {
    for (const auto& [slot, objective] : Objectives().DailyObjectives)
        if (objective && objective->ID == id) return objective;
    return nullptr;
}

// A null objective, or one whose ID the configuration lacks, counts as not done, as there is no
// Count to measure it by.
bool ObjectiveManager::IsObjectiveDone(const Objective& objective) const {
    if (!objective) return false;
    const auto* config = Meta::Config().Objectives.ObjectivesData.Find(objective->ID);
    return config && *config && objective->Progress >= (*config)->Count;
}

bool ObjectiveManager::HasDailyObjectiveRewardToClaim() const {
    for (const auto& [slot, objective] : Objectives().DailyObjectives)
        if (IsObjectiveDone(objective)) return true;
    return IsObjectiveDone(Objectives().AdObjective);
}

// ---- what the backend does ----

void ObjectiveManager::CheckForObjectives() {
    int64_t refillTime = Objectives().NextDailyRefillTime;
    // A refill time of 0 or less asks for nothing. The flag keeps this check, which comes back
    // about once a second, from sending another request while one is open; it is lowered only by
    // the completion callback.
    if (refillTime <= 0 || _refreshingUserData || Meta::ServerNow() < refillTime) return;
    _refreshingUserData = true;
    GetObjectives({this, [this] { _refreshingUserData = false; }});
}

void ObjectiveManager::GetObjectives(Answer<> onComplete) {
    auto take = [this](const Backend::Request::Objective::GetObjectivesResponse& response) {
        UpdateObjectives(response.Objectives);
    };
    Backend::Request::Objective::GetObjectivesRequest().Match(this, take, Meta::PopupOnce).Do(onComplete).Run();
}

void ObjectiveManager::UpdateObjectives(Data::Objective::ObjectivesUserData data) {
    Objectives() = std::move(data);
    OnUpdateObjectives();
}

void ObjectiveManager::UpdateObjective(int id, int progress) {
    const Objective& ofVideo = Objectives().AdObjective;
    // This copies the shared pointer, so the write below reaches the record itself. The video's
    // objective is tried first because GetObjectiveByID searches only the daily ones.
    Objective counted = ofVideo && ofVideo->ID == id ? ofVideo : GetObjectiveByID(id);
    // The count is the new total, not an increment. An unknown ID changes nothing, though the
    // notice still goes out.
    if (counted) counted->Progress = progress;
    OnUpdateObjectives();
}
void ObjectiveManager::OnProgress(const Backend::ProgressObjective& counted) {
    UpdateObjective(counted.Id, counted.Progress);
}

// ---- what the player does ----

void ObjectiveManager::Place(const Objective& objective, int slot, bool isAdObjective) {
    Objective& place = isAdObjective ? Objectives().AdObjective : Objectives().DailyObjectives[slot];
    // A null objective leaves a blank record in the slot, so readers of the slot find an object
    // there and not a null pointer.
    place = objective ? objective : std::make_shared<Data::Objective::ObjectiveData>();
}

void ObjectiveManager::ClaimReward(int slot, bool isAdObjective, Answer<const ClaimRewardResponse&> onSuccess,
                                   FailureAnswer onFailure) {
    auto take = [=, this](const ClaimRewardResponse& response) {
        Meta::Count(Data::Statistic::Stat::DailyObjectives);
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance,
                                   CurrencyUpdateReason::ObjectiveReward);
        Place(response.Objective, slot, isAdObjective);
        Meta::SavePlayer();
    };
    Backend::Request::Objective::ClaimRewardRequest(slot, isAdObjective)
        .Match(this, take)
        .Match(onSuccess, onFailure)
        .Run();
}

void ObjectiveManager::CancelObjective(int slot, bool isAdObjective, Answer<const CancelResponse&> onSuccess,
                                       FailureAnswer onFailure) {
    // Here a failure goes to Popup as well as to onFailure; the other actions hand it to onFailure
    // alone, so their callers decide what to show.
    auto empty = [=, this](const CancelResponse& response) { Place(response.Objective, slot, isAdObjective); };
    Backend::Request::Objective::CancelRequest(slot, isAdObjective)
        .Match(this, empty, Popup)
        .Match(onSuccess, onFailure)
        .Run();
}

void ObjectiveManager::RefillObjective(int slot, Answer<const RefillResponse&> onSuccess, FailureAnswer onFailure) {
    auto fill = [this, slot](const RefillResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, CurrencyUpdateReason::RefillObjective);
        Place(response.Objective, slot, false);
    };
    // The request carries the price that the configuration names now, while the balance stored is
    // the one in the answer.
    const int price = Meta::Config().Objectives.RefreshDailyRezCost;
    Backend::Request::Objective::RefillRequest(slot, price).Match(this, fill).Match(onSuccess, onFailure).Run();
}

void ObjectiveManager::ApplyDailyObjectiveAdBoost(Answer<const AdBoostDailyObjectiveResponse&> onSuccess,
                                                  FailureAnswer onFailure) {
    // The 0 is a filler: Place ignores the slot for the video's objective.
    auto fill = [this](const AdBoostDailyObjectiveResponse& response) { Place(response.Objective, 0, true); };
    Backend::Request::AdBoost::ApplyAdBoostDailyObjective().Match(this, fill).Match(onSuccess, onFailure).Run();
}
