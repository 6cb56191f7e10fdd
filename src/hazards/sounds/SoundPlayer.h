#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// The sound that a level object makes of its own. The object says when; the player knows which and how.
class SoundPlayer : public Component {
public:
    virtual void PlaySound() = 0;
    virtual void StopSound() {}
};
