#pragma once
#include <cstdint>
#include <string>

enum class AudioChannels : int32_t { Music, SFX, SFXGame, SFXUI, Voice };

// How loud the player wants each kind of sound, from 0 to 1. The mixer is told in decibels.
class VolumeChannels {
public:
    struct ChannelSettings {
        ChannelSettings(AudioChannels id, const std::string& name, float initial, float min, float max);
        float InitialVolume() const;

        AudioChannels ChannelId;
        std::string ChannelName;
        float InitialDecibelVolume, MinDecibelVolume, MaxDecibelVolume;
        std::string MixerVolume;  // the mixer's parameter
    };
    struct VolumeInfo {
        float Volume = 1;
        bool IsMuted = false;
    };

    static void Initialize();  // sets up the game's five channels, and tells the mixer

    static float DecibelsToNormalized(float decibels, float min, float max);
    static float NormalizedToDecibels(float normalized, float min, float max);

    // A channel without settings keeps its volume to itself until it gets some.
    static const ChannelSettings* GetChannelSettings(AudioChannels channel);
    static void SetChannelSettings(AudioChannels channel, const ChannelSettings& settings);
    static VolumeInfo GetVolumeInfo(AudioChannels channel);
    static void SetVolumeInfo(AudioChannels channel, VolumeInfo info);
    static void UpdateMixerChannelVolume(const ChannelSettings* settings, VolumeInfo info);

    static float GetVolume(AudioChannels channel) { return GetVolumeInfo(channel).Volume; }
    static void SetVolume(AudioChannels channel, float volume);
    static bool GetIsMuted(AudioChannels channel) { return GetVolumeInfo(channel).IsMuted; }
    static void SetIsMuted(AudioChannels channel, bool isMuted);  // keeps the volume for later
};
