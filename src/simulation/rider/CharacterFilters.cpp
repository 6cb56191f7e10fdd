/*
 * Puts a level's tint settings into the shader variables of a material, and makes the copies that
 * they are written to.
 */
#include "simulation/rider/CharacterFilters.h"

RECORD(CharacterFiltersData::TintColorType, void, r, g, b)
RECORD(CharacterFiltersData, void, TintColor, TintFactor, DarkLuminosityCutoff, BrightLuminosityCutoff, DarkTintCutoff)
COMPONENT(CharacterFilters, Component, Data)

void ApplyFilters(Material& material, const CharacterFiltersData& filters) {
    material.SetColor("_TintColor", {filters.TintColor.r, filters.TintColor.g, filters.TintColor.b, 1});
    material.SetFloat("_Tint", filters.TintFactor);
    material.SetFloat("_DarkTintCutoff", filters.DarkTintCutoff);
    material.SetFloat("_DarkLumCutoff", filters.DarkLuminosityCutoff);
    material.SetFloat("_BrightLumCutoff", filters.BrightLuminosityCutoff);
}

// ApplyFilters changes the very material it is given, so a character needs a copy: the tint would
// otherwise reach whatever else draws with the original.
std::shared_ptr<Material> CopyForCharacter(const std::shared_ptr<Material>& original) {
    return original ? original->Copy() : Material::Create("Sprite");
}
