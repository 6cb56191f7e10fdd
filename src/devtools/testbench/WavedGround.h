#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Ground below a line, or below gentle waves: picture, colliders and what grows there, cut into pieces.
// For scenes that try things out without a level.
class WavedGround : public Component {
public:
    // Pictures strewn along the line, the same ones each time.
    struct Scatter {
        std::vector<std::shared_ptr<Sprite>> Sprites;
        float Spacing = 100;           // on average
        Vector2 Depth{0, 0};           // inside the ground, from and to; at 0 they stand on it
        Vector2 Between{-1e9f, 1e9f};  // in x
        int Order = -2;                // relative to the ground's
    };

    std::vector<Vector2> Corners;  // from left to right, rounded off; none: waves
    float Length = 1500;
    float Height = 16;  // of the waves
    float WaveLength = 500;
    bool IsCeiling = false;  // the solid lies above the line
    bool IsSolid = true;     // else scenery
    int Order = 0;
    Color Tint = White;
    std::vector<Scatter> Scatters;

    void OnWake() override;

private:
    struct Spot {
        Vector2 Place, Inwards;
        float Way;  // from the beginning
    };
    std::vector<Spot> Line() const;
    void AddPiece(std::span<const Spot> line, float farSide);
    void Strew(const Scatter& scatter, std::span<const Spot> line, SeededRandom& random);
    void AddMesh(const std::shared_ptr<Material>& material, int order, std::shared_ptr<Mesh> mesh);

    std::shared_ptr<Material> _fill, _band;
};
