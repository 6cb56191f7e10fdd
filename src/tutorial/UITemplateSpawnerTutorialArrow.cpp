/*
 * Spawns the template, then turns the instance to Angle and moves it last among its siblings.
 */
#include "tutorial/UITemplateSpawnerTutorialArrow.h"

COMPONENT(UITemplateSpawnerTutorialArrow, UITemplateSpawner, Angle)

void UITemplateSpawnerTutorialArrow::Spawn() {
    UITemplateSpawner::Spawn();
    if (!Instance) return;
    Instance->Node().SetLocalRotation(Angle);
    Instance->Node().MoveToLast();
}
