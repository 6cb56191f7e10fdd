#pragma once
#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/core/Component.h"

namespace engine {

// Plays clips from its node. Every field may change while it plays; the time scale does not touch it.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> Clip;
    float Volume = 1;
    float Pitch = 1;  // factor on the speed, 0 to 16
    bool Loop = false;
    bool Mute = false;
    float Pan = 0;                  // -1 left to 1 right
    std::string Group = "SFXGame";  // of the mixer
    int Priority = 128;             // 0 is the most important
    bool PlayOnWake = false;
    float Placed = 0;                             // 0 flat, 1 heard from its place
    float MinDistance = 200, MaxDistance = 1000;  // full up to the first, silent from the second on
    // Stored for whoever copies sources; without effect.
    float Doppler = 1, Spread = 0;
    bool BypassEffects = false, BypassListenerEffects = false, BypassReverb = false;
    bool IgnoreListenerPause = false, IgnoreListenerVolume = false;
    int RollOff = 0;

    void Play();  // from the start, or from where SetPlayTime put a source that was still
    void Stop();  // one-shots too
    void Pause();
    void Resume();
    void PlayOneShot(const std::shared_ptr<AudioClip>& clip, float scale = 1);
    // At a moment of Mixer::Clock; may be moved every frame until it starts.
    void PlayAt(double clock);
    bool IsPlaying() const;  // also while it waits for its moment or a one-shot of it sounds
    float PlayTime() const;  // position in seconds
    void SetPlayTime(float seconds);
    int64_t PlaySamples() const;
    void SetPlaySamples(int64_t samples);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { Stop(); }

private:
    friend class AudioVoices;
    void Begin(int64_t at);

    int _voice = 0;            // number of the clip's voice, 0 for none
    int64_t _firstSample = 0;  // where the next Play begins
};

// The ear; usually on the camera. Without one, everything is heard flat.
class AudioListener : public Component {
public:
    void OnEnabled() override;
    static AudioListener* Current();  // of those that are on, the last that was switched on
};

}  // namespace engine
