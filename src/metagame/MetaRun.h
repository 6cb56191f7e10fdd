#pragma once
#include <optional>
#include <span>
#include <string>

#include "backend/records/Level.h"
#include "engine/core/Math.h"
#include "foundation/Door.h"
#include "foundation/Failure.h"
#include "platform/Answer.h"

// What the managers of the progression ask of the run.
class MetaRun : public Door<MetaRun> {
public:
    // ---- the moment ----
    virtual bool InPlay() const = 0;
    virtual bool IsInGame() const = 0;                                                 // a level is loaded
    virtual bool IsNormalRun() const = 0;                                              // no event, challenge or replay
    virtual void OnStartLevel(Ref<Object> owner, std::function<void()> listener) = 0;  // every time, until it is gone

    // ---- the course ----
    virtual std::string LevelGUID() const = 0;
    virtual float NewestPatternStart() const = 0;  // as a distance along the level
    virtual Vector2 BallPosition() const = 0;
    virtual std::string DisplayDistance(double distance) const = 0;  // with decimals

    // ---- the ball's values, by stat ----
    virtual std::vector<float> BaseGameplayValues() const = 0;
    virtual void SetBaseGameplayValues(std::span<const float> values) = 0;
    virtual void SetCurrentGameplayValues(std::span<const float> values) = 0;  // and the starting ones

    // ---- the run that has just ended ----
    struct RecordedRun {
        std::string LevelGUID;
        int Seed = 0;
        float Distance = 0;
        Data::Equipment::EquipmentLoadout Loadout;
        std::string GhostID;  // once its ghost is uploaded
    };
    virtual std::optional<RecordedRun> LastRun() const = 0;  // none once it is cleared, or unrecorded
    virtual std::string LastRecording() const = 0;           // as JSON; empty without snapshots
    virtual void UploadChallengeGhost(const RecordedRun& run, Answer<> onSuccess, Answer<const Failure&> onFailure) = 0;

    // ---- ghosts of others ----
    // Anew from the backend, to run beside the player or, `onMainVazi`, to be watched.
    virtual void LoadGhost(const std::string& ghostID, int clientVersion, bool onMainVazi, Answer<> onLoaded,
                           Answer<const Failure&> onFailure) = 0;
    virtual void UpdateGhost(const std::string& ghostID, const Data::Shared<Data::Level::GhostData>& ghost) = 0;
};
