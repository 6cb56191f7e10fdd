#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// Another player's run is half transparent.
class VaziModifierReplayGhost : public VaziModifierBase {
protected:
    bool MeetsStartCondition() const override { return Vazi->IsGhostReplay; }
    void StartModifier() override;
    void EndModifier() override;
};
