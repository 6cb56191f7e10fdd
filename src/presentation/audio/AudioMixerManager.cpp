/*
 * Blends the mixer to its Pause snapshot while the component is enabled and back to Default once
 * it is disabled.
 */
#include "presentation/audio/AudioMixerManager.h"

#include "engine/audio/Mixer.h"

COMPONENT(AudioMixerManager, Component)

static constexpr float BlendTime = 0.5f;  // real seconds

void AudioMixerManager::OnEnabled() { Mixer::BlendTo(Mixer::Snapshot::Pause, BlendTime); }
void AudioMixerManager::OnDisabled() { Mixer::BlendTo(Mixer::Snapshot::Default, BlendTime); }
