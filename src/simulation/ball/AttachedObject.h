#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Marks a collider as part of something larger; those of the ball name its soft body.
class AttachedObject : public Component {
public:
    Ref<Component> Object;
};
