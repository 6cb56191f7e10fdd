#pragma once
#include "engine/render/Assets.h"
#include "level/patterns/ThemeManager.h"

// How the ground of a theme looks: `terrains/THEME.json`.
class TerrainSpriteData : public Asset {
public:
    struct SurfaceData {
        std::shared_ptr<engine::Texture> Texture;
    };

    ThemeManager::ThemeType Theme{};
    std::shared_ptr<Texture> Fill;
    std::vector<SurfaceData> Floors;  // the band: ceiling, transition in, floor, transition out
    std::shared_ptr<Shader> FloorShader;
};
