#pragma once
#include "engine/core/Component.h"
#include "foundation/Engine.h"

// An overlay that covers what a phone's notch would, at the left or at the right.
class IPhoneXStencil : public Component {
public:
    Ref<SceneObject> Content;

    void SwitchOrientation() { Content->SetLocalScale(Content->LocalScale() * Vector3(-1, 1, 1)); }
};
