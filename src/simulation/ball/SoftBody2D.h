#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// The ball's body: a heavy core and a ring of small bodies around it.
class SoftBody2D : public Component {
public:
    Ref<Rigidbody> Body;  // the core

    Vector2 Velocity() const { return Body->Velocity(); }
    void SetVelocity(Vector2 velocity) { Body->SetVelocity(velocity); }
};
