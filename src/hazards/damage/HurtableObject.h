#pragma once
#include "hazards/damage/Hurtable.h"
#include "level/objects/LevelObject.h"

// A placed object that hurts by its own colliders.
class HurtableObject : public LevelObject {
public:
    ::Hurtable Hurtable;

    void OnContactBegan(const Contact& contact) override;
};
