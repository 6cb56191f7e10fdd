#include "foundation/PoolManager.h"

RECORD(PoolManager::Definition, void, Template, PreloadCount)
COMPONENT(PoolManager, Component, Definitions, ActiveRoot, InactiveRoot)

PoolManager::PoolManager() : _pool([this](const Ref<Component>& original) { return CreatePool(original); }) {}

std::unique_ptr<Pool<Ref<Component>>> PoolManager::CreatePool(const Ref<Component>& original) {
    auto make = [original] { return Ref<Component>(Clone(original)); };
    auto onCreate = [this, original](const Ref<Component>& instance) {
        instance->Node().SetParent(ActiveRoot);
        instance->Node().SetActive(true);
        if (auto* poolable = dynamic_cast<IPoolable*>(instance.Get())) {
            poolable->Template = original;
            poolable->Initialize();
        }
    };
    auto onRecycle = [this](const Ref<Component>& instance) {
        if (auto* poolable = dynamic_cast<IPoolable*>(instance.Get())) poolable->Terminate();
        instance->Node().SetActive(false);
        instance->Node().SetParent(InactiveRoot);
    };
    auto pool = std::make_unique<Pool<Ref<Component>>>(make, onCreate, onRecycle);
    pool->OnDrop = [](const Ref<Component>& instance) { Destroy(&instance->Node()); };
    return pool;
}

Component* PoolManager::Take(Component* original) {
    if (!original) throw NullReference();
    return &*_pool.Create(original);
}

bool PoolManager::Recycle(Component* instance) {
    if (!instance || instance->IsDestroyed()) return false;
    if (_pool.Recycle(instance)) return true;
    if (!_pool.IsIdle(instance)) Destroy(&instance->Node());
    return false;
}

void PoolManager::RecycleAll() {
    for (const Ref<Component>& instance : _pool.ActiveInstances()) Recycle(instance);
}

void PoolManager::Initialize() {
    RecycleAll();
    OrderedMap<Ref<Component>, int> counts;
    for (const Definition& definition : Definitions)
        if (definition.Template) counts[definition.Template] = definition.PreloadCount;
    StartTask(FillRoutine(counts));
}

Task PoolManager::FillRoutine(OrderedMap<Ref<Component>, int> counts) {
    for (auto& [original, count] : counts) {
        _pool.Fill(original, count);
        co_await NextFrame();
    }
}
