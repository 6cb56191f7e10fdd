#pragma once
#include "presentation/animation/AnimatedContent.h"
#include "tutorial/dialogue/Dialogue.h"

class AnimationSlide;
class AnimationTextAppear;

// A speaker at one edge of the screen, and his speech bubble. Only the player ends a line.
class UIMenuDialogueItem : public AnimatedContent {
public:
    using Line = std::shared_ptr<const MenuDialogue>;

    Ref<AnimationUnit> AnimationBubble;  // in: it opens
    Ref<::AnimationTextAppear> AnimationTextAppear;
    Ref<::AnimationSlide> AnimationSlide;
    Ref<RichTextLabel> LabelMessage;
    Ref<Image> ImageSpeaker, FlashingCursor, ImageLeftBubble, ImageRightBubble;
    Ref<Rectangle> RectBubble, RectSpeaker;
    Ref<Rectangle> SpeakerRectLeft, SpeakerRectRight, BubbleRectLeft, BubbleRectRight;  // their places, beside them
    std::shared_ptr<Sprite> SpriteTorvek, SpriteLunsa, SpriteBubbleTorvek, SpriteBubbleLunsa;
    float TextAppearDelay = 0;  // seconds that a new bubble has to open

    const Line& Dialogue() const { return _dialogue; }
    bool HasFinished() const { return _hasFinished; }
    bool IsDismissed() const { return _isDismissed; }
    bool IsBubbleClosed() const { return _isBubbleClosed; }
    bool IsPlaceOf(const MenuDialogue& line) const;  // the same speaker on the same side

    void Init(Line dialogue, bool isDialogueSequel);
    void OnSkip();       // a tap: first the whole text, then the end of the line
    void CloseBubble();  // the speaker stays
    void Dismiss();

    void OnWake() override;
    void OnFrame() override;

protected:
    void OnHide() override { CloseBubble(); }

private:
    void ShowSpeaker();
    void RefreshPosition();
    void ShowText();
    void StartTyping(bool isDialogueSequel);
    void StopVoice();

    Line _dialogue;
    bool _hasVoiceOver = false, _soundStarted = false;
    double _timeShown = 0;
    float _voiceOverStartDelay = 0;
    bool _hasFinished = false, _isDismissed = false, _isBubbleClosed = false;
};
