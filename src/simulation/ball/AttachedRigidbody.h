#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Names the body that stands behind an object without one.
class AttachedRigidbody : public Component {
public:
    Ref<engine::Rigidbody> Rigidbody;
};
