#pragma once
#include <memory>
#include <string>

#include "engine/core/Asset.h"
#include "engine/core/Component.h"

namespace engine {

// A sound: short ones decoded at load, long ones streamed.
class AudioClip : public Asset {
public:
    float Length() const;  // seconds
    int64_t Samples() const;

private:
    friend class Mixer;
    friend class AudioSource;
    friend struct AudioEngine;
    struct Data;
    std::shared_ptr<Data> _data;
};

// Plays clips from its node. The time scale does not touch it.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> Clip;
    float Volume = 1;
    float Pitch = 1;
    bool Loop = false;
    bool Mute = false;
    float Pan = 0;                 // -1 left to 1 right
    std::string Group = "SFXGame"; // of the mixer
    int Priority = 128;            // 0 is the most important
    bool PlayOnWake = false;
    float Placed = 0;              // 0 flat, 1 heard from its place
    float MinDistance = 200, MaxDistance = 1000;
    // Stored for whoever copies sources; without effect.
    float Doppler = 1, Spread = 0, ReverbMix = 1;
    bool BypassEffects = false, BypassListenerEffects = false, BypassReverb = false;
    bool IgnoreListenerPause = false, IgnoreListenerVolume = false;
    int RollOff = 0;

    void Play();                   // from the start
    void Stop();                   // one-shots too
    void Pause();
    void Resume();
    void PlayOneShot(const std::shared_ptr<AudioClip>& clip, float scale = 1);
    // At a moment of Mixer::Clock; may be moved every frame until it starts.
    void PlayAt(double clock);
    bool IsPlaying() const;        // also while a one-shot of this source sounds
    float PlayTime() const;        // position in seconds
    void SetPlayTime(float seconds);
    int64_t PlaySamples() const;
    void SetPlaySamples(int64_t samples);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    AudioSource();
    ~AudioSource() override;

private:
    REFLECTS(AudioSource);
    friend struct AudioEngine;
    struct Voice;
    std::unique_ptr<Voice> _voice;
};

// The ear; usually on the camera.
class AudioListener : public Component {};

}  // namespace engine
