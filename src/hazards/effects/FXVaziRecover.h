#pragma once
#include "hazards/effects/FXBase.h"

// Stars around the ball as its rider gets on again.
class FXVaziRecover : public FXBase {
public:
    Ref<ParticleSystem> ParticleSmallStarEffect;

    void Initialize() override;
    void Terminate() override;
};
