#include "engine/core/Scene.h"

#include "engine/core/Log.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {
struct Change {
    std::string Name;
    bool IsUnload;
    LoadMode Mode;
    std::shared_ptr<SceneProgress> Progress;
};
struct State {
    std::vector<std::unique_ptr<Scene>> Loaded;
    Scene Survivors;
    Scene* Active = nullptr;
    std::vector<Change> Waiting;
};
State& All() {
    static State& state = *new State;
    return state;
}
}  // namespace

Scene* Scenes::Active() {
    State& all = All();
    if (!all.Active) {
        // Code without a scene file, such as a test, builds in a scene without a name.
        all.Loaded.push_back(std::make_unique<Scene>());
        all.Active = all.Loaded.back().get();
    }
    return all.Active;
}

Scene* Scenes::Find(std::string_view name) {
    for (auto& scene : All().Loaded)
        if (scene->_name == name) return scene.get();
    return nullptr;
}

void Scenes::SetActive(std::string_view name) {
    if (Scene* scene = Find(name)) All().Active = scene;
    else Log::Warning("no loaded scene {} to make active", name);
}

int Scenes::Count() { return int(All().Loaded.size()); }

void Scenes::SurviveLoads(SceneObject* root) {
    if (root->_parent) throw std::logic_error("only a root object can survive scene loads: " + root->Name());
    SceneObjectAccess::PlaceInScene(*root, &All().Survivors);
}

void Scenes::Load(std::string_view name, LoadMode mode) { LoadAsync(name, mode); }

std::vector<std::string> Scenes::Names() {
    auto list = Resources::Load<TextAsset>("scenes");
    return list ? Json::Deserialize<std::vector<std::string>>(list->Text) : std::vector<std::string>();
}

void Scenes::Load(int buildNumber, LoadMode mode) {
    std::vector<std::string> names = Names();
    if (buildNumber < 0 || size_t(buildNumber) >= names.size()) return Log::Error("no scene has the number {}", buildNumber);
    Load(names[size_t(buildNumber)], mode);
}

std::shared_ptr<SceneProgress> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
    auto progress = std::make_shared<SceneProgress>();
    All().Waiting.push_back({std::string(name), false, mode, progress});
    return progress;
}

std::shared_ptr<SceneProgress> Scenes::UnloadAsync(std::string_view name) {
    auto progress = std::make_shared<SceneProgress>();
    All().Waiting.push_back({std::string(name), true, LoadMode::Beside, progress});
    return progress;
}

void Scenes::Empty(Scene& scene) {
    while (!scene._roots.empty()) Destroy(scene._roots.back());
}

void Scenes::ApplyChanges() {
    State& all = All();
    for (Change& change : std::exchange(all.Waiting, {})) {
        if (change.IsUnload) {
            if (Scene* scene = Find(change.Name)) Remove(scene);
        } else if (std::vector<SceneObject*> roots; SceneFile::BuildScene(change.Name, roots)) {
            auto scene = std::make_unique<Scene>();
            Scene* loaded = scene.get();
            loaded->_name = change.Name;
            if (change.Mode == LoadMode::Alone)
                while (!all.Loaded.empty()) Remove(all.Loaded.front().get());
            all.Loaded.push_back(std::move(scene));
            if (!all.Active) all.Active = loaded;
            for (SceneObject* root : roots) SceneObjectAccess::PlaceInScene(*root, loaded);
            SceneObjectAccess::Wake(roots);
        }
        change.Progress->_progress = 1;
        change.Progress->_done = true;
    }
}

void Scenes::Remove(Scene* scene) {
    State& all = All();
    Empty(*scene);
    if (all.Active == scene) all.Active = nullptr;
    std::erase_if(all.Loaded, [&](const auto& loaded) { return loaded.get() == scene; });
    if (!all.Active && !all.Loaded.empty()) all.Active = all.Loaded.front().get();
}

void Scenes::Clear() {
    State& all = All();
    all.Waiting.clear();
    while (!all.Loaded.empty()) Remove(all.Loaded.front().get());
    Empty(all.Survivors);
}

void Scenes::Visit(const std::function<bool(SceneObject*)>& stopWhenTrue) {
    auto visit = [&](const Scene& scene) {
        for (size_t i = 0; i < scene._roots.size(); ++i)
            if (stopWhenTrue(scene._roots[i])) return true;
        return false;
    };
    if (visit(All().Survivors)) return;
    for (auto& scene : All().Loaded)
        if (visit(*scene)) return;
}

SceneObject* Scenes::Template(std::string_view name) { return SceneFile::Template(name); }

}  // namespace engine
