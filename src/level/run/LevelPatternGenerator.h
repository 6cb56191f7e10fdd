#pragma once
#include "level/patterns/Pattern.h"

// Streams the patterns of a level ahead of the ball. So far it makes none.
class LevelPatternGenerator : public Component {
public:
    Pattern* Current() const { return _currentPattern; }  // where the ball is
    Pattern* Last() const { return nullptr; }             // the newest
    float TotalGeneratedLength() const { return 0; }

protected:
    Ref<Pattern> _currentPattern;
};
