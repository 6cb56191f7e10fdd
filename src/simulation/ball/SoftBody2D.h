#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// The ball's body: a heavy core and a ring of small bodies around it.
class SoftBody2D : public Component {
public:
    Vector2 Velocity() const { return {0, 0}; }
    void SetVelocity(Vector2 velocity) {}
};
