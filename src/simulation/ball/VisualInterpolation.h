#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Lets its object follow a body between the physics steps: ahead of the last one, along that one's motion.
// Pictures below a body that is smooth need none.
class VisualInterpolation : public Component {
public:
    Ref<Rigidbody> Source;

    void OnEnabled() override;
    void OnPhysicsStep() override;
    void OnLateFrame() override;

private:
    Vector2 _previous{0, 0}, _latest{0, 0};
};
