#pragma once
#include "backend/records/Social.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Says which event a popup is about: its goal, its level and its rules.
class EventHeader : public Component {
public:
    Ref<Image> ImageEventBanner;
    Ref<RichTextLabel> LabelEventLevel, LabelLevelTitle, LabelLevelSubtitle;
    Ref<SceneObject> ImageEventRace, ImageEventTimed;

    void SetEventLevelInfo(const Data::Event::EventData* event);  // none switches it off
};
