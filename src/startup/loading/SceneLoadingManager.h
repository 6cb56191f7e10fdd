#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Changes between the game and the pattern editor.
class SceneLoadingManager {
public:
    static SceneLoadingManager* Instance() { return nullptr; }

    Ref<Button> ReturnToPatternEditorOptions;  // shown while a pattern is tried out

    void OnReturnToPatternEditor() {}
};
