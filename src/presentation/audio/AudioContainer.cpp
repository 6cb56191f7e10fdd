/*
 * Decides which clip a container plays and hands it to its AudioSource. Both play methods draw a
 * pitch and then ask the virtual GetLocalizedClip, so a random container changes the choice
 * without a play method of its own. Spoken clips in the player's language go before the
 * container's own.
 */
#include "presentation/audio/AudioContainer.h"

#include "presentation/localization/TranslationSystem.h"

RECORD(LocalizedAudioData, void, Language, AudioClips)
COMPONENT(LocalizedAudioClip, Component, LocalizedAudio)
COMPONENT(AudioContainer, Component, (LocalizedClip, OptionalReference), PitchVariation, MinPitch, MaxPitch, IsRare)
COMPONENT(RandomAudioContainer, AudioContainer, Clips)

const AudioClipList* LocalizedAudioClip::GetAudioClips(LanguageCode language) const {
    // Searched from the back, so the later of two entries for one language counts.
    auto entry =
        std::ranges::find(LocalizedAudio.rbegin(), LocalizedAudio.rend(), language, &LocalizedAudioData::Language);
    return entry == LocalizedAudio.rend() ? nullptr : &entry->AudioClips;
}

const AudioClipList* AudioContainer::SpokenClips() const {
    if (!LocalizedClip) return nullptr;
    const AudioClipList* clips = LocalizedClip->GetAudioClips(TranslationSystem::Instance().Language());
    // An entry with an empty list counts as none, so the callers fall back on their own clips.
    return clips && !clips->empty() ? clips : nullptr;
}

std::shared_ptr<AudioClip> AudioContainer::GetLocalizedClip(const std::shared_ptr<AudioClip>& defaultClip) {
    const AudioClipList* spoken = SpokenClips();
    return spoken ? spoken->front() : defaultClip;
}

void AudioContainer::VaryPitch() {
    if (PitchVariation) Source().Pitch = Random::Range(MinPitch, MaxPitch);
}

void AudioContainer::Play() {
    VaryPitch();
    Source().Clip = GetLocalizedClip(_defaultClip);
    Source().Play();
}

void AudioContainer::PlayOneShot(const std::shared_ptr<AudioClip>& clip, float volumeScale) {
    VaryPitch();
    Source().PlayOneShot(GetLocalizedClip(clip), volumeScale);
}

std::shared_ptr<AudioClip> RandomAudioContainer::GetLocalizedClip(const std::shared_ptr<AudioClip>&) {
    if (LocalizedClip) {
        const AudioClipList* spoken = SpokenClips();
        // Set anew at each call, so a change of language is heard at the next play; the clips kept
        // at wake are the way back.
        Clips = spoken ? *spoken : _defaultClips;
    }
    if (Clips.empty()) {
        Log::Warning("AudioClips array is empty");
        return nullptr;
    }
    return Clips[size_t(Random::Range(0, int(Clips.size())))];
}
