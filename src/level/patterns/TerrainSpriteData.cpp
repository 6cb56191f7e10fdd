/*
 * Teaches Resources to build a theme's ground from its JSON file when it is asked for by name.
 */
#include "level/patterns/TerrainSpriteData.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"

RECORD(TerrainSpriteData::SurfaceData, void, Texture)
RECORD(TerrainSpriteData, void, Theme, Fill, Floors, FloorShader)

namespace {
std::shared_ptr<Asset> ReadTerrainSprites(const std::string&, std::string_view name) {
    auto sprites = std::make_shared<TerrainSpriteData>();
    // A name that is no theme keeps the default, NightMountain. The file is applied afterwards, so
    // a Theme in it has the last word.
    if (auto theme = EnumerationOf<ThemeManager::ThemeType>().Parse(name))
        sprites->Theme = ThemeManager::ThemeType(*theme);
    Json::Populate(*sprites, Resources::ReadFile(fmt::format("terrains/{}.json", name)));
    return sprites;
}

const bool terrainSpritesAreRegistered = [] {
    Resources::Register(typeid(TerrainSpriteData), {"terrains", {".json"}, ReadTerrainSprites});
    return true;
}();
}  // namespace
