#pragma once
#include "foundation/Singleton.h"
#include "level/run/LevelData.h"
#include "simulation/run/BaseMode.h"

// Chooses the mode of a run. Modes can be stacked; the one on top counts.
class GameModeManager : public Singleton<GameModeManager> {
public:
    Ref<NoneMode> NoneModeTemplate;
    Ref<DistanceMode> DistanceModeTemplate;
    Ref<RaceMode> RaceModeTemplate;
    // For trying things out: these instead of the level's.
    bool UseTest = false;
    Data::Event::Mode DefaultMode{};
    int DefaultSeed = BaseMode::NoSeed;
    int DefaultRaceDuration = 120;

    const std::vector<Ref<BaseMode>>& ActiveModes() const { return _activeModes; }
    BaseMode* CurrentMode() const { return _activeModes.empty() ? nullptr : _activeModes.back().Get(); }
    // The same for who does not know whether there is a run at all.
    static BaseMode* ModeOfRun() { return Instance() ? Instance()->CurrentMode() : nullptr; }
    static GameResult* CurrentResult() { return ModeOfRun() ? ModeOfRun()->Result.get() : nullptr; }
    static void CountStat(Data::Statistic::Stat stat, int amount);  // not while a pattern is tried out

    BaseMode* CreateMode(Data::Event::Mode mode);
    void ChooseMode(const LevelData& level);
    void ChooseModeEvent(const Data::Event::EventData& event);
    // Give the current mode its seed, and its time or distance.
    void LoadModeData(const LevelData& level);
    void LoadModeDataEvent(const Data::Event::EventData& event);
    void PushNewMode(Data::Event::Mode mode);
    void PopLastMode();
    void Clear();

private:
    void Begin(Data::Event::Mode mode, const std::function<void()>& loadData);
    void SetModeData(int seed, float duration, float distance);

    std::vector<Ref<BaseMode>> _activeModes;
};
