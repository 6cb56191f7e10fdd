#pragma once
#include "engine/Engine.h"
#include "foundation/PoolManager.h"

// What patterns place and pools hand out: objects of a level, effects, projectiles, power-ups.
class ObjectBase : public Component, public IPoolable {
public:
    // A class that overrides one of these calls it first.
    void Initialize() override {}
    void Terminate() override { StopTasks(); }
};
