/*
 * Adds two things to the break of a fragment wall: time orbs, given at the wall's own position,
 * and a spoken line that is left out when the ball is dead.
 */
#include "hazards/breakables/BreakableBarrier.h"

#include "simulation/ball/Vazi.h"
#include "simulation/run/GameplayValues.h"
#include "simulation/run/RunUi.h"
#include "presentation/audio/SoundIDs.h"

COMPONENT(BreakableBarrier, BreakableFragments, GiveOrbs)

void BreakableBarrier::InitializeSync(bool inPlayMode) {
    BreakableFragments::InitializeSync(inPlayMode);
    GiveOrbs.Init();
}

void BreakableBarrier::Break(engine::Collider& hitter) {
    BreakableFragments::Break(hitter);
    GiveOrbs.Give(Node().Position(), _vazi, _vazi->CurrentGameplayValues().TimeOrbBreakableFactor());
    if (!_vazi->IsDead()) RunUi::Current().PlayFlavorVO(SoundIDs::Voice::Flavor_BreakableWall, 0.15f, false);
}
