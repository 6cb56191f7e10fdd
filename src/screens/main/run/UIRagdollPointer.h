#pragma once
#include "level/objects/ObjectBase.h"

// Points where the next kick will send the fallen rider. It turns about the screen's middle, where the camera has her.
class UIRagdollPointer : public ObjectBase {
public:
    Ref<SceneObject> Image;

    void OnFrame() override;
};
