#pragma once
#include <string_view>

// Plays sound effects by their path.
class SoundManager {
public:
    static SoundManager* Instance() { return nullptr; }  // none: the game is silent

    void PlaySound(std::string_view path, float volumeScale = 1, bool stackable = true) {}
};
