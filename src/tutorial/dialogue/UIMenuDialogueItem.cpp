/*
 * Presents one menu line at a time: Init resets the state, dresses the speaker, lays him out on
 * his side and starts the typing, and OnFrame starts the voice after a short delay. The item never
 * moves on by itself. OnSkip marks the line as finished, and UIMenuDialogue, which reads that
 * mark, decides whether this item gets the next line, closes its bubble or is dismissed. Items are
 * reused, so Init has to set whatever an earlier line may have changed.
 */
#include "tutorial/dialogue/UIMenuDialogueItem.h"

#include "foundation/EngineExtensions.h"
#include "presentation/animation/pulses/AnimationTextAppear.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "tutorial/dialogue/DialogueManager.h"

COMPONENT(UIMenuDialogueItem, AnimatedContent, AnimationBubble, AnimationTextAppear, AnimationSlide, LabelMessage,
          ImageSpeaker, FlashingCursor, ImageLeftBubble, ImageRightBubble, RectBubble, RectSpeaker, SpeakerRectLeft,
          SpeakerRectRight, BubbleRectLeft, BubbleRectRight, SpriteTorvek, SpriteLunsa, SpriteBubbleTorvek,
          SpriteBubbleLunsa, TextAppearDelay, OnSkip)

bool UIMenuDialogueItem::IsPlaceOf(const MenuDialogue& line) const {
    // The line is kept after a dismissal, so a speaker who is leaving still holds his place.
    // Before the first Init there is none.
    return _dialogue && _dialogue->Speaker == line.Speaker && _dialogue->Position == line.Position;
}

void UIMenuDialogueItem::OnWake() {
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &UIMenuDialogueItem::ShowText);
}

// ---- a new line ----

void UIMenuDialogueItem::Init(Line dialogue, bool isDialogueSequel) {
    _dialogue = std::move(dialogue);
    _hasFinished = _isDismissed = _isBubbleClosed = false;
    _timeShown = Time::RealNow();
    // Must be known before StartTyping, which turns the typing sound off for a line with a voice.
    _hasVoiceOver = DialogueManager::VoiceLength(*_dialogue).has_value();
    _soundStarted = false;
    // Seconds until the voice: a new speaker has to come in first, while a sequel finds him in
    // place.
    _voiceOverStartDelay = isDialogueSequel ? 0.25f : 1;

    ShowSpeaker();
    RefreshPosition();
    StartTyping(isDialogueSequel);
    // For a sequel the bubble is already open, and playing this again would open it a second time.
    if (!isDialogueSequel) AnimationBubble->Play(true);
    Node().MoveToLast();
}

void UIMenuDialogueItem::ShowSpeaker() {
    const bool isTorvek = _dialogue->Speaker == TalkingPerson::Torvek;
    ImageSpeaker->SetSprite(isTorvek ? SpriteTorvek : SpriteLunsa);
    ImageLeftBubble->SetSprite(isTorvek ? SpriteBubbleTorvek : SpriteBubbleLunsa);
    ImageRightBubble->SetSprite(isTorvek ? SpriteBubbleTorvek : SpriteBubbleLunsa);
    FlashingCursor->SetColor(DialogueManager::Instance()->GetTalkingPersonColor(_dialogue->Speaker));
}

void UIMenuDialogueItem::RefreshPosition() {
    const bool isRight = _dialogue->Position == MenuDialogue::SpeakerPosition::Right;
    ImageSpeaker->Node().SetLocalScale(Vector3(isRight ? 1 : -1, 1, 1));
    AnimationSlide->SlideInInfo.SlideDirection = isRight ? SlideType::Right : SlideType::Left;
    // He leaves by the side he came from.
    AnimationSlide->SlideOutInfo.SlideDirection = AnimationSlide->SlideInInfo.SlideDirection;
    ImageRightBubble->Node().SetActive(isRight);
    ImageLeftBubble->Node().SetActive(!isRight);
    CopyRectValues(*RectBubble, isRight ? *BubbleRectRight : *BubbleRectLeft);
    CopyRectValues(*RectSpeaker, isRight ? *SpeakerRectRight : *SpeakerRectLeft);
}

void UIMenuDialogueItem::ShowText() {
    // The language can change before this item has had its first line.
    if (_dialogue) LabelMessage->SetText(DialogueManager::Instance()->FormatDialogueText(*_dialogue, false));
}

void UIMenuDialogueItem::StartTyping(bool isDialogueSequel) {
    using TextSound = ::AnimationTextAppear::TextSound;
    ShowText();
    // ShowText has to run first, since the duration is measured on the text in the label.
    AnimationTextAppear->Duration = DialogueManager::Instance()->GetTextAppearDuration(LabelMessage->Text());
    AnimationTextAppear->StartDelay = isDialogueSequel ? 0 : TextAppearDelay;
    AnimationTextAppear->Sound = _hasVoiceOver ? TextSound::None : TextSound::Interval;
    AnimationTextAppear->Play(true);
}

// ---- while it stands ----

void UIMenuDialogueItem::OnFrame() {
    if (!_dialogue) return;
    FlashingCursor->Node().SetActive(!AnimationTextAppear->IsPlaying() && !_isDismissed && !_isBubbleClosed);

    const bool isVoiceAwaited = _hasVoiceOver && !_soundStarted && !_hasFinished && !_isDismissed;
    // Real time is compared with the moment of Init. A line that is finished or dismissed before
    // the delay is over never starts its voice.
    if (!isVoiceAwaited || Time::RealNow() - _timeShown <= _voiceOverStartDelay) return;
    SoundManager::Instance()->PlaySound(_dialogue->VoiceOverSoundID());
    _soundStarted = true;
}

void UIMenuDialogueItem::OnSkip() {
    // While the text is typing, a tap ends only the typing; the voice goes on and the line is not
    // finished yet.
    if (AnimationTextAppear->IsPlaying()) return AnimationTextAppear->Stop();
    _hasFinished = true;
    StopVoice();
}

void UIMenuDialogueItem::StopVoice() {
    if (_hasVoiceOver) SoundManager::Instance()->StopSound(_dialogue->VoiceOverSoundID());
}

void UIMenuDialogueItem::CloseBubble() {
    // OnHide comes through here as well, and a bubble that was closed earlier must not play its
    // closing again.
    if (!std::exchange(_isBubbleClosed, true)) AnimationBubble->Play(false);
}

void UIMenuDialogueItem::Dismiss() {
    // UIMenuDialogue dismisses its items in every frame in which it has nothing to show; only the
    // first call may stop the voice and hide.
    if (std::exchange(_isDismissed, true)) return;
    StopVoice();
    Hide();
}
