#pragma once
#include <string>

// Streams the patterns of a level ahead of the ball.
class LevelPatternGenerator {
public:
    static std::string CurrentPatternId() { return "none"; }  // where the ball is
    static float TotalGeneratedLength() { return 0; }
    static float LastLength() { return 0; }       // of the newest pattern
    static int LastDifficultyIndex() { return 0; }
};
