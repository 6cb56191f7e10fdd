/*
 * Registers the modifier, whose condition and sound stand in its header.
 */
#include "simulation/effects/modifiers/VaziModifierCurrencyPowerup.h"

COMPONENT(VaziModifierCurrencyPowerup, VaziModifierBase)
