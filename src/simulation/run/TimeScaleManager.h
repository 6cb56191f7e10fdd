#pragma once

// The only one to change the speed of time.
class TimeScaleManager {
public:
    static TimeScaleManager* Instance() { return nullptr; }

    void Change(float newTimeScale, float timeSecond) {}  // for a moment
};
