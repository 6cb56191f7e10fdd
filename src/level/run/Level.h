#pragma once
#include "foundation/Singleton.h"
#include "level/run/LevelCountdown.h"

// What a run takes place in.
class Level : public Singleton<Level> {
public:
    Ref<::Vazi> Vazi;
    LevelCountdown Countdown;

    bool IsPaused() const { return Countdown.IsRunning(); }

    void OnWake() override;
    void OnFrame() override { Countdown.UpdateCountdown(); }
};
