/*
 * Answers what the progression code asks about a run by reading the level, game and ghost
 * singletons at the moment of the call, and passes its orders on to them. It keeps no state of its
 * own, so two calls in a row may give different answers. Where a singleton is checked and absent,
 * a reader gets false, zero or something empty, and an order does nothing.
 */
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/MetaRun.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"

namespace {

// The run as the managers of the progression see it. While the game loads, there is none of it.
class RunForManagers : public MetaRun {
public:
    bool InPlay() const override { return Driver() && Driver()->InPlay; }
    bool IsInGame() const override { return Game() && Game()->IsInGame(); }
    bool IsNormalRun() const override { return Driver() && Driver()->PlayMode == LevelManager::PlayModes::Normal; }

    void OnStartLevel(Ref<Object> owner, std::function<void()> listener) override {
        if (Driver()) Driver()->OnStartLevel.Add(owner, std::move(listener));
    }

    std::string LevelGUID() const override { return IsInGame() ? Level::Instance()->LevelData->GUID : ""; }

    // Takes the last pattern's length off the whole road: with 120 generated and a last pattern of
    // 30, the newest one starts at 90. Without a road or a pattern it is 0.
    float NewestPatternStart() const override {
        const LevelPatternGenerator* road = Level::Instance() ? Level::Instance()->PatternGenerator.Get() : nullptr;
        return road && road->Last() ? road->TotalGeneratedLength() - road->Last()->Length : 0;
    }

    Vector2 BallPosition() const override { return IsInGame() ? Game()->Vazi()->Position() : Vector2(0, 0); }
    std::string DisplayDistance(double distance) const override {
        return GameResult::GetDisplayDistance(distance, true);
    }

    std::vector<float> BaseGameplayValues() const override {
        return Game() ? Game()->BaseGameplayValues.Values : std::vector<float>();
    }
    void SetBaseGameplayValues(std::span<const float> values) override {
        if (Game()) Game()->BaseGameplayValues.Take(values);
    }
    void SetCurrentGameplayValues(std::span<const float> values) override {
        if (Game()) Game()->SetCurrentGameplayValues(values);
    }

    // Empty unless a mode, a level and a recording with a snapshot all exist. Recording() finds
    // nothing without a GhostManager, so the ghost's ID can be read below without another check.
    std::optional<RecordedRun> LastRun() const override {
        const BaseMode* mode = GameModeManager::ModeOfRun();
        if (!mode || !Recording() || !Driver() || !Driver()->CurrentLevelData) return {};
        return RecordedRun{.LevelGUID = Driver()->CurrentLevelData->GUID,
                           .Seed = mode->Seed,
                           .Distance = mode->Result->Distance,
                           .Loadout = Driver()->CurrentLoadout,
                           .GhostID = Ghosts()->LastRecordingGhostID};
    }

    std::string LastRecording() const override {
        return Recording() ? VaziPlaybackDataConverter::WriteJson(*Recording()) : "";
    }

    // The run carries the raw distance of its result; the formula is applied only here, just
    // before the upload. A GhostManager must exist.
    void UploadChallengeGhost(const RecordedRun& run, Answer<> onSuccess, Answer<const Failure&> onFailure) override {
        auto shownDistance = float(GameResult::DistanceFormula(run.Distance));
        Ghosts()->UploadGhost(Data::Level::GhostDataType::Challenge, run.LevelGUID, run.Seed, shownDistance, onSuccess,
                              onFailure);
    }

    // The manager takes the version last, after both flags, so the arguments do not follow the
    // order of this method.
    void LoadGhost(const std::string& ghostID, int clientVersion, bool onMainVazi, Answer<> onLoaded,
                   Answer<const Failure&> onFailure) override {
        Ghosts()->LoadGhost(ghostID, onLoaded, onFailure, true, onMainVazi, clientVersion);
    }

    void UpdateGhost(const std::string& ghostID, const Data::Shared<Data::Level::GhostData>& ghost) override {
        if (Ghosts()) Ghosts()->UpdateGhost(ghostID, ghost);
    }

private:
    static LevelManager* Driver() { return LevelManager::Instance(); }
    static GameManager* Game() { return GameManager::Instance(); }
    static GhostManager* Ghosts() { return GhostManager::Instance(); }

    // Of the last run; none without a single snapshot.
    static GhostManager::Recording Recording() {
        GhostManager::Recording last = Ghosts() ? Ghosts()->GetLastRecording() : nullptr;
        return last && !last->Snapshots.empty() ? last : nullptr;
    }
};

// Initialised for its side effect: the call hands the class to MetaRun, and nothing here reads the
// result.
const bool isMetaRunOpen = MetaRun::Open<RunForManagers>();

}  // namespace
