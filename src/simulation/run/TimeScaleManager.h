#pragma once
#include "foundation/Singleton.h"

// The only one who sets the time scale: 0 while something covers the run, slow for a moment after hits.
class TimeScaleManager : public Singleton<TimeScaleManager> {
public:
    bool IsPaused() const;  // something covers the run
    static bool IsPauseMenuOpened();
    void Change(float newTimeScale, float timeSecond);  // replaces the one before
    void Pause() { Time::SetScale(0); }
    void Reset();

    void OnFrame() override;

private:
    float _timeLeft = 0;  // real seconds
    float _scale = 1;
};
