#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// The stopwatch ticks.
class VaziModifierCurrencyPowerup : public VaziModifierBase {
protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Currency); }
    void StartAudio() override { PlayLoop("SFX/Game/Powerup_Currency"); }
};
