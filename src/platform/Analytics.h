#pragma once
#include "foundation/Door.h"

class BaseMode;

// What the floors below the start-up report of the game.
class Analytics : public Door<Analytics> {
public:
    virtual void VaziDeath(const BaseMode* mode) {}
};
