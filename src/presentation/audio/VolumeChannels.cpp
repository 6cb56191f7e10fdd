#include "presentation/audio/VolumeChannels.h"

#include <cmath>

#include "engine/audio/Mixer.h"
#include "engine/core/Registry.h"

ENUMERATION(AudioChannels, Music, SFX, SFXGame, SFXUI, Voice)

namespace {

struct Channel {
    const char* Parameter;  // of the mixer
    float Loudest;          // decibels at volume 1
    float Volume = 1;
    bool IsMuted = false;
};
Channel Channels[] = {
    {"MusicVolume", -4}, {"SFXVolume", 9}, {"SFXGameVolume", 0}, {"SFXUIVolume", 0}, {"VoiceVolume", 3}};

Channel& Find(AudioChannels channel) { return Channels[size_t(channel)]; }

void TellMixer(const Channel& channel) {
    constexpr float silence = -80;
    float share = channel.IsMuted ? 0 : std::sqrt(channel.Volume);
    engine::Mixer::SetParameter(channel.Parameter, silence + (channel.Loudest - silence) * share);
}

}  // namespace

void VolumeChannels::Initialize() {
    for (const Channel& channel : Channels) TellMixer(channel);
}

float VolumeChannels::GetVolume(AudioChannels channel) { return Find(channel).Volume; }
void VolumeChannels::SetVolume(AudioChannels channel, float volume) {
    Find(channel).Volume = volume;
    TellMixer(Find(channel));
}

bool VolumeChannels::GetIsMuted(AudioChannels channel) { return Find(channel).IsMuted; }
void VolumeChannels::SetIsMuted(AudioChannels channel, bool isMuted) {
    Find(channel).IsMuted = isMuted;
    TellMixer(Find(channel));
}
