#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/Social.h"
#include "foundation/Singleton.h"
#include "simulation/powerups/PowerUpInfo.h"

// Decides where crates stand and what they hold, and gives power-ups to the ball. A player learns one
// kind after the other: a new one fills all crates until it was picked up a few times.
class PowerupManager : public Singleton<PowerupManager> {
public:
    using CheckpointData = Data::GameConfiguration::CheckpointData;

    std::vector<CheckpointData> CheckpointsData;  // by difficulty; the backend's go before
    ::PowerMultiplyCurrency PowerMultiplyCurrency;
    ::PowerGhost PowerGhost;
    ::PowerCurrencyMagnet PowerCurrencyMagnet;
    ::PowerSweatNova PowerSweatNova;
    int PowerUpCountToUnlockNext = 3;
    float StopWatchPercentToSpawn = 0.5f;  // a draft; PowerupSpawnChanceFactor has what counts

    OrderedMap<EffectType, PowerUpInfo*> Powerups;     // the four above, in the order of learning
    EffectType NextSpawnedPowerup = EffectType::None;  // what the next crate holds

    // ---- a run ----
    void Initialize();
    void InitializeRandom(int seed, const Data::Event::EventData* eventData);
    void OnCheckpointCreated();  // crates are spread evenly from one checkpoint to the next

    // ---- crates ----
    // The newest pattern is left out when it asks itself, while it is built.
    bool ShouldSpawnPowerup(bool removeLastPatternDistance);
    void GenerateNextPowerup();
    EffectType SelectPowerUp(std::vector<EffectType> kinds);  // None: nothing is left to choose
    void AddCrateSpawned() { ++_crateCount; }

    SeededRandom& PowerUpRandom() { return _powerUpRandom; }  // of this run

    // ---- collecting ----
    std::shared_ptr<BaseEffect> ActivatePowerUp(EffectType type, Vazi& vazi);
    bool HasCompletedPowerupTutorial(EffectType type) const;
    static float PowerupSpawnChanceFactor(EffectType type);

    // ---- a colour that goes round with each use ----
    Color GetCurrentFeedbackColor(EffectType type, Color startColor) const;
    int GetFeedbackColorCount(EffectType type) const;
    Color GetNewFeedbackColor(EffectType type, Color startColor, int index);

    void OnWake() override;

protected:
    // How far the level has been built.
    struct LevelEnd {
        float Distance;  // of its end
        float LastPatternLength;
        int Difficulty;  // of the newest pattern; -1: none
        float NextCheckpoint;
    };
    virtual LevelEnd FindLevelEnd() const;

private:
    int CrateCount(int difficulty) const;
    void ActivateForWholeRun(EffectType type);
    void UpdatePowerupsTutorials(EffectType type);

    bool _spawnAllPowerups = false;
    int _crateCount = 0;  // since the last checkpoint
    float _previousCheckpointDistance = 0, _nextCheckpointDistance = 0;
    EffectType _mutatorType = EffectType::None;  // runs all the time
    std::vector<EffectType> _currentPlayAvailablePowerups;
    OrderedMap<EffectType, Color> _feedbackColors;
    SeededRandom _powerUpRandom{0};
};
