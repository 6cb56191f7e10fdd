#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// How a level tints the ball and its rider.
struct CharacterFiltersData {
    struct TintColorType {
        float r = 1, g = 1, b = 1;
    };
    TintColorType TintColor;
    float TintFactor = 0;
    float DarkLuminosityCutoff = 0;
    float BrightLuminosityCutoff = 0;
    float DarkTintCutoff = 0;
};

class CharacterFilters : public Component {
public:
    CharacterFiltersData Data;
};

// Writes the five values into a character's material.
void ApplyFilters(Material& material, const CharacterFiltersData& filters);

// Of his own; a plain one where the content lacks the original.
std::shared_ptr<Material> CopyForCharacter(const std::shared_ptr<Material>& original);
