#include "screens/social/events/EventHeader.h"

#include "foundation/TimeHelper.h"
#include "level/run/LevelManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "screens/social/SocialScreens.h"

COMPONENT(EventHeader, Component, ImageEventBanner, LabelEventLevel, LabelLevelTitle, LabelLevelSubtitle,
          ImageEventRace, ImageEventTimed)

using namespace SocialScreens;

namespace {
std::string GoalOf(const Data::Event::EventData& event) {
    switch (event.Mode) {
        case Data::Event::Mode::Race:
            return Format("UIEvent_Race",
                          {FormatNumber(event.LengthOfRace() * Meta::Config().Level.DistanceModifier, "F0")});
        case Data::Event::Mode::Timed: return Format("UIEvent_Timed", {TimeHelper::FormatEventTime(event.RaceTotal)});
        default: return {};
    }
}
}  // namespace

void EventHeader::SetEventLevelInfo(const Data::Event::EventData* event) {
    Node().SetActive(event != nullptr);
    if (!event) return;
    if (auto banner = CelebrationManager::Instance()->GetEventBannerSprite(event->Celebration))
        ImageEventBanner->SetSprite(banner);
    ImageEventRace->SetActive(event->Mode == Data::Event::Mode::Race);
    ImageEventTimed->SetActive(event->Mode == Data::Event::Mode::Timed);
    LabelLevelTitle->SetText(GoalOf(*event));
    LabelLevelSubtitle->SetText(EventManager::GetMutatorsName(*event));
    LabelEventLevel->SetText(LevelManager::Instance()->TitleOf(event->LevelGUID));
}
