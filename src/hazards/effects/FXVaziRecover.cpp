/*
 * Runs a second particle system beside the base effect; FXBase alone decides when both end.
 */
#include "hazards/effects/FXVaziRecover.h"

COMPONENT(FXVaziRecover, FXBase, ParticleSmallStarEffect)

void FXVaziRecover::Initialize() {
    FXBase::Initialize();
    ParticleSmallStarEffect->Play();
}

void FXVaziRecover::Terminate() {
    FXBase::Terminate();
    ParticleSmallStarEffect->Stop();
}
