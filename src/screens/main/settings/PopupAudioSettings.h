#pragma once
#include "presentation/windows/PopupBase.h"

// The three volumes. A slider stands at the square of its volume, which spreads what the ear tells apart evenly.
class PopupAudioSettings : public PopupBase {
public:
    Ref<Slider> SliderMusic, SliderSounds, SliderVoices;

    void OnMusicValueChanged();
    void OnSoundsValueChanged();
    void OnVoiceValueChanged();

    void OnFrame() override;
    void OnAppPaused(bool paused) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    std::optional<double> _lastTimeSoundVolumeChanged;  // real seconds, until a sample has been played
};
