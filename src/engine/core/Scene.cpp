/*
 * Keeps the loaded scenes and carries out requests to load or unload them in the order they came.
 * Load, LoadAsync and UnloadAsync merely queue a Change; ApplyChanges works the queue off from the
 * front. A load first builds its root objects through SceneFile, over several calls if it is
 * gradual, and Enter then puts them into a new Scene and wakes them. An unload goes through
 * Remove, which destroys the roots and chooses another active scene. All of it shares the one
 * SceneState, which has no lock, so calls belong on one thread.
 */
#include "engine/core/Scene.h"

#include "engine/core/ContentProblem.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {

struct Change {
    std::string Name;
    bool IsUnload = false, IsGradual = false;
    LoadMode Mode = LoadMode::Beside;
    std::shared_ptr<SceneProgress> Progress = std::make_shared<SceneProgress>();
    // Built but not yet in a loaded scene. Until Enter places them, Clear has to destroy them from
    // here.
    std::vector<SceneObject*> Roots;
    Steps<float> Building;
};
struct SceneState {
    std::vector<std::unique_ptr<Scene>> Loaded;
    Scene Survivors;
    Scene* Active = nullptr;
    // Held by pointer so that a Change stays at its address while the queue grows, as ApplyChanges
    // keeps a reference to it during its work.
    std::vector<std::unique_ptr<Change>> Waiting;  // carried out in their order
};
SceneState& AllScenes() {
    // Not destroyed at exit, so destructors of other statics can still reach it.
    static SceneState& state = *new SceneState;
    return state;
}

std::shared_ptr<SceneProgress> Ask(Change change) {
    AllScenes().Waiting.push_back(std::make_unique<Change>(std::move(change)));
    return AllScenes().Waiting.back()->Progress;
}

// False while there is more to build.
bool Build(Change& change) {
    if (!change.Building) change.Building = SceneFile::BuildScene(change.Name, change.Roots);
    try {
        // Time is asked for after a step, so a gradual load advances by at least one step per call
        // even on a busy frame.
        while (change.Building.Next())
            if (change.IsGradual && !Loop::HasTimeLeft()) return false;
    } catch (...) {
        Log::CaughtException("the scene " + change.Name);  // it opens as far as it has come
    }
    return true;
}

}  // namespace

Scene* Scenes::Active() {
    SceneState& all = AllScenes();
    if (!all.Active) {
        // Code without a scene file, such as a test, builds in a scene without a name.
        all.Loaded.push_back(std::make_unique<Scene>());
        all.Active = all.Loaded.back().get();
    }
    return all.Active;
}

// Names may repeat, since Enter doesn't check them; the scene loaded earliest wins.
Scene* Scenes::Find(std::string_view name) {
    for (auto& scene : AllScenes().Loaded)
        if (scene->_name == name) return scene.get();
    return nullptr;
}

void Scenes::SetActive(std::string_view name) {
    if (Scene* scene = Find(name))
        AllScenes().Active = scene;
    else
        Log::Warning("no loaded scene {} to make active", name);
}

int Scenes::Count() {
    return int(std::count_if(AllScenes().Loaded.begin(), AllScenes().Loaded.end(),
                             [](const auto& scene) { return !scene->_name.empty(); }));
}

void Scenes::SurviveLoads(SceneObject* root) {
    if (root->_parent) throw std::logic_error("only a root object can survive scene loads: " + root->Name());
    SceneObjectAccess::PlaceInScene(*root, &AllScenes().Survivors);
}

void Scenes::Load(std::string_view name, LoadMode mode) { Ask({.Name = std::string(name), .Mode = mode}); }

std::vector<std::string> Scenes::Names() {
    auto list = Resources::Load<TextAsset>("scenes");
    try {
        if (list) return Json::FromTree<std::vector<std::string>>(Json::Parse(list->Text, "scenes.json"));
    } catch (const JsonError& error) {
        ContentProblem::Report({"scenes.json", "", error.what()});
    }
    return {};
}

std::shared_ptr<SceneProgress> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
    return Ask({.Name = std::string(name), .IsGradual = true, .Mode = mode});
}
std::shared_ptr<SceneProgress> Scenes::UnloadAsync(std::string_view name) {
    return Ask({.Name = std::string(name), .IsUnload = true});
}

// Ends only because Destroy takes the root out of _roots; roots added meanwhile are destroyed too.
void Scenes::Empty(Scene& scene) {
    while (!scene._roots.empty()) Destroy(scene._roots.back());
}

void Scenes::ApplyChanges() {
    SceneState& all = AllScenes();
    // With two waiting and a third asked for while the first wakes, count stays 2 and the third is
    // left for the next call.
    for (size_t count = all.Waiting.size(); count > 0; --count) {  // those asked for meanwhile wait
        Change& change = *all.Waiting.front();
        if (change.IsUnload) {
            if (Scene* scene = Find(change.Name)) Remove(scene);
        } else if (!SceneFile::HasScene(change.Name)) {
            Log::Error("no scene {}", change.Name);
        } else if (!Build(change)) {
            // The change stays at the front, so later ones wait behind it and the order holds.
            change.Progress->_progress = change.Building.Last().value_or(0);
            return;
        } else {
            Enter(change.Name, change.Roots, change.Mode);
        }
        // Also reached when the scene is unknown, so whoever waits for the progress is not left
        // hanging.
        change.Progress->_progress = 1;
        change.Progress->_done = true;
        all.Waiting.erase(all.Waiting.begin());
    }
}

void Scenes::Enter(const std::string& name, const std::vector<SceneObject*>& roots, LoadMode mode) {
    SceneState& all = AllScenes();
    Scene* scene = all.Loaded.emplace_back(std::make_unique<Scene>()).get();
    scene->_name = name;
    // First, so that what the others leave behind at their end lies here.
    if (mode == LoadMode::Alone || !all.Active) all.Active = scene;
    while (mode == LoadMode::Alone && all.Loaded.front().get() != scene) Remove(all.Loaded.front().get());
    // All roots are placed before any wakes, so waking objects find the scene complete.
    for (SceneObject* root : roots) SceneObjectAccess::PlaceInScene(*root, scene);
    SceneObjectAccess::Wake(roots);
}

void Scenes::Remove(Scene* scene) {
    SceneState& all = AllScenes();
    // Active is still set while the objects end; were it null, a call to Active() from them would
    // make a new scene.
    Empty(*scene);
    if (all.Active == scene) all.Active = nullptr;
    std::erase_if(all.Loaded, [&](const auto& loaded) { return loaded.get() == scene; });
    if (!all.Active && !all.Loaded.empty()) all.Active = all.Loaded.front().get();
}

void Scenes::Clear() {
    SceneState& all = AllScenes();
    for (const auto& change : std::exchange(all.Waiting, {}))
        for (SceneObject* root : change->Roots) Destroy(root);
    while (!all.Loaded.empty()) Remove(all.Loaded.front().get());
    Empty(all.Survivors);
}

void Scenes::Visit(const std::function<bool(SceneObject*)>& stopWhenTrue) {
    auto visit = [&](const Scene& scene) {
        // By index, with the size read anew, because the callback may add roots, which would break
        // iterators.
        for (size_t i = 0; i < scene._roots.size(); ++i)
            if (stopWhenTrue(scene._roots[i])) return true;
        return false;
    };
    if (visit(AllScenes().Survivors)) return;
    for (auto& scene : AllScenes().Loaded)
        if (visit(*scene)) return;
}

SceneObject* Scenes::Template(std::string_view name) { return SceneFile::Template(name); }

}  // namespace engine
