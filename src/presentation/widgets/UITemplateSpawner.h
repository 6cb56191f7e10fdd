#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Makes one copy of a template below itself, before its first frame.
class UITemplateSpawner : public Component {
public:
    Ref<Rectangle> Template;
    bool ResizeRectTransform = true;  // the copy fills this rectangle; else it stands at its pivot
    bool Spawned = false;
    Ref<Rectangle> Instance;

    virtual void Spawn();
    void SetNewTemplate(Rectangle* newTemplate);               // one of the same name changes nothing
    static void RefreshRectTransformPosition(Rectangle& obj);  // stretches it over its parent

    void OnStart() override { Spawn(); }
};
