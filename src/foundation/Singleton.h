#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "foundation/Engine.h"

// What all of the following have in common: the game counts on their being there.
class AnySingleton : public Component {};

// Base of the managers that stand once in a scene: `ShopManager::Instance()`, or none. A manager with
// an OnWake of its own calls this one first.
//   class ShopManager : public Singleton<ShopManager> { ... };
template <class T>
class Singleton : public AnySingleton {
public:
    static T* Instance() {
        // While a scene is waking, managers are asked for that have not had their turn.
        if (!_instance)
            for (Singleton* made : _all)
                if (!made->IsDestroyed() && made->IsOn()) _instance = static_cast<T*>(made);
        return _instance;
    }

    void OnWake() override { _instance = static_cast<T*>(this); }

protected:
    Singleton() { _all.push_back(this); }
    ~Singleton() override { std::erase(_all, this); }

private:
    inline static Ref<T> _instance;              // the last one to wake
    inline static std::vector<Singleton*> _all;  // in scenes and templates
};
