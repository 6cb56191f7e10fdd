#include "level/run/LevelPatternGenerator.h"

COMPONENT(LevelPatternGenerator, Component)
