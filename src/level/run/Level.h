#pragma once
#include "foundation/Singleton.h"
#include "level/run/LevelCountdown.h"
#include "level/run/LevelData.h"

class LevelPatternGenerator;

// What a run takes place in.
class Level : public Singleton<Level> {
public:
    Ref<::Vazi> Vazi;
    Ref<LevelPatternGenerator> PatternGenerator;
    LevelCountdown Countdown;
    std::shared_ptr<::LevelData> LevelData;  // none: no level is loaded

    bool IsPaused() const { return Countdown.IsRunning(); }
    float VaziDistanceDone() const;  // along the way, up to the ball or her ragdoll

    void OnWake() override;
    void OnFrame() override { Countdown.Update(); }
};
