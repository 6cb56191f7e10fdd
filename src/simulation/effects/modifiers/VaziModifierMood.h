#pragma once
#include "simulation/effects/modifiers/VaziModifierSkin.h"

// Pulls a face: the picture "Torvek/Torvek_SKIN_MOOD", where the skin has one. Fire, poison and shocks go first.
class VaziModifierMood : public VaziModifierSkin {
public:
    enum class Moods { Hurt, Cheer };
    Moods Mood = Moods::Hurt;

protected:
    bool MeetsStartCondition() const override;
    void StartModifier() override;
};
