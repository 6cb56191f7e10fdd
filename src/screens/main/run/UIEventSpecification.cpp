/*
 * Fills the banner of an event and takes it down by itself: Show sets a timer along with texts,
 * icons and colours, and OnFrame hides the banner when the time is up.
 */
#include "screens/main/run/UIEventSpecification.h"

#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/audio/SoundManager.h"
#include "screens/EventGoal.h"

COMPONENT(UIEventSpecification, AnimatedContent, BackgroundLeftImages, BackgroundRightImages, BackgroundCenterImage,
          AnimationRace, AnimationTimed, LabelEventMode, LabelEventType, ShowTime)

void UIEventSpecification::Show(const Data::Event::EventData& event) {
    AnimatedContent::Show();
    _showTime = ShowTime;
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Event_Banner);
    // A mode that is neither Race nor Timed leaves both animations off.
    AnimationRace->Node().SetActive(event.Mode == Data::Event::Mode::Race);
    AnimationTimed->Node().SetActive(event.Mode == Data::Event::Mode::Timed);
    LabelEventMode->SetText(EventGoalText(event));
    LabelEventType->SetText(EventManager::GetMutatorsName(event));
    SetBackgroundColors(event);
}

void UIEventSpecification::SetBackgroundColors(const Data::Event::EventData& event) {
    auto colors = CelebrationManager::Instance()->GetEventBannerInGameColors(event.Celebration);
    BackgroundCenterImage->SetSprite(colors.MiddleImage);
    // Without a sprite the image is disabled rather than left on with nothing to show.
    BackgroundCenterImage->SetEnabled(colors.MiddleImage != nullptr);
    for (Image* image : BackgroundLeftImages) image->SetColor(colors.Left);
    for (Image* image : BackgroundRightImages) image->SetColor(colors.Right);
}

void UIEventSpecification::OnFrame() {
    _showTime -= Time::Delta();
    // The timer keeps falling below zero after the banner has gone, so the test of IsVisible stops
    // Hide from being called again on later frames.
    if (_showTime < 0 && IsVisible()) Hide();
}
