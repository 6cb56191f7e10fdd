#pragma once
#include <vector>

#include "engine/physics/Collider.h"
#include "foundation/Engine.h"

// The colliders that are in a trigger, in the order of their entry. Those that were destroyed there count as gone.
class CollidersInside {
public:
    void Add(Collider& collider) { _colliders.emplace_back(&collider); }
    bool Remove(Collider& collider) { return std::erase(_colliders, Ref<Collider>(&collider)) > 0; }  // it was inside
    void Clear() { _colliders.clear(); }

    const std::vector<Ref<Collider>>& Living() {
        std::erase(_colliders, nullptr);
        return _colliders;
    }
    bool IsEmpty() { return Living().empty(); }
    int Count() { return int(Living().size()); }

private:
    std::vector<Ref<Collider>> _colliders;
};
