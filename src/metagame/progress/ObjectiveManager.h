#pragma once
#include "backend/records/Objective.h"
#include "metagame/Manager.h"

namespace Backend {
struct ProgressObjective;
}
namespace Backend::Request {
namespace AdBoost {
struct AdBoostDailyObjectiveResponse;
}
namespace Objective {
struct ClaimRewardResponse;
struct CancelResponse;
struct RefillResponse;
}  // namespace Objective
}  // namespace Backend::Request

// The objectives of the day: a few slots, and one more for watching a video. The backend counts their progress.
class ObjectiveManager : public Singleton<ObjectiveManager> {
public:
    using Objective = Data::Shared<Data::Objective::ObjectiveData>;
    using ClaimRewardResponse = Backend::Request::Objective::ClaimRewardResponse;
    using CancelResponse = Backend::Request::Objective::CancelResponse;
    using RefillResponse = Backend::Request::Objective::RefillResponse;
    using AdBoostDailyObjectiveResponse = Backend::Request::AdBoost::AdBoostDailyObjectiveResponse;

    Notice<> OnUpdateObjectives;  // a new set, or progress; not for what the player does below

    Data::Objective::ObjectivesUserData& Objectives() const;
    Objective GetObjectiveByID(int id) const;  // of the daily ones
    bool IsObjectiveDone(const Objective& objective) const;
    bool HasDailyObjectiveRewardToClaim() const;

    void GetObjectives(Answer<> onComplete);
    void UpdateObjectives(Data::Objective::ObjectivesUserData data);
    void UpdateObjective(int id, int progress);

    // ---- what the player does ----
    void ClaimReward(int slot, bool isAdObjective, Answer<const ClaimRewardResponse&> onSuccess,
                     FailureAnswer onFailure);
    void CancelObjective(int slot, bool isAdObjective, Answer<const CancelResponse&> onSuccess,
                         FailureAnswer onFailure);
    void RefillObjective(int slot, Answer<const RefillResponse&> onSuccess, FailureAnswer onFailure);
    void ApplyDailyObjectiveAdBoost(Answer<const AdBoostDailyObjectiveResponse&> onSuccess, FailureAnswer onFailure);

    void OnWake() override;
    void OnFrame() override;

private:
    static constexpr float CheckIntervals = 1;  // seconds

    void CheckForObjectives();
    void OnProgress(const Backend::ProgressObjective& counted);
    void Place(const Objective& objective, int slot, bool isAdObjective);

    bool _refreshingUserData = false;
    float _timeSinceLastUserDataChecks = 0;
};
