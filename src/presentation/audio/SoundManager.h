#pragma once
#include <string_view>

#include "engine/core/Math.h"

// How a sound is played.
struct SoundSettings {
    static SoundSettings Create(std::string_view path) { return {}; }
};

// Plays sound effects by their path.
class SoundManager {
public:
    static SoundManager* Instance() { return nullptr; }  // none: the game is silent

    void PlaySound(std::string_view path, float volumeScale = 1, bool stackable = true) {}
    void PlaySound(engine::Vector2 position, const SoundSettings& settings) {}
};
