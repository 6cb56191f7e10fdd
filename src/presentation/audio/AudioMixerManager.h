#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Stands on what shows only while the game is paused: as long as it is on, the game sounds as if from
// behind a door.
class AudioMixerManager : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
};
