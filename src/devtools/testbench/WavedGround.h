#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Ground below gentle waves, with picture and colliders cut into pieces: for a scene without a level.
class WavedGround : public Component {
public:
    float Length = 1500;
    float Height = 16;  // of the waves
    float WaveLength = 500;

    void OnWake() override;

private:
    struct Spot {
        Vector2 Place, Inwards;
        float Way;  // from the beginning
    };
    std::vector<Spot> Line() const;
    void AddPiece(std::span<const Spot> line, float farSide);
    void AddMesh(const std::shared_ptr<Material>& material, int order, std::shared_ptr<Mesh> mesh);

    std::shared_ptr<Material> _fill, _band;
};
