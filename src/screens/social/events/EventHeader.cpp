/*
 * Fills a popup's event panel from one event: banner, mode icon, goal, mutators and level title.
 * Without an event the panel is switched off and its contents are left alone.
 */
#include "screens/social/events/EventHeader.h"

#include "level/run/LevelManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "screens/EventGoal.h"

COMPONENT(EventHeader, Component, ImageEventBanner, LabelEventLevel, LabelLevelTitle, LabelLevelSubtitle,
          ImageEventRace, ImageEventTimed)

void EventHeader::SetEventLevelInfo(const Data::Event::EventData* event) {
    Node().SetActive(event != nullptr);
    if (!event) return;
    // An event without a banner keeps the picture set before.
    if (auto banner = CelebrationManager::Instance()->GetEventBannerSprite(event->Celebration))
        ImageEventBanner->SetSprite(banner);
    // Modes other than Race and Timed show neither icon.
    ImageEventRace->SetActive(event->Mode == Data::Event::Mode::Race);
    ImageEventTimed->SetActive(event->Mode == Data::Event::Mode::Timed);
    LabelLevelTitle->SetText(EventGoalText(*event));
    LabelLevelSubtitle->SetText(EventManager::GetMutatorsName(*event));
    LabelEventLevel->SetText(LevelManager::Instance()->TitleOf(event->LevelGUID));
}
