#pragma once
#include <utility>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "foundation/Pool.h"
#include "foundation/Singleton.h"

// What a pooled component is told. Others can be pooled as well.
class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void Initialize() = 0;  // taken into use; its place is set after this
    virtual void Terminate() = 0;   // given back; also once before its first use, when made ahead

    Ref<Component> Template;  // that it was made from, since its first use
};

// Keeps effects, drops and other short-lived objects for their next use, so that none is made or
// destroyed during play:
//   auto* splash = PoolManager::Instance()->Create(SplashTemplate, contact.Point);
//   ...
//   PoolManager::Instance()->Recycle(splash);
class PoolManager : public Singleton<PoolManager> {
public:
    struct Definition {
        Ref<Component> Template;
        int PreloadCount = 0;
    };
    std::vector<Definition> Definitions;  // made ahead, one template per frame
    Ref<SceneObject> ActiveRoot, InactiveRoot;

    PoolManager();
    void Initialize();  // takes everything back and makes what is missing
    void RecycleAll();

    // `original` is a Ref or a pointer to a component of a template; the answer is of its type.
    template <class R>
    auto Create(const R& original) {
        return dynamic_cast<std::decay_t<decltype(*original)>*>(Take(original ? &*original : nullptr));
    }
    template <class R>
    auto Create(const R& original, Vector2 position) {
        auto* instance = Create(original);
        instance->Node().SetPosition(position);
        return instance;
    }
    template <class R>
    auto Create(const R& original, Vector2 position, float rotation) {
        auto* instance = Create(original, position);
        instance->Node().SetRotation(rotation);
        return instance;
    }
    template <class R>
    auto Create(const R& original, Vector2 position, float rotation, SceneObject* parent) {
        auto* instance = Create(original, position, rotation);
        instance->Node().SetParent(parent);
        return instance;
    }

    // False when no pool keeps it: then its object is destroyed.
    bool Recycle(Component* instance);
    Pool<Ref<Component>>& GetPool(Component* original) { return _pool.GetPool(original); }

private:
    std::unique_ptr<Pool<Ref<Component>>> CreatePool(const Ref<Component>& original);
    Component* Take(Component* original);
    Task FillRoutine(OrderedMap<Ref<Component>, int> counts);

    TemplatePool<Ref<Component>> _pool;
};
