#pragma once
#include "presentation/animation/AnimatedContent.h"

namespace Data::Event {
struct EventData;
}
class AnimationSpriteSequence;

// The banner that opens the run of an event with its goal and its rules. The countdown waits until it has gone.
class UIEventSpecification : public AnimatedContent {
public:
    std::vector<Ref<Image>> BackgroundLeftImages, BackgroundRightImages;
    Ref<Image> BackgroundCenterImage;
    Ref<AnimationSpriteSequence> AnimationRace, AnimationTimed;
    Ref<RichTextLabel> LabelEventMode, LabelEventType;
    float ShowTime = 2.5f;

    void Show(const Data::Event::EventData& event);
    void SetBackgroundColors(const Data::Event::EventData& event);

    void OnFrame() override;

private:
    float _showTime = 0;  // left
};
