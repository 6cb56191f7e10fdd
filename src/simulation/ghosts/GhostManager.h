#pragma once
#include "backend/records/Level.h"
#include "foundation/Failure.h"
#include "foundation/Singleton.h"
#include "platform/Answer.h"
#include "simulation/ghosts/PlaybackData.h"

namespace Backend::Request::Ghost {
struct GetGhostResponse;
struct SaveGhostResponse;
}  // namespace Backend::Request::Ghost

class IRoutine;
class Vazi;
class VaziPlaybackPlayer;
class VaziPlaybackRecorder;

// Recorded runs: keeps the player's last one, and plays those of others as a ghost ball beside his, or on
// his own ball to be watched.
class GhostManager : public Singleton<GhostManager> {
public:
    using Recording = std::shared_ptr<const PlaybackData::VaziPlaybackData>;
    using GhostData = Data::Shared<Data::Level::GhostData>;
    using OnLoad = Answer<>;
    using OnFail = Answer<const Failure&>;

    Ref<Vazi> VaziTemplate;
    Ref<SceneObject> VaziParent;

    std::string LastRecordingGhostID;  // once the last recording was uploaded

    // ---- recording ----
    void StartRecording();
    void StopRecording();
    bool IsRecording() const;
    Recording GetCurrentRecording() const;
    Recording GetLastRecording() const { return _lastRecording; }
    void UploadGhost(Data::Level::GhostDataType type, const std::string& levelID, int seed, float distance,
                     Answer<const Backend::Request::Ghost::SaveGhostResponse&> onSuccess, OnFail onFailure);
    void UploadAnalyticalGhost(const std::string& levelID, int seed, float distance);

    // ---- loading ----
    // A run that only wants a ghost beside it starts without one when there is none: then `onLoad` is called
    // for every outcome. Only a replay on the player's own ball can fail.
    std::shared_ptr<IRoutine> LoadGhost(const std::string& ghostID, OnLoad onLoad, OnFail onFail, bool forceFetch,
                                        bool onMainVazi, int clientVersion);
    // From the backend, past the cache.
    std::shared_ptr<IRoutine> FetchGhost(const std::string& ghostID,
                                         Answer<const Backend::Request::Ghost::GetGhostResponse&> onSuccess,
                                         OnFail onFailure);
    std::shared_ptr<IRoutine> LoadAnalyticalGhost(const std::string& ghostID, Answer<const GhostData&> callback,
                                                  OnFail onFail, bool onMainVazi);
    void UpdateGhost(const std::string& ghostID, GhostData ghostData) { _cache[ghostID] = std::move(ghostData); }

    // ---- playing ----
    void InitGhost();
    void PlayGhost();
    void StopGhost();
    void ClearGhost();
    void PlayReplayOnMainVazi();
    void StopReplayOnMainVazi(bool clearGhostData);

private:
    struct Wish {
        std::string GhostID;
        OnLoad Loaded;
        OnFail Failed;
        bool OnMainVazi;
        std::optional<int> ClientVersion;  // none: that of the ghost
    };

    static Vazi* PlayerVazi();
    static VaziPlaybackRecorder* Recorder();
    static VaziPlaybackPlayer* MainPlayer();
    std::shared_ptr<IRoutine> Load(Wish wish, bool forceFetch);
    GhostData Cached(const std::string& ghostID) const;  // or none
    void UseCached(const Wish& wish);
    void GiveUp(const Wish& wish, FailureCodes code, const std::string& reason);
    void SpawnGhost(Recording recording, bool onMainVazi);

    Ref<Vazi> _ghostVazi;
    Ref<VaziPlaybackPlayer> _ghostPlayer;
    Recording _lastRecording;
    std::unordered_map<std::string, GhostData> _cache;
};
