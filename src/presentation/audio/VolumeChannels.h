#pragma once
#include <cstdint>

enum class AudioChannels : int32_t { Music, SFX, SFXGame, SFXUI, Voice };

// How loud the player wants each kind of sound, from 0 to 1. The mixer is told in decibels.
class VolumeChannels {
public:
    static void Initialize();  // tells the mixer all of them

    static float GetVolume(AudioChannels channel);
    static void SetVolume(AudioChannels channel, float volume);
    static bool GetIsMuted(AudioChannels channel);
    static void SetIsMuted(AudioChannels channel, bool isMuted);  // keeps the volume for later
};
