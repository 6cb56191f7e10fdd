#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Vazi;

// The rider once she has fallen off.
class LunsaRagdoll : public Component {
public:
    Ref<::Vazi> Vazi;  // that she fell from
    Ref<Rigidbody> BodyTorso;

    void SetVelocity(Vector2 velocity);  // of all her bodies
};
