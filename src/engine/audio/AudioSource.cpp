#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioVoices.h"
#include "engine/audio/Mixer.h"

static void GroupName(engine::FieldMarks& marks) { marks.Names = "mixer group"; }

COMPONENT(engine::AudioSource, engine::Component, Clip, Volume, Pitch, Loop, Mute, Pan, (Group, GroupName), Priority,
          PlayOnWake, Placed, MinDistance, MaxDistance, Doppler, Spread, BypassEffects, BypassListenerEffects,
          BypassReverb, IgnoreListenerPause, IgnoreListenerVolume, RollOff, Play, Stop, Pause, Resume)
COMPONENT(engine::AudioListener, engine::Component)

namespace engine {

void AudioSource::Begin(int64_t at) {
    AudioVoices& voices = AudioVoices::Current();
    voices.Stop(_voice);
    _voice =
        IsOn() && Clip ? voices.Start(*this, Clip, std::clamp<int64_t>(_firstSample, 0, Clip->Samples() - 1), at) : 0;
    _firstSample = 0;
}

void AudioSource::Play() { Begin(0); }

void AudioSource::PlayAt(double clock) {
    int64_t at = std::llround(clock * Mixer::SampleRate());
    auto state = AudioVoices::Current().StateOf(_voice);
    if (state && !state->HasBegun)
        AudioVoices::Current().MoveStart(_voice, at);
    else
        Begin(at);
}

void AudioSource::PlayOneShot(const std::shared_ptr<AudioClip>& clip, float scale) {
    if (IsOn() && clip) AudioVoices::Current().StartOneShot(*this, clip, scale);
}

void AudioSource::Stop() { AudioVoices::Current().StopAll(*this); }
void AudioSource::Pause() { AudioVoices::Current().SetPaused(*this, true); }
void AudioSource::Resume() { AudioVoices::Current().SetPaused(*this, false); }
bool AudioSource::IsPlaying() const { return AudioVoices::Current().IsPlaying(*this); }

int64_t AudioSource::PlaySamples() const {
    auto state = AudioVoices::Current().StateOf(_voice);
    return state ? state->Frame : _firstSample;
}

void AudioSource::SetPlaySamples(int64_t samples) {
    _firstSample = samples;
    auto state = AudioVoices::Current().StateOf(_voice);
    if (!state) return;
    Begin(state->HasBegun ? 0 : state->At);
    if (state->IsPaused) AudioVoices::Current().SetPaused(*this, true);
}

float AudioSource::PlayTime() const { return Clip ? float(double(PlaySamples()) / Clip->Rate()) : 0; }
void AudioSource::SetPlayTime(float seconds) {
    if (Clip) SetPlaySamples(std::llround(double(seconds) * Clip->Rate()));
}

void AudioSource::OnEnabled() {
    if (PlayOnWake) Play();
}
void AudioSource::OnDisabled() { Stop(); }

// ---- listener ----

namespace {
std::vector<Ref<AudioListener>> Listeners;  // in the order in which they were switched on
}

void AudioListener::OnEnabled() {
    std::erase_if(Listeners, [this](const Ref<AudioListener>& listener) { return !listener || listener == this; });
    Listeners.push_back(this);
}

AudioListener* AudioListener::Current() {
    auto found =
        std::find_if(Listeners.rbegin(), Listeners.rend(), [](AudioListener* one) { return one && one->IsOn(); });
    return found == Listeners.rend() ? nullptr : found->Get();
}

}  // namespace engine
