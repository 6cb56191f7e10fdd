#pragma once
#include <string>

#include "engine/ui/Button.h"
#include "foundation/Singleton.h"

// Leads from a pattern that is being tried out back to the pattern editor.
class SceneLoadingManager : public Singleton<SceneLoadingManager> {
public:
    Ref<SceneObject> LoadingOverlay;
    Ref<Button> ReturnToPatternEditorOptions;  // shown by whoever starts the trial

    void LoadScene(int sceneNumber, const std::string& sceneName);  // by its number when the name is empty
    void OnReturnToPatternEditor();

    void OnWake() override;

private:
    Task LoadSceneAsync(std::string sceneName);
};
