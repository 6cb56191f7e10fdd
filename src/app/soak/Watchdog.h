#pragma once
#include <vector>

// Notices when the game is stuck or wrong, however it is played. What it finds is logged as an error.
class Watchdog {
public:
    Watchdog();
    ~Watchdog();
    Watchdog(const Watchdog&) = delete;

    void Look(bool areServicesWell);  // before each frame; failures of upset services are no fault
    bool IsContent() const { return _isContent; }

private:
    struct Worry {
        const char* What;
        bool (*IsThere)();
        int Patience;             // seconds
        bool IsOfTheRun = false;  // counts only while its time runs
        int LastedFor = 0;
    };
    void LookForWorries();

    std::vector<Worry> _worries;
    int _listener;
    int _frame = 0;
    int _framesOfPeace;
    bool _isContent = true;
};
