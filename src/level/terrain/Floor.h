#pragma once
#include "engine/Engine.h"
#include "foundation/WPath.h"

// Plain ground below a path, built on request: a strip of tiles on top, a fill, and a chain of colliders.
class Floor : public Component {
public:
    Ref<WPath> Curve;
    Ref<MeshRenderer> MeshFilterTop, MeshFilterFill;  // they own the meshes
    Ref<SceneObject> CollidersParent;

    void Generate();

private:
    std::vector<Vector2> SampleCurve() const;
    void GenerateTop(const std::vector<Vector2>& points);
    void GenerateFill(const std::vector<Vector2>& points);
    void GenerateColliders(const std::vector<Vector2>& points);

    std::vector<Ref<PolygonCollider>> _colliders;
};
