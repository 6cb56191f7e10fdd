#include "presentation/audio/AudioContainer.h"

#include "foundation/TimeHelper.h"

COMPONENT(AudioContainer, Component, Choices, LocalizedChoices, MinPitch, MaxPitch)

void AudioContainer::SetAudioClip() {
    const Clips* spoken =
        LocalizedChoices.empty() || !TimeHelper::Language ? nullptr : LocalizedChoices.Find(TimeHelper::Language());
    const Clips& choices = spoken && !spoken->empty() ? *spoken : Choices;
    Source().Clip = choices.empty() ? nullptr : choices[size_t(Random::Range(0, int(choices.size())))];
}

void AudioContainer::VaryPitch() {
    if (MinPitch != MaxPitch) Source().Pitch = Random::Range(MinPitch, MaxPitch);
}

void AudioContainer::Play() {
    VaryPitch();
    Source().Play();
}

void AudioContainer::PlayOneShot(float volumeScale) {
    VaryPitch();
    Source().PlayOneShot(Source().Clip, volumeScale);
}
