#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// While the pause window is open, the game sounds as if from behind a door.
class AudioMixerManager : public Component {
public:
    static bool IsGamePaused();

    void OnFrame() override { Follow(IsGamePaused()); }
    void OnDisabled() override { Follow(false); }  // the mixer outlives the scene

private:
    void Follow(bool isPaused);

    bool _wasGamePaused = false;
};
