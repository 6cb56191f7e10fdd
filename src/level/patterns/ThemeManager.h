#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/Singleton.h"
#include "simulation/effects/EffectType.h"

namespace engine {
class Sprite;
class Texture;
}  // namespace engine
class Background;
class TerrainSpriteData;

// The looks that a level can have, and what belongs to each. A theme's pictures are read when it is first
// asked for.
class ThemeManager : public Singleton<ThemeManager> {
public:
    enum class ThemeType {
        NightMountain,
        Vape,
        Halloween,
        Gold,
        Christmas,
        Beach,
        CringeCavern,
        CandyWonderland,
        Zoo,
        Moltrane,
        Tutorial,
    };
    static constexpr int ThemeCount = int(ThemeType::Tutorial) + 1;

    struct RuvizazColor {
        std::vector<std::shared_ptr<Sprite>> Sprites;
    };
    struct RuvizazSpriteData {
        ThemeType Theme{};
        std::vector<RuvizazColor> Colors;
    };
    struct PowerUpSpriteData {
        ThemeType Theme{};
        ::EffectType EffectType{};
    };

    std::vector<RuvizazSpriteData> Ruvizaz;
    std::vector<PowerUpSpriteData> PowerUps;
    std::vector<std::shared_ptr<TerrainSpriteData>> Terrains;  // go before the files in `terrains`
    ThemeType DebugTheme = ThemeType::Vape;                    // of ground that was given none

    // The tutorials are played in the first world.
    static ThemeType WorldOf(ThemeType theme) { return theme == ThemeType::Tutorial ? ThemeType::Vape : theme; }
    // Names the theme's music, leaderboard and sounds.
    static std::string GetThemePrefix(ThemeType theme);

    // Each of them may be none.
    Background* GetBackground(ThemeType theme) const;  // template
    std::shared_ptr<TerrainSpriteData> GetTerrain(ThemeType theme) const;
    std::shared_ptr<Texture> GetFill(ThemeType theme) const;
};
