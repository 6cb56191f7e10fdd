/*
 * Spawns one of several candidate templates that suits the difficulty and the theme, and keeps
 * what an author changes on it. SetDifficultyAndTheme has to come before InitializeAsync, which
 * reads the stored candidates, chooses one and spawns it. Settings travel from the pattern's
 * record to a candidate and on to the record of the spawned object; while editing, they return to
 * the candidate when the object is removed or saved. The selector owns what it spawns and passes
 * linking, size and direction on to it.
 */
#include "level/selectors/Selector.h"

#include "level/patterns/Pattern.h"

RECORD(SelectableData, void, ID, (PatternObject, OptionalReference), SpawnTags, AdditionalData)
RECORD(PreviewedSelectableData, SelectableData, AddPreviewedValuesToItem)
COMPONENT(Selector, ResizableObject, (PreviewSprite, OptionalReference), SelectableLevelObjects)

namespace {
const std::string ItemsKey = "ItemsData";
}

// ---- the way into a level ----

void Selector::SetDifficultyAndTheme(PatternData::PatternDifficulty difficulty, ThemeManager::ThemeType theme) {
    _difficulty = difficulty;
    _theme = theme;
}

void Selector::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    SetEnabled(!inPlayMode);
}

Steps<> Selector::InitializeAsync(bool inPlayMode) {
    co_yield ResizableObject::InitializeAsync(inPlayMode);
    SetEnabled(!inPlayMode);
    // Removing an old object may write its settings into a candidate, so this comes before
    // ReadStoredItems, whose stored values then prevail.
    CleanInstantiatedObject();
    co_yield Empty;

    ReadStoredItems();
    if (SelectableData* chosen = FindObjectForTags(SelectableLevelObjects, _difficulty, _theme))
        SpawnPatternObject(*chosen);
    if (!inPlayMode && _spawned && AttachPreview) AttachPreview(*_spawned, *this);
}

void Selector::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    ResizableObject::PostInitObjectLinking(inPlayMode, objects);
    if (!_spawned) return;
    // The spawned object takes over the selector's trigger before it is linked.
    _spawned->AwakeTrigger = AwakeTrigger;
    _spawned->PostInitObjectLinking(inPlayMode, objects);
}

void Selector::Terminate() {
    ResizableObject::Terminate();
    CleanInstantiatedObject();
}

// ---- candidates ----

SelectableData* Selector::FindCandidate(const std::string& templateId) {
    // Candidates without a template are passed over; if two share a template, the first one is
    // found.
    for (SelectableData& candidate : SelectableLevelObjects)
        if (candidate.PatternObject && candidate.PatternObject->TemplateId == templateId) return &candidate;
    return nullptr;
}

void Selector::ReadStoredItems() {
    if (!PatternObjectData) return;
    auto stored = PatternObjectData->AdditionalData.Shared<std::vector<SelectableData>>(ItemsKey);
    if (!stored) return;
    // Stored items have no template, so each is matched by its ID and the candidate's own template
    // is kept. Items without a match are skipped, and candidates without an item stay as they are.
    for (const SelectableData& item : *stored)
        if (SelectableData* candidate = FindCandidate(item.ID))
            *candidate = {item.ID, candidate->PatternObject, item.SpawnTags, item.AdditionalData};
}

SelectableData* Selector::FindObjectForTags(std::vector<SelectableData>& objectList,
                                            PatternData::PatternDifficulty difficulty, ThemeManager::ThemeType theme) {
    // The tags are checked against the world of the theme, not the theme itself.
    theme = ThemeManager::WorldOf(theme);
    std::vector<SelectableData*> suited;
    for (SelectableData& candidate : objectList)
        if (candidate.PatternObject && PatternObjectData::VerifyTags(int(difficulty), theme, int(candidate.SpawnTags)))
            suited.push_back(&candidate);
    // No random number is drawn when there is nothing to choose between.
    if (suited.size() < 2) return suited.empty() ? nullptr : suited.front();
    return suited[size_t(Random::Range(0, int(suited.size())))];
}

void Selector::SetDifficultyForAll(PatternData::PatternDifficulty difficulties) {
    for (SelectableData& candidate : SelectableLevelObjects) {
        // Only the difficulties are replaced; the themes of each candidate stay.
        int themes = PatternObjectData::StripDifficultiesTags(int(candidate.SpawnTags));
        candidate.SpawnTags = PatternObjectData::Tags(themes | PatternObjectData::DifficultyToTags(int(difficulties)));
    }
}

// ---- the spawned object ----

void Selector::SpawnPatternObject(SelectableData& selectedData) {
    // Comes before the record is made: if the same candidate is spawned again, it first gets back
    // the settings of the object that goes, and the new one starts with them.
    CleanInstantiatedObject();
    // FindObjectForTags never returns such a candidate, so this is for callers that bring their
    // own.
    if (!selectedData.PatternObject) {
        auto* pattern = Node().GetInParents<Pattern>();
        return Log::Error("the selector {} has no template for the tags {} in the pattern {}", Node().Name(),
                          int(selectedData.SpawnTags), pattern ? pattern->Node().Name() : "");
    }
    _spawned = Clone(selectedData.PatternObject, &Node());
    _spawned->PatternObjectData = RecordFor(selectedData);
    PlaceSpawned();  // joints and chains are made where their object stands
    // The selector is enabled only for editing, so a disabled one means play mode.
    _spawned->Initialize(!IsEnabled());
    PlaceSpawned();  // for editing it has placed itself, as if it had no parent

    if (_spawned->PlacementCollider) _spawned->PlacementCollider->Node().SetActive(false);
    if (auto* resizable = dynamic_cast<ResizableObject*>(_spawned.Get())) resizable->SetSize(Size());
    UpdatePlaceHolderSprites();
}

std::shared_ptr<PatternObjectData> Selector::RecordFor(const SelectableData& selectedData) const {
    auto record = std::make_shared<::PatternObjectData>(selectedData.PatternObject->TemplateId);
    record->Tag = int(selectedData.SpawnTags);
    // The cast cuts towards zero: 12.7 becomes 12 and -3.5 becomes -3. The object itself stands
    // exactly on the selector, as PlaceSpawned puts it there.
    record->X = int(Node().Position().x);
    record->Y = int(Node().Position().y);
    record->Z = int(Node().Depth());
    record->Angle = Node().LocalRotation();
    record->FlipX = IsFlipped();
    record->AdditionalData = selectedData.AdditionalData;
    return record;
}

void Selector::PlaceSpawned() {
    Vector3 scale = Node().LocalScale();
    // The sign comes from the record alone. With a scale of -2 the object gets 2, or -2 if it is
    // flipped and can be.
    float side = IsFlipped() && _spawned->CanFlipX ? -1.f : 1.f;
    _spawned->Node().SetLocalPosition(Vector2(0, 0));
    _spawned->Node().SetLocalRotation(0);
    _spawned->Node().SetLocalScale(Vector3(std::abs(scale.x) * side, std::abs(scale.y), scale.z));
}

void Selector::KeepSettingsOfSpawned() {
    // In play nothing is written back, so the candidates stay as the pattern stored them.
    if (!_spawned || !IsEnabled()) return;
    if (SelectableData* candidate = FindCandidate(_spawned->TemplateId))
        candidate->AdditionalData = _spawned->PatternObjectData->AdditionalData;
}

void Selector::CleanInstantiatedObject() {
    KeepSettingsOfSpawned();
    // The member is emptied first, so whatever runs during Terminate already finds the selector
    // empty.
    if (LevelObject* spawned = std::exchange(_spawned, nullptr)) {
        spawned->Terminate();
        Destroy(&spawned->Node());
    }
    UpdatePlaceHolderSprites();
}

// ---- editing ----

void Selector::UpdatePlaceHolderSprites() {
    if (!PreviewSprite) return;
    PreviewSprite->Node().SetActive(IsEnabled() && !_spawned);
    PreviewSprite->FlipX = IsFlipped();
}

void Selector::OnSizeChanged() {
    if (auto* resizable = dynamic_cast<ResizableObject*>(_spawned.Get())) {
        resizable->SetSize(Size());
        SetSize(resizable->Size());  // it may have limits of its own
    }
    if (PreviewSprite) PreviewSprite->Size = Size();
    ResizableObject::OnSizeChanged();
}

void Selector::FlipXScale() {
    // The record holds the direction, and the lines below read it through IsFlipped, so it has to
    // change first.
    PatternObjectData->FlipX = !PatternObjectData->FlipX;
    if (_spawned) PlaceSpawned();
    if (PreviewSprite) PreviewSprite->FlipX = IsFlipped();
}

void Selector::Save() {
    ResizableObject::Save();
    // The settings must be collected before the list is copied below, and before the object may be
    // removed.
    KeepSettingsOfSpawned();
    if (!IsEnabled()) CleanInstantiatedObject();
    // The next loop reads the template of every candidate, so those without one have to go first.
    std::erase_if(SelectableLevelObjects, [](const SelectableData& candidate) { return !candidate.PatternObject; });
    for (SelectableData& candidate : SelectableLevelObjects) candidate.ID = candidate.PatternObject->TemplateId;

    // Templates are removed from a copy, so the stored list has only IDs while the selector can go
    // on spawning from its own.
    auto items = std::make_shared<std::vector<SelectableData>>(SelectableLevelObjects);
    for (SelectableData& item : *items) item.PatternObject = nullptr;
    PatternObjectData->AdditionalData.Share(ItemsKey, items);
}
