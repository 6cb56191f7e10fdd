#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Records the ball's run.
class VaziPlaybackRecorder : public Component {};
