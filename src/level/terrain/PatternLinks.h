#pragma once
#include "engine/core/Steps.h"
#include "foundation/Engine.h"

class Pattern;

// Closes the gap between a pattern that was just built and the one before it: each open terrain is linked to
// the foremost end there that fits, and the row of orbs goes on. The links belong to the new pattern.
Steps<> ConnectPatternTerrainToPreviousPatternRoutine(Pattern& newPattern, Pattern& previousPattern);
