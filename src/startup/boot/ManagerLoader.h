#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "foundation/Engine.h"

// Makes the managers that outlive all scenes, once, however often its scene is loaded.
class ManagerLoader : public Component {
public:
    std::vector<Ref<SceneObject>> Managers;  // templates, in the order in which they wake

    void OnWake() override;

private:
    inline static Ref<SceneObject> _sParent;
};
