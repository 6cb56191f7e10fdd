/*
 * Finds what belongs to a theme: its name prefix, its background template and its ground. Prefix
 * and background go by the world, so Tutorial shares those of Vape. The ground is looked up for
 * the theme itself.
 */
#include "level/patterns/ThemeManager.h"

#include "engine/data/Resources.h"
#include "level/patterns/ObjectDatabaseController.h"
#include "level/patterns/TerrainSpriteData.h"

ENUMERATION(ThemeManager::ThemeType, NightMountain, Vape, Halloween, Gold, Christmas, Beach, CringeCavern,
            CandyWonderland, Zoo, Moltrane, Tutorial)
RECORD(ThemeManager::RuvizazColor, void, Sprites)
RECORD(ThemeManager::RuvizazSpriteData, void, Theme, Colors)
RECORD(ThemeManager::PowerUpSpriteData, void, Theme, EffectType)
COMPONENT(ThemeManager, Component, Ruvizaz, PowerUps, Terrains, DebugTheme)

std::string ThemeManager::GetThemePrefix(ThemeType theme) {
    // Tutorial gives "Vape" and CandyWonderland gives "Candy"; the others give their own name.
    return theme == ThemeType::CandyWonderland ? "Candy" : NameOf(WorldOf(theme));
}

Background* ThemeManager::GetBackground(ThemeType theme) const {
    const ObjectDatabaseController* database = ObjectDatabaseController::Instance();
    return database ? database->GetBackgroundTemplateById("Background_" + NameOf(WorldOf(theme))) : nullptr;
}

std::shared_ptr<TerrainSpriteData> ThemeManager::GetTerrain(ThemeType theme) const {
    // Entries set on the component win. Only when none matches is the theme's file asked for, by
    // the unmapped name, so Tutorial looks for "Tutorial".
    for (const auto& terrain : Terrains)
        if (terrain && terrain->Theme == theme) return terrain;
    return Resources::Load<TerrainSpriteData>(NameOf(theme));
}

std::shared_ptr<Texture> ThemeManager::GetFill(ThemeType theme) const {
    std::shared_ptr<TerrainSpriteData> terrain = GetTerrain(theme);
    return terrain ? terrain->Fill : nullptr;
}
