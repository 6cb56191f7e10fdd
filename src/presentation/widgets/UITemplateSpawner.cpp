/*
 * Keeps one clone of a template under this node; a template set after spawning destroys that clone
 * and makes a new one.
 */
#include "presentation/widgets/UITemplateSpawner.h"

COMPONENT(UITemplateSpawner, Component, Template, ResizeRectTransform, Spawn)

void UITemplateSpawner::Spawn() {
    if (Spawned || !Template) return;
    Instance = Clone(Template, &Node());
    if (ResizeRectTransform && Node().Rectangle())
        RefreshRectTransformPosition(*Instance);
    else
        Instance->Node().SetLocalPosition(Vector3(0, 0, 0));
    Spawned = true;
}

void UITemplateSpawner::SetNewTemplate(Rectangle* newTemplate) {
    if (!newTemplate || (Template && Template->Node().Name() == newTemplate->Node().Name())) return;
    Template = newTemplate;
    // Before the first spawn it is enough to store the template.
    if (!Spawned) return;
    if (Instance) Destroy(&Instance->Node());
    // Spawn returns at once while this flag is set.
    Spawned = false;
    Spawn();
}

void UITemplateSpawner::RefreshRectTransformPosition(Rectangle& obj) {
    obj.SetAnchorMin({0, 0});
    obj.SetAnchorMax({1, 1});
    obj.SetOffsetMax({0, 0});
    obj.SetOffsetMin({0, 0});
}
