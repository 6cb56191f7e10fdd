#pragma once
#include <string>

// Streams the patterns of a level ahead of the ball.
class LevelPatternGenerator {
public:
    static std::string CurrentPatternId() { return "none"; }  // where the ball is
};
