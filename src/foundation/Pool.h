#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

// Idle instances of one kind, kept for their next use; the last one to come goes first. T is something
// like a pointer. Hooks may use the pool.
template <class T>
class Pool {
public:
    using Hook = std::function<void(const T&)>;

    explicit Pool(std::function<T()> factory, Hook onCreate = {}, Hook onRecycle = {}, int capacity = -1)
        : OnCreate(std::move(onCreate)),
          OnRecycle(std::move(onRecycle)),
          _factory(std::move(factory)),
          _capacity(capacity) {}

    Hook OnCreate;   // for every instance handed out
    Hook OnRecycle;  // for every instance taken in
    // For those that the pool lets go by itself. Without it they stay as they are, and those that Trim
    // takes out count as handed out.
    Hook OnDrop;

    T Create() {
        T instance = Take();
        if (OnCreate) OnCreate(instance);
        return instance;
    }
    // The same without the hook.
    T Take() {
        T instance = Pop();
        return instance ? instance : _factory();
    }
    // False when it is none, is idle already, or finds the pool full.
    bool Recycle(const T& instance) {
        if (!instance || IsFull() || IsIdle(instance)) return false;
        if (OnRecycle) {
            struct Entering {
                std::vector<T>& List;
                ~Entering() { List.pop_back(); }
            } entering{_entering};
            _entering.push_back(instance);
            OnRecycle(instance);
        }
        _instances.push_back(instance);
        return true;
    }
    // Makes instances until there are so many.
    void Fill(int count) {
        while (Count() < count) {
            T instance = _factory();
            if (Recycle(instance)) continue;
            if (OnDrop) OnDrop(instance);
            return;
        }
    }
    void Trim(int count) {
        while (Count() > std::max(count, 0)) {
            if (!OnDrop)
                Create();
            else if (T instance = Pop())
                OnDrop(instance);
        }
    }

    int Count() const { return int(_instances.size()); }
    bool IsIdle(const T& instance) const {
        return std::ranges::find(_instances, instance) != _instances.end() ||
               std::ranges::find(_entering, instance) != _entering.end();
    }
    int Capacity() const { return _capacity; }  // below 0: no limit
    void SetCapacity(int capacity) {
        _capacity = capacity;
        if (capacity >= 0) Trim(capacity);
    }

private:
    bool IsFull() const { return _capacity >= 0 && Count() >= _capacity; }
    // None when there is none. Skips those that were destroyed meanwhile.
    T Pop() {
        while (!_instances.empty()) {
            T instance = std::move(_instances.back());
            _instances.pop_back();
            if (instance) return instance;
        }
        return T();
    }

    std::function<T()> _factory;
    std::vector<T> _instances;  // a short walk finds one faster than a table would
    std::vector<T> _entering;   // in their hook
    int _capacity;
};

// A pool for each template, and where every instance in use came from.
template <class T>
class TemplatePool {
public:
    explicit TemplatePool(std::function<std::unique_ptr<Pool<T>>(const T& original)> factory)
        : _factory(std::move(factory)) {}

    Pool<T>& GetPool(const T& original) {
        std::unique_ptr<Pool<T>>& pool = _templateToPool[original];
        if (!pool) pool = _factory(original);
        return *pool;
    }
    T Create(const T& original) {
        Pool<T>& pool = GetPool(original);
        T instance = pool.Take();
        _inUse.push_back({instance, &pool});  // before the hook, which may give it back at once
        if (pool.OnCreate) pool.OnCreate(instance);
        return instance;
    }
    bool Recycle(const T& instance) {
        auto used = std::ranges::find(_inUse, instance, &Used::Instance);
        if (used == _inUse.end()) return false;
        Pool<T>* pool = used->From;
        _inUse.erase(used);
        return pool->Recycle(instance);
    }
    void Fill(const T& original, int count) { GetPool(original).Fill(count); }

    // In the order in which they were handed out, without those that were destroyed.
    std::vector<T> ActiveInstances() {
        std::erase_if(_inUse, [](const Used& used) { return !used.Instance; });
        std::vector<T> instances;
        for (const Used& used : _inUse) instances.push_back(used.Instance);
        return instances;
    }
    bool IsIdle(const T& instance) const {
        return std::ranges::any_of(_templateToPool, [&](const auto& entry) { return entry.second->IsIdle(instance); });
    }

private:
    struct Used {
        T Instance;
        Pool<T>* From;
    };
    std::function<std::unique_ptr<Pool<T>>(const T&)> _factory;
    std::unordered_map<T, std::unique_ptr<Pool<T>>> _templateToPool;
    std::vector<Used> _inUse;
};
