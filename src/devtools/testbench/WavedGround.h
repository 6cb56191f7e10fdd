#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Ground below a line of points, or below gentle waves: the picture and the colliders, cut into pieces.
// For scenes that try things out without a level.
class WavedGround : public Component {
public:
    std::vector<Vector2> Points;  // from left to right, joined by a smooth line; none: waves
    float Length = 1500;
    float Height = 16;            // of the waves
    float WaveLength = 500;
    float Thickness = 400;
    bool IsCeiling = false;       // the solid lies above the line

    void OnWake() override;

private:
    void Smooth();
    void AddMesh(const char* name, const char* shader, const char* texture, int order, std::shared_ptr<Mesh> mesh);
    void AddCollider(size_t first, size_t last);
};
