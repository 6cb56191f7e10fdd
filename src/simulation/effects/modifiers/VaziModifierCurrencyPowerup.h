/*
 * Loops a sound while the ball has the currency effect; the base classes decide when it starts and
 * stops.
 */
#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"
#include "presentation/audio/SoundIDs.h"

// The stopwatch ticks.
class VaziModifierCurrencyPowerup : public VaziModifierBase {
protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Currency); }
    void StartAudio() override { PlayLoop(SoundIDs::Game::Powerup_Currency); }
};
