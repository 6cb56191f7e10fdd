#pragma once
#include "level/objects/TriggerZone.h"
#include "tutorial/dialogue/Dialogue.h"

// An unseen spot in a level where one of the two says something, unless somebody is speaking.
class DialogTriggerZone : public TriggerZone {
public:
    Ref<LevelObject> ObjectDialog;  // what the line is about; without it there, nothing is said. Or none
    ::TalkingPerson TalkingPerson{};
    std::string TextID;

    void InitializeSync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void Save() override;
    void OnTriggerEntered(engine::Collider& other) override;

private:
    bool IsSubjectThere() const { return !ObjectDialog || ObjectDialog->Node().IsActive(); }
};
