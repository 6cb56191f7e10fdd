/*
 * Queues one subtitle when a collider enters the zone, then switches the zone's node off so that
 * it does not fire again while off. Speaker and text key come from the pattern object's additional
 * data and go back there in Save. The link to the subject is resolved in PostInitObjectLinking,
 * once the level's objects are at hand.
 */
#include "tutorial/dialogue/DialogTriggerZone.h"

#include "level/patterns/PatternObjectData.h"
#include "simulation/run/GameManager.h"
#include "tutorial/dialogue/DialogueManager.h"

COMPONENT(DialogTriggerZone, TriggerZone, (ObjectDialog, OptionalReference), TalkingPerson, TextID)

void DialogTriggerZone::InitializeSync(bool inPlayMode) {
    TriggerZone::InitializeSync(inPlayMode);
    if (!PatternObjectData) return;
    const auto& settings = PatternObjectData->AdditionalData;
    TalkingPerson = ::TalkingPerson(settings.Integer("TalkingPerson").value_or(int(TalkingPerson)));
    TextID = settings.Text("TextID").value_or(TextID);
}

void DialogTriggerZone::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    TriggerZone::PostInitObjectLinking(inPlayMode, objects);
    ObjectDialog = GetLinkedObject(objects, "ObjectDialog");
    // A zone whose linked object is inactive at this moment starts switched off; one without a
    // link starts active.
    Node().SetActive(IsSubjectThere());
}

void DialogTriggerZone::Save() {
    TriggerZone::Save();
    auto& settings = PatternObjectData->AdditionalData;
    settings.Set("TalkingPerson", int(TalkingPerson));
    settings.Set("TextID", TextID);
    if (ObjectDialog)
        settings.Set("ObjectDialog", ObjectDialog->PatternObjectData->GUID);
    else
        settings.Remove("ObjectDialog");
}

void DialogTriggerZone::OnTriggerEntered(engine::Collider& other) {
    TriggerZone::OnTriggerEntered(other);
    if (GameManager::Instance()->IsEditing || !IsSubjectThere() || !Node().IsActive()) return;
    // Comes before the manager is asked, so the zone is used up even when its line is dropped
    // because somebody is speaking.
    Node().SetActive(false);
    DialogueManager* dialogue = DialogueManager::Instance();  // a level that is only tried out has none
    if (dialogue && dialogue->IsGameDialogueCompleted()) dialogue->ShowInGameDialogue(TalkingPerson, TextID);
}
