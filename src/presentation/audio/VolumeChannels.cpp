/*
 * Keeps the loudness and mute state of the sound channels and hands them to the mixer in decibels.
 * Settings and volumes lie in two maps shared by all the static methods. SetChannelSettings and
 * SetVolumeInfo both end in UpdateMixerChannelVolume, the one place here that talks to the mixer.
 * SetVolume and SetIsMuted read the stored pair, change one half and store it again.
 */
#include "presentation/audio/VolumeChannels.h"

#include <cmath>
#include <map>

#include "engine/audio/Mixer.h"
#include "engine/core/Registry.h"

ENUMERATION(AudioChannels, Music, SFX, SFXGame, SFXUI, Voice)

namespace {

constexpr float SilentDecibels = -80;

std::map<AudioChannels, VolumeChannels::ChannelSettings> SettingsOfChannels;
std::map<AudioChannels, VolumeChannels::VolumeInfo> VolumesOfChannels;

}  // namespace

VolumeChannels::ChannelSettings::ChannelSettings(AudioChannels id, const std::string& name, float initial, float min,
                                                 float max)
    : ChannelId(id),
      ChannelName(name),
      InitialDecibelVolume(initial),
      MinDecibelVolume(min),
      MaxDecibelVolume(max),
      MixerVolume(name + "Volume") {}

// Comes to 1 for the channels of Initialize, whose initial level is also their highest: for SFX (9
// + 80) / (9 + 80) = 1, and squared still 1.
float VolumeChannels::ChannelSettings::InitialVolume() const {
    return DecibelsToNormalized(InitialDecibelVolume, MinDecibelVolume, MaxDecibelVolume);
}

void VolumeChannels::Initialize() {
    using enum AudioChannels;
    constexpr std::pair<AudioChannels, float> loudest[] = {{Music, -4}, {SFX, 9}, {SFXGame, 0}, {SFXUI, 0}, {Voice, 3}};
    for (auto [channel, decibels] : loudest)
        SetChannelSettings(channel, {channel, engine::NameOf(channel), decibels, SilentDecibels, decibels});
}

float VolumeChannels::DecibelsToNormalized(float decibels, float min, float max) {
    float share = (decibels - SilentDecibels) / (max - min);
    return share * share;
}

// The inverse of DecibelsToNormalized: the root undoes its square. For SFX, with -80 to 9, a
// volume of 0.25 gives 89 * 0.5 - 80 = -35.5 dB, 1 gives 9 and 0 gives -80. The volume must not be
// negative because of the root.
float VolumeChannels::NormalizedToDecibels(float normalized, float min, float max) {
    return (max - min) * std::sqrt(normalized) + SilentDecibels;
}

const VolumeChannels::ChannelSettings* VolumeChannels::GetChannelSettings(AudioChannels channel) {
    auto found = SettingsOfChannels.find(channel);
    return found == SettingsOfChannels.end() ? nullptr : &found->second;
}

void VolumeChannels::SetChannelSettings(AudioChannels channel, const ChannelSettings& settings) {
    // Stored before the volume is asked for, since GetVolumeInfo may need these settings to work
    // out a first volume.
    SettingsOfChannels.insert_or_assign(channel, settings);
    UpdateMixerChannelVolume(&settings, GetVolumeInfo(channel));
}

VolumeChannels::VolumeInfo VolumeChannels::GetVolumeInfo(AudioChannels channel) {
    // The first read also stores a volume, so a channel that was read without settings stays at 1
    // when it gets some later.
    if (!VolumesOfChannels.contains(channel)) {
        const ChannelSettings* settings = GetChannelSettings(channel);
        SetVolumeInfo(channel, {.Volume = settings ? settings->InitialVolume() : 1});
    }
    return VolumesOfChannels[channel];
}

void VolumeChannels::SetVolumeInfo(AudioChannels channel, VolumeInfo info) {
    VolumesOfChannels[channel] = info;
    UpdateMixerChannelVolume(GetChannelSettings(channel), info);
}

void VolumeChannels::UpdateMixerChannelVolume(const ChannelSettings* settings, VolumeInfo info) {
    if (!settings) return;
    // Muting changes what the mixer hears but not the stored volume, which is how unmuting finds
    // it again.
    float volume = info.IsMuted ? 0 : info.Volume;
    float decibels = NormalizedToDecibels(volume, settings->MinDecibelVolume, settings->MaxDecibelVolume);
    engine::Mixer::SetParameter(settings->MixerVolume, decibels);
}

void VolumeChannels::SetVolume(AudioChannels channel, float volume) {
    if (GetVolume(channel) != volume) SetVolumeInfo(channel, {volume, GetIsMuted(channel)});
}

void VolumeChannels::SetIsMuted(AudioChannels channel, bool isMuted) {
    if (GetIsMuted(channel) != isMuted) SetVolumeInfo(channel, {GetVolume(channel), isMuted});
}
