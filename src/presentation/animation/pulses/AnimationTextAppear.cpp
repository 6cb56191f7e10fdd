/*
 * Types out a label by setting how many of its characters are visible. OnBegin turns the text into
 * running typing times, VisibleCharacters looks up the progress in them, and UpdateAnimation
 * applies the count and plays the sounds. A text that changes during a run keeps the old times
 * until the next OnBegin.
 */
#include "presentation/animation/pulses/AnimationTextAppear.h"

#include "engine/ui/text/Markup.h"
#include "engine/ui/text/WorldText.h"
#include "presentation/audio/SoundManager.h"

ENUMERATION(AnimationTextAppear::TextSound, None, CharacterAppear, Interval)
COMPONENT(AnimationTextAppear, AnimationPulse, TargetType, PunctuationWaitTimeFactor, Sound, SpeechSoundInterval)

TextBlock* AnimationTextAppear::Label() {
    if (TargetType == TextTargetTypes::RichTextLabelUI) return GetTarget<RichTextLabel>();
    if (TargetType == TextTargetTypes::RichTextLabelWorld) return GetTarget<WorldText>();
    // With no label the table of times stays empty and nothing is hidden, but the sounds still
    // play.
    return nullptr;
}

int AnimationTextAppear::CharacterCount() {
    TextBlock* label = Label();
    return label ? label->CharacterCount() : 0;
}

void AnimationTextAppear::ResetToDefaultState() {
    if (TextBlock* label = Label()) label->SetVisibleCharacters(-1);
}

void AnimationTextAppear::OnBegin() {
    _lastVisibleCharacterCount = 0;
    _characterProgress.clear();
    TextBlock* label = Label();
    if (!label) return;
    MarkedText text;
    text.Parse(label->Text(), label->HasMarkup());
    int time = 0;
    for (char16_t character : text.Characters) {
        bool isHeavy = std::u16string_view(u",.?!").find(character) != std::u16string_view::npos;
        // With a factor of 10, "Hi, a" gives 1, 2, 12, 13, 14.
        _characterProgress.push_back(time += isHeavy ? PunctuationWaitTimeFactor : 1);
    }
}

int AnimationTextAppear::VisibleCharacters(float progress) const {
    if (progress >= 1 || _characterProgress.empty()) return -1;
    float time = progress * float(_characterProgress.back());
    // In that example progress 0.5 is time 7; the first larger entry is 12 at index 2, so 3
    // characters show. The comma is thus seen first and the pause follows it. The search needs
    // times that never fall.
    auto typed = std::ranges::upper_bound(_characterProgress, time);
    return typed == _characterProgress.end() ? -1 : int(typed - _characterProgress.begin()) + 1;
}

void AnimationTextAppear::UpdateAnimation() {
    const float progress = AnimationProgress();
    const int count = progress > 0 ? VisibleCharacters(progress) : 0;
    if (TextBlock* label = Label()) label->SetVisibleCharacters(count);
    if (progress <= 0 || progress >= 1) return;

    // Stores the new count and compares it with the old one. Without a label it goes from 0 to -1
    // just once, so CharacterAppear sounds a single time while Interval goes on.
    const bool hasTyped = std::exchange(_lastVisibleCharacterCount, count) != count;
    if (Sound == TextSound::CharacterAppear && hasTyped) PlaySound();
    if (Sound == TextSound::Interval && GameTime() - _lastTimeSoundPlayed > SpeechSoundInterval) PlaySound();
}

void AnimationTextAppear::PlaySound() {
    SoundManager::Instance()->PlaySound(SoundIDs::Voice::Dialogue);
    _lastTimeSoundPlayed = GameTime();
}
