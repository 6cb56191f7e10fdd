#pragma once
#include "presentation/animation/AnimationPulse.h"

// Types a text, lingering on punctuation. Plain texts stay as they are, but talk.
class AnimationTextAppear : public AnimationPulse {
public:
    enum class TextSound { None, CharacterAppear, Interval };

    TextTargetTypes TargetType = TextTargetTypes::RichTextLabelUI;
    int PunctuationWaitTimeFactor = 10;  // as long as so many letters
    TextSound Sound = TextSound::None;
    float SpeechSoundInterval = 0.2f;  // seconds

    int CharacterCount();  // of the whole text
    bool CanEase() const override { return false; }
    void ResetToDefaultState() override;  // the whole text

protected:
    void OnBegin() override;
    void UpdateAnimation() override;

private:
    TextBlock* Label();
    int VisibleCharacters(float progress) const;
    void PlaySound();

    std::vector<int> _characterProgress;  // letter times until each character has been typed
    int _lastVisibleCharacterCount = 0;
    double _lastTimeSoundPlayed = 0;
};
