/*
 * Clones the manager templates under one surviving parent; that static parent also tells later
 * loaders to do nothing.
 */
#include "startup/boot/ManagerLoader.h"

#include "engine/core/Scene.h"

COMPONENT(ManagerLoader, Component, Managers)

void ManagerLoader::OnWake() {
    if (_sParent) return;
    _sParent = SceneObject::Create("ManagersParent");
    Scenes::SurviveLoads(_sParent);
    for (const Ref<SceneObject>& manager : Managers)
        if (manager) Clone(manager.Get(), _sParent);
}
