/*
 * Turns the ball half transparent while it is a ghost replay and sets the colour back to White
 * afterwards.
 */
#include "simulation/effects/modifiers/VaziModifierReplayGhost.h"

COMPONENT(VaziModifierReplayGhost, VaziModifierBase)

void VaziModifierReplayGhost::StartModifier() {
    VaziModifierBase::StartModifier();
    Vazi->GhostColor = White.WithAlpha(0.5f);
}

void VaziModifierReplayGhost::EndModifier() {
    Vazi->GhostColor = White;
    VaziModifierBase::EndModifier();
}
