#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "presentation/localization/LanguageCode.h"

using AudioClipList = std::vector<std::shared_ptr<AudioClip>>;

struct LocalizedAudioData {
    LanguageCode Language = LanguageCode::nul;
    AudioClipList AudioClips;
};

// What a container plays in place of its own clips, by the player's language.
class LocalizedAudioClip : public Component {
public:
    std::vector<LocalizedAudioData> LocalizedAudio;

    const AudioClipList* GetAudioClips(LanguageCode language) const;  // of its last entry; none without one
};

// A sound effect or spoken line of the SoundManager: what the source beside it plays.
class AudioContainer : public Component {
public:
    Ref<LocalizedAudioClip> LocalizedClip;
    bool PitchVariation = false;  // each play draws a pitch between the two below
    float MinPitch = 1, MaxPitch = 1;
    bool IsRare = false;  // its file is read when it is first asked for, not at the start

    AudioSource& Source() const {
        if (AudioSource* source = Get<AudioSource>()) return *source;
        throw NullReference();
    }
    virtual bool HasClip() const { return Source().Clip != nullptr; }
    void SetDefaultClip(std::shared_ptr<AudioClip> clip) { _defaultClip = Source().Clip = std::move(clip); }
    // Puts a clip into the source, for whoever reads its length there.
    virtual void SetAudioClip() {}
    virtual std::shared_ptr<AudioClip> GetLocalizedClip(const std::shared_ptr<AudioClip>& defaultClip);

    void Play();  // from the start
    // Over whatever of it still sounds.
    void PlayOneShot(const std::shared_ptr<AudioClip>& clip, float volumeScale = 1);
    void Stop() { Source().Stop(); }
    bool IsPlaying() const { return Source().IsPlaying(); }

    void OnWake() override { _defaultClip = Source().Clip; }

protected:
    const AudioClipList* SpokenClips() const;  // in the player's language; none when it has none

private:
    void VaryPitch();

    std::shared_ptr<AudioClip> _defaultClip;
};

// Plays another of its clips each time, by chance.
class RandomAudioContainer : public AudioContainer {
public:
    AudioClipList Clips;

    bool HasClip() const override { return !Clips.empty(); }
    void SetAudioClip() override { Source().Clip = GetLocalizedClip(nullptr); }
    std::shared_ptr<AudioClip> GetLocalizedClip(const std::shared_ptr<AudioClip>&) override;

    void OnWake() override { _defaultClips = Clips; }

private:
    AudioClipList _defaultClips;
};
