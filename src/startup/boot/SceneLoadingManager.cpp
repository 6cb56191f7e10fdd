/*
 * Loads a scene by name or number and keeps an overlay up until it is done.
 */
#include "startup/boot/SceneLoadingManager.h"

#include "engine/core/Scene.h"
#include "startup/flow/SceneNames.h"

COMPONENT(SceneLoadingManager, Component, LoadingOverlay, ReturnToPatternEditorOptions, OnReturnToPatternEditor)

void SceneLoadingManager::OnWake() {
    Singleton::OnWake();
    ReturnToPatternEditorOptions->Node().SetActive(false);
    LoadingOverlay->SetActive(false);
}

void SceneLoadingManager::OnReturnToPatternEditor() { LoadScene(0, std::string(SceneNames::PatternEditor)); }

void SceneLoadingManager::LoadScene(int sceneNumber, const std::string& sceneName) {
    // A number outside the list of scenes throws, because at() checks the range.
    StartTask(LoadSceneAsync(sceneName.empty() ? Scenes::Names().at(size_t(sceneNumber)) : sceneName));
}

// Takes the name by value, since the task runs on after LoadScene and its string are gone.
Task SceneLoadingManager::LoadSceneAsync(std::string sceneName) {
    auto load = Scenes::LoadAsync(sceneName);
    LoadingOverlay->SetActive(true);
    while (!load->IsDone()) co_await NextFrame();
    LoadingOverlay->SetActive(false);
}
