#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Turns and stretches its object so that the picture on it spans the anchors of a spring.
class SpringJointSprite : public Component {
public:
    Ref<SpringJoint> Joint;
    float SpriteAngleDeg = 0;     // of the picture's long axis
    float SpriteLength = 1;       // along that axis
    Vector2 StretchVector{0, 1};  // 1 for an axis that stretches

    float GetDistance() const { return glm::length(Span()); }

    void OnFrame() override;

private:
    Vector2 Span() const { return Joint->WorldConnectedAnchor() - Joint->WorldAnchor(); }
};
