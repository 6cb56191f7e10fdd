#pragma once
#include "level/objects/ResizableObject.h"
#include "level/patterns/PatternData.h"

// What a selector may spawn.
struct SelectableData {
    std::string ID;                       // of the template
    Ref<LevelObject> PatternObject;       // the template; patterns do not store it
    PatternObjectData::Tags SpawnTags{};  // the difficulties and themes that it suits
    ::AdditionalData AdditionalData;      // for the record of the spawned object
};

// The same while an author tries it out.
struct PreviewedSelectableData : SelectableData {
    bool AddPreviewedValuesToItem = true;
};

// Stands in a pattern for a kind of object, and spawns in its own place, size and direction the one that suits
// the difficulty and the theme. Unlike other objects it is enabled only while the pattern is edited.
class Selector : public ResizableObject {
public:
    Ref<SpriteRenderer> PreviewSprite;  // while it is edited and empty
    std::vector<SelectableData> SelectableLevelObjects;

    // Set by the authoring tools, which put their preview on what is spawned for editing.
    inline static void (*AttachPreview)(LevelObject& spawned, Selector& selector) = nullptr;

    void SetDifficultyAndTheme(PatternData::PatternDifficulty difficulty, ThemeManager::ThemeType theme);
    void SetDifficultyForAll(PatternData::PatternDifficulty difficulties);
    // Of several, one by chance, whatever the level's seed.
    static SelectableData* FindObjectForTags(std::vector<SelectableData>& objectList,
                                             PatternData::PatternDifficulty difficulty, ThemeManager::ThemeType theme);
    virtual void SpawnPatternObject(SelectableData& selectedData);
    void CleanInstantiatedObject();
    virtual void UpdatePlaceHolderSprites();

    LevelObject* Spawned() const { return _spawned; }
    bool HasInstantiatedObject() const { return bool(_spawned); }
    SceneObject* ShowItemPreview() const { return _spawned ? &_spawned->Node() : nullptr; }

    void InitializeSync(bool inPlayMode) override;
    Steps<> InitializeAsync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void Terminate() override;
    void OnSizeChanged() override;
    void FlipXScale() override;
    void Save() override;
    bool MirrorsItself() const override { return false; }

protected:
    bool IsFlipped() const { return PatternObjectData && PatternObjectData->FlipX; }

private:
    SelectableData* FindCandidate(const std::string& templateId);
    void ReadStoredItems();
    std::shared_ptr<::PatternObjectData> RecordFor(const SelectableData& selectedData) const;
    void PlaceSpawned();
    void KeepSettingsOfSpawned();  // what it has saved becomes its candidate's

    PatternData::PatternDifficulty _difficulty{};
    ThemeManager::ThemeType _theme{};
    Ref<LevelObject> _spawned;
};
