/*
 * Records the player's runs, uploads them, and plays recorded ones either on a cloned ghost ball
 * or on the player's own. Every load ends in UseCached or GiveUp: the stored text is checked,
 * turned into moments and handed to SpawnGhost. A spawned ghost stays inactive until InitGhost
 * wakes it, and moves only after PlayGhost. Recorder and player are looked up through the
 * GameManager at each call, so without a run most calls do nothing. The ghost's ball and its
 * player are set and cleared together.
 */
#include "simulation/ghosts/GhostManager.h"

#include "backend/request/LevelRequests.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserSurroundings.h"
#include "foundation/Routine.h"
#include "level/run/LevelManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "simulation/ghosts/VaziPlaybackPlayer.h"
#include "simulation/ghosts/VaziPlaybackRecorder.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(GhostManager, Component, VaziTemplate, VaziParent)

using PlaybackData::VaziPlaybackData;

Vazi* GhostManager::PlayerVazi() {
    const GameManager* game = GameManager::Instance();
    return game ? game->Vazi() : nullptr;
}
VaziPlaybackRecorder* GhostManager::Recorder() {
    const Vazi* ball = PlayerVazi();
    return ball ? ball->PlaybackRecorder.Get() : nullptr;
}
VaziPlaybackPlayer* GhostManager::MainPlayer() {
    const Vazi* ball = PlayerVazi();
    return ball ? ball->Get<VaziPlaybackPlayer>() : nullptr;
}

// ---- recording ----

void GhostManager::StartRecording() {
    using enum LevelManager::PlayModes;
    const LevelManager* levels = LevelManager::Instance();
    // In the other two modes a ghost that is already there stays for the run.
    if (!levels || (levels->PlayMode != Event && levels->PlayMode != Challenge))
        ClearGhost();  // of a start that failed
    if (VaziPlaybackRecorder* recorder = Recorder()) recorder->StartRecording();
    LastRecordingGhostID.clear();
}

// The kept recording is the recorder's own object, not a copy. That holds because the recorder
// makes a new one at its next start. Without a recorder the earlier recording stays the last one,
// but its ID is forgotten all the same.
void GhostManager::StopRecording() {
    if (VaziPlaybackRecorder* recorder = Recorder()) {
        recorder->StopRecording();
        _lastRecording = GetCurrentRecording();
    }
    LastRecordingGhostID.clear();
}

bool GhostManager::IsRecording() const { return Recorder() && Recorder()->IsRecording(); }
GhostManager::Recording GhostManager::GetCurrentRecording() const { return Recorder() ? Recorder()->Data : nullptr; }

void GhostManager::UploadGhost(Data::Level::GhostDataType type, const std::string& levelID, int seed, float distance,
                               Answer<const Backend::Request::Ghost::SaveGhostResponse&> onSuccess, OnFail onFailure) {
    // Fails at once, before anything is sent.
    if (!_lastRecording) return onFailure({FailureCodes::Ghost_NotFound, "No run was recorded"});
    Backend::Request::Ghost::SaveGhost({type, levelID, seed, distance, GameConfigurationManager::ClientVersion,
                                        VaziPlaybackDataConverter::WriteJson(*_lastRecording)})
        .Run(
            this,
            [this, recording = _lastRecording, onSuccess](const Backend::Request::Ghost::SaveGhostResponse& saved) {
                // Compares the objects, not their contents. The captured pointer keeps the
                // uploaded recording alive, so a newer one can't turn up at the same address.
                if (recording == _lastRecording) LastRecordingGhostID = saved.GhostID;  // else a newer run has ended
                onSuccess(saved);
            },
            onFailure);
}

// The caller learns nothing of the outcome, which is only logged. Success still sets
// LastRecordingGhostID, as the upload goes through UploadGhost.
void GhostManager::UploadAnalyticalGhost(const std::string& levelID, int seed, float distance) {
    UploadGhost(
        Data::Level::GhostDataType::Analytic, levelID, seed, distance,
        [](const auto&) { Log::Info("Saved Analytical Ghost."); },
        [](const Failure&) { Log::Warning("Failed to save analytical ghost"); });
}

// ---- loading ----

std::shared_ptr<IRoutine> GhostManager::LoadGhost(const std::string& ghostID, OnLoad onLoad, OnFail onFail,
                                                  bool forceFetch, bool onMainVazi, int clientVersion) {
    return Load({ghostID, std::move(onLoad), std::move(onFail), onMainVazi, clientVersion}, forceFetch);
}

std::shared_ptr<IRoutine> GhostManager::LoadAnalyticalGhost(const std::string& ghostID,
                                                            Answer<const GhostData&> callback, OnFail onFail,
                                                            bool onMainVazi) {
    // Looks the ghost up when it is called, not now, so that the callback gets what the fetch has
    // stored. It can get none, because a load without the main ball reports every outcome as
    // loaded.
    OnLoad onLoad(this, [this, ghostID, callback] { callback(Cached(ghostID)); });
    std::optional<int> version;
    // A copy that is already known fixes the version: if it has 7 and the fetched one 8, the ghost
    // is not compatible. Without a known copy any version will do.
    if (GhostData known = Cached(ghostID)) version = known->ClientVersion;
    return Load({ghostID, std::move(onLoad), std::move(onFail), onMainVazi, version}, true);
}

GhostManager::GhostData GhostManager::Cached(const std::string& ghostID) const {
    auto found = _cache.find(ghostID);
    return found == _cache.end() ? nullptr : found->second;
}

// The wish's callbacks tell what became of the ghost. From the cache they are called before this
// returns, and the routine then succeeds even if the ghost was turned down.
std::shared_ptr<IRoutine> GhostManager::Load(Wish wish, bool forceFetch) {
    if (wish.GhostID.empty()) {
        // The empty reason keeps this out of the log: to have no ID is ordinary for a run without
        // a ghost.
        GiveUp(wish, FailureCodes::Ghost_FailedToLoad, "");
        return Routine::Failure({FailureCodes::Ghost_NotFound, "Invalid Ghost ID"}).Run();
    }
    if (!forceFetch && Cached(wish.GhostID)) {
        UseCached(wish);
        return Routine::Success().Run();
    }
    // Both answers hold a copy of the wish, since they may come after this method has returned.
    // The ghost is stored first because UseCached reads it from there.
    auto keep = [this, wish](const Backend::Request::Ghost::GetGhostResponse& reply) {
        _cache[wish.GhostID] = reply.GhostData;
        UseCached(wish);
    };
    auto giveUp = [this, wish](const Failure& failure) {
        UserSurroundings::Current().HideWait();
        GiveUp(wish, FailureCodes::Ghost_FailedToLoad, failure.Message);
    };
    return FetchGhost(wish.GhostID, keep, giveUp);
}

std::shared_ptr<IRoutine> GhostManager::FetchGhost(const std::string& ghostID,
                                                   Answer<const Backend::Request::Ghost::GetGhostResponse&> onSuccess,
                                                   OnFail onFailure) {
    return Backend::Request::Ghost::GetGhost(ghostID).Run(this, std::move(onSuccess), std::move(onFailure));
}

// Checks from the cheapest to the dearest: presence, version, then the text. Each failure leaves
// through GiveUp, so exactly one of the wish's callbacks is called.
void GhostManager::UseCached(const Wish& wish) {
    GhostData ghost = Cached(wish.GhostID);
    if (!ghost) return GiveUp(wish, FailureCodes::Ghost_FailedToLoad, "There is none.");
    // Without a wanted version the ghost's own is compared with itself, which always fits.
    if (ghost->ClientVersion != wish.ClientVersion.value_or(ghost->ClientVersion))
        return GiveUp(wish, FailureCodes::Ghost_NotCompatible, "Incompatible pattern version.");
    Recording recording;
    try {
        recording = std::make_shared<const VaziPlaybackData>(VaziPlaybackDataConverter::ReadJson(ghost->Ghost));
    } catch (const JsonError& error) {
        return GiveUp(wish, FailureCodes::Ghost_FailedToLoad, error.what());
    }
    // Playback moves between two moments, so a single one leaves no way to go. A text that breaks
    // off early can come out this short without an error.
    if (recording->Snapshots.size() < 2)
        return GiveUp(wish, FailureCodes::Ghost_FailedToLoad, "It has nothing to play.");
    // Before the callback, which may then count on the ghost being in place.
    SpawnGhost(recording, wish.OnMainVazi);
    wish.Loaded();
}

// The main ball's caller gets the code with an empty message; the reason goes to the log alone.
// For a ghost beside the player the run goes on without one, and so it counts as loaded.
void GhostManager::GiveUp(const Wish& wish, FailureCodes code, const std::string& reason) {
    if (!reason.empty()) Log::Warning("Could not load Ghost: {}", reason);
    if (wish.OnMainVazi) return wish.Failed({code, ""});
    ClearGhost();  // that of an earlier run must not stand in
    wish.Loaded();
}

void GhostManager::SpawnGhost(Recording recording, bool onMainVazi) {
    if (onMainVazi) {
        // Only stored here; PlayReplayOnMainVazi starts it.
        if (VaziPlaybackPlayer* player = MainPlayer()) player->Data = recording;
        return;
    }
    // There is room for one ghost, and the old ball would be left in the scene once its reference
    // is overwritten.
    ClearGhost();
    _ghostVazi = Clone(VaziTemplate, VaziParent.Get());
    _ghostVazi->Node().SetName("VaziGhost");
    _ghostVazi->Node().SetLocalDepth(0.01f);  // behind the player's
    _ghostPlayer = _ghostVazi->Get<VaziPlaybackPlayer>();
    // Marks the ball as a replay too, not just its player.
    _ghostPlayer->SetGhost(true);
    _ghostPlayer->Data = recording;
    _ghostVazi->Node().SetActive(false);  // until the run begins
}

// ---- playing ----

void GhostManager::InitGhost() {
    if (!_ghostVazi) return;
    const CharacterFiltersData filters;
    _ghostVazi->Node().SetActive(true);
    _ghostVazi->Init(&filters);
}

void GhostManager::PlayGhost() {
    // A second call while it plays does not start it over. The player needs no check of its own,
    // as it exists whenever the ball does.
    if (!_ghostVazi || _ghostPlayer->IsPlaying()) return;
    // Both begin at the same place; the player's root object stays there.
    if (const Vazi* ball = PlayerVazi()) _ghostVazi->SetStartingPosition(ball->Node().Position());
    // Takes the current time as the recording's zero, so this has to be called when the run itself
    // begins.
    _ghostPlayer->StartPlayback();
}

void GhostManager::StopGhost() {
    if (_ghostPlayer) _ghostPlayer->StopPlayback();
}

// May be called from the ghost's own physics step, when its recording has ended. Calling it
// without a ghost does nothing.
void GhostManager::ClearGhost() {
    if (!_ghostVazi) return;
    // The ragdoll belongs to the pool and is reached through the ball, so it goes back before the
    // ball is destroyed.
    if (_ghostVazi->LastRagdoll) PoolManager::Instance()->Recycle(_ghostVazi->LastRagdoll);
    Destroy(&_ghostVazi->Node());
    _ghostVazi = nullptr;
    _ghostPlayer = nullptr;
}

void GhostManager::PlayReplayOnMainVazi() {
    // A replay is watched alone. It needs a recording loaded for the main ball before; without one
    // StartPlayback does nothing.
    ClearGhost();
    if (VaziPlaybackPlayer* player = MainPlayer()) player->StartPlayback();
}

void GhostManager::StopReplayOnMainVazi(bool clearGhostData) {
    VaziPlaybackPlayer* player = MainPlayer();
    if (!player) return;
    // Stopped before the recording is dropped, because a playing player reads it at each step
    // without asking whether it is there. With the recording kept, the replay can be started
    // again.
    player->StopPlayback();
    if (clearGhostData) player->Data = nullptr;
}
