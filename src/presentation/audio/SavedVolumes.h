#pragma once
#include "foundation/Door.h"

// The volumes that the player has chosen; his account keeps them.
class SavedVolumes : public Door<SavedVolumes> {
public:
    virtual void Restore() = 0;
};
