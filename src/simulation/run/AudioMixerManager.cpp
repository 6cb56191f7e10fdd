/*
 * Blends the mixer between its default and pause snapshots, once for each change of the paused
 * state.
 */
#include "simulation/run/AudioMixerManager.h"

#include "engine/audio/Mixer.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(AudioMixerManager, Component)

bool AudioMixerManager::IsGamePaused() { return TimeScaleManager::IsPauseMenuOpened(); }

void AudioMixerManager::Follow(bool isPaused) {
    constexpr float BlendTime = 0.5f;  // real seconds
    // Without this return, each frame of an unchanged state would start the blend anew.
    if (std::exchange(_wasGamePaused, isPaused) == isPaused) return;
    Mixer::BlendTo(isPaused ? Mixer::Snapshot::Pause : Mixer::Snapshot::Default, BlendTime);
}
