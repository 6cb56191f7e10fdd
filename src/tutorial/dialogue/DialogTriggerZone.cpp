#include "tutorial/dialogue/DialogTriggerZone.h"

#include "level/patterns/PatternObjectData.h"
#include "simulation/run/GameManager.h"
#include "tutorial/dialogue/DialogueManager.h"

COMPONENT(DialogTriggerZone, ResizableObject, Collider, OutlineLine, (ObjectDialog, OptionalReference), TalkingPerson,
          TextID)

void DialogTriggerZone::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    if (PatternObjectData) {
        const auto& settings = PatternObjectData->AdditionalData;
        TalkingPerson = ::TalkingPerson(settings.Integer("TalkingPerson").value_or(int(TalkingPerson)));
        TextID = settings.Text("TextID").value_or(TextID);
    }
    OutlineLine->Node().SetActive(!inPlayMode);
    Node().SetActive(true);
}

void DialogTriggerZone::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    ResizableObject::PostInitObjectLinking(inPlayMode, objects);
    ObjectDialog = GetLinkedObject(objects, "ObjectDialog");
    Node().SetActive(IsSubjectThere());
}

void DialogTriggerZone::Save() {
    ResizableObject::Save();
    auto& settings = PatternObjectData->AdditionalData;
    settings.Set("TalkingPerson", int(TalkingPerson));
    settings.Set("TextID", TextID);
    if (ObjectDialog)
        settings.Set("ObjectDialog", ObjectDialog->PatternObjectData->GUID);
    else
        settings.Remove("ObjectDialog");
}

void DialogTriggerZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Collider->SetSize(Size());
    Vector2 half = Size() / 2.f;
    OutlineLine->Points = {-half, {half.x, -half.y}, half, {-half.x, half.y}, -half};
}

void DialogTriggerZone::OnTriggerEntered(engine::Collider& other) {
    ResizableObject::OnTriggerEntered(other);
    if (GameManager::Instance()->IsEditing || !IsSubjectThere() || !Node().IsActive()) return;
    Node().SetActive(false);
    DialogueManager* dialogue = DialogueManager::Instance();  // a level that is only tried out has none
    if (dialogue && dialogue->IsGameDialogueCompleted()) dialogue->ShowInGameDialogue(TalkingPerson, TextID);
}
