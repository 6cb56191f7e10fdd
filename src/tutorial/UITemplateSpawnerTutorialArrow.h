#pragma once
#include "presentation/widgets/UITemplateSpawner.h"

// Places a pointing arrow, turned to its target.
class UITemplateSpawnerTutorialArrow : public UITemplateSpawner {
public:
    float Angle = 0;  // degrees

    void Spawn() override;
};
