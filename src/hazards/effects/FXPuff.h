#pragma once
#include "hazards/effects/FXBase.h"

// A puff that drifts away.
class FXPuff : public FXBase {
public:
    float Speed = 40;

    void OnFrame() override;
};
