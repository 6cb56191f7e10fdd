/*
 * Ties three sliders to the volumes of their channels, applying each change at once and saving on
 * hide or when the app is paused. Moving the sound slider also notes the time, and OnFrame plays a
 * sample once that slider has rested long enough.
 */
#include "screens/main/settings/PopupAudioSettings.h"

#include "presentation/audio/SoundManager.h"
#include "screens/main/settings/PopupSettings.h"

COMPONENT(PopupAudioSettings, PopupBase, SliderMusic, SliderSounds, SliderVoices, OnMusicValueChanged,
          OnSoundsValueChanged, OnVoiceValueChanged)

namespace {

constexpr double SampleDelay = 0.2;  // seconds after the slider has come to rest

void ShowVolume(Slider& slider, AudioChannels channel) {
    const float volume = VolumeChannels::GetVolume(channel);
    // The inverse of TakeVolume: a volume of 0.5 puts the slider at 0.25, whose root is 0.5 again.
    // Both must change together, or the volume would drift each time the popup opens.
    slider.SetValue(volume * volume);
}

void TakeVolume(const Slider& slider, AudioChannels channel) {
    VolumeChannels::SetVolume(channel, std::sqrt(slider.Value()));
}

}  // namespace

void PopupAudioSettings::OnShow() {
    PopupBase::OnShow();
    ShowVolume(*SliderMusic, AudioChannels::Music);
    ShowVolume(*SliderSounds, AudioChannels::SFX);
    ShowVolume(*SliderVoices, AudioChannels::Voice);
    _lastTimeSoundVolumeChanged.reset();  // that was not the player
}

void PopupAudioSettings::OnHide() {
    PopupBase::OnHide();
    PopupSettings::Save();
}

void PopupAudioSettings::OnAppPaused(bool paused) {
    if (paused) PopupSettings::Save();
}

void PopupAudioSettings::OnMusicValueChanged() { TakeVolume(*SliderMusic, AudioChannels::Music); }
void PopupAudioSettings::OnVoiceValueChanged() { TakeVolume(*SliderVoices, AudioChannels::Voice); }

void PopupAudioSettings::OnSoundsValueChanged() {
    TakeVolume(*SliderSounds, AudioChannels::SFX);
    // Every further move restarts the wait, so a long drag gives one sample at its end.
    _lastTimeSoundVolumeChanged = Time::RealNow();
}

void PopupAudioSettings::OnFrame() {
    if (!_lastTimeSoundVolumeChanged || Time::RealNow() - *_lastTimeSoundVolumeChanged <= SampleDelay) return;
    // Cleared before playing, so the sample sounds once.
    _lastTimeSoundVolumeChanged.reset();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Neutral);
}
