#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

namespace engine {

// A loaded scene: its root objects in order.
class Scene {
public:
    const std::string& Name() const { return _name; }
    const std::vector<SceneObject*>& Roots() const { return _roots; }

private:
    friend class Scenes;
    friend class SceneObject;
    friend struct SceneObjectAccess;
    std::string _name;
    std::vector<SceneObject*> _roots;
};

// An asynchronous load or unload.
class SceneProgress {
public:
    float Progress() const { return _progress; }  // 0 to 1
    bool IsDone() const { return _done; }

private:
    friend class Scenes;
    float _progress = 0;
    bool _done = false;
};

enum class LoadMode { Alone, Beside };

class Scenes {
public:
    // Alone: every other scene is destroyed at the next frame boundary, never inside the call.
    static void Load(std::string_view name, LoadMode mode = LoadMode::Alone);
    static std::vector<std::string> Names();  // by their build numbers
    // Little by little, over several frames; it wakes when all is there.
    static std::shared_ptr<SceneProgress> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Alone);
    static std::shared_ptr<SceneProgress> UnloadAsync(std::string_view name);

    static Scene* Active();
    static void SetActive(std::string_view name);
    static Scene* Find(std::string_view name);
    static int Count();  // without the survivors' place
    // Moves a root object, with its tree, to where no scene load reaches it.
    static void SurviveLoads(SceneObject* root);

    // Over all loaded scenes and the survivors; finds objects that have not woken yet.
    template <class T>
    static T* FindFirst(Inactive inactive = Inactive::Skip) {
        T* found = nullptr;
        Visit([&](SceneObject* root) { return (found = root->GetInChildren<T>(inactive)) != nullptr; });
        return found;
    }
    // In creation order.
    template <class T>
    static std::vector<T*> FindAll(Inactive inactive = Inactive::Skip) {
        std::vector<T*> all;
        Visit([&](SceneObject* root) {
            for (T* found : root->GetAllInChildren<T>(inactive)) all.push_back(found);
            return false;
        });
        SortByCreation(all);
        return all;
    }

    // A template by name, for instance "lunsa_ragdoll"; none, logged once, when there is no such file.
    static SceneObject* Template(std::string_view name);

private:
    friend class Loop;
    static void ApplyChanges();  // at the frame boundary
    static void Clear();
    static void Enter(const std::string& name, const std::vector<SceneObject*>& roots, LoadMode mode);
    static void Remove(Scene* scene);
    static void Empty(Scene& scene);
    static void Visit(const std::function<bool(SceneObject* root)>& stopWhenTrue);
    template <class T>
    static void SortByCreation(std::vector<T*>& all) {
        std::stable_sort(all.begin(), all.end(),
                         [](T* a, T* b) { return dynamic_cast<Object*>(a)->Id() < dynamic_cast<Object*>(b)->Id(); });
    }
};

}  // namespace engine
