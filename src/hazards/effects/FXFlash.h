#pragma once
#include "hazards/effects/FXBase.h"

// A picture shown for a few frames.
class FXFlash : public FXBase {
public:
    int DurationFrames = 3;

    void Initialize() override;
    void OnFrame() override;

private:
    int _frames = 0;
};
