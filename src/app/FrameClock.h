#pragma once
#include <cstdint>

// Holds the frame rate, and sleeps in between.
class FrameClock {
public:
    // Waits for the next frame's turn. Answers how long the last one took, in nanoseconds.
    int64_t Next();
    void Restart() { *this = {}; }  // after a break that no frame shall count

private:
    int64_t _due = 0;       // of the newest frame
    int64_t _answered = 0;  // up to where time was handed out
};
