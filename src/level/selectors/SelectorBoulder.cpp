/*
 * Carries one impulse from the level data into the selector and, on saving, back into the
 * selector's record, all its candidates and the spawned boulder.
 */
#include "level/selectors/SelectorBoulder.h"

COMPONENT(SelectorBoulder, Selector, Impulse)

void SelectorBoulder::InitializeSync(bool inPlayMode) {
    Selector::InitializeSync(inPlayMode);
    if (!PatternObjectData) return;
    std::optional<float> x = PatternObjectData->AdditionalData.Number("ImpulseX");
    std::optional<float> y = PatternObjectData->AdditionalData.Number("ImpulseY");
    // Half a pair counts for nothing: with ImpulseX alone in the record, Impulse stays as it is.
    if (x && y) Impulse = {*x, *y};
}

void SelectorBoulder::Save() {
    auto store = [this](AdditionalData& data) {
        data.Set("ImpulseX", Impulse.x);
        data.Set("ImpulseY", Impulse.y);
    };
    store(PatternObjectData->AdditionalData);
    for (SelectableData& candidate : SelectableLevelObjects) store(candidate.AdditionalData);
    if (Spawned()) store(Spawned()->PatternObjectData->AdditionalData);
    Selector::Save();
}
