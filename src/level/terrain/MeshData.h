#pragma once
#include <span>

#include "engine/render/Renderers.h"
#include "foundation/WArray.h"

// Triangles while they are put together, and the mesh that is made of them.
class MeshData {
public:
    WArray<Vector3> Vertices;
    WArray<Vector2> UVs;
    WArray<uint32_t> Triangles;  // three vertices each

    explicit MeshData(int quads = 0) : Vertices(4 * quads), UVs(4 * quads), Triangles(6 * quads) {}

    uint32_t AddVertex(Vector2 position, Vector2 uv);  // gives its index
    void AddQuad(const std::array<Vector2, 4>& corners, const std::array<Vector2, 4>& uvs);
    void TrimBuffers();
    // With one part for each of these counts of indices; without any, all in one.
    void SetMeshFilter(MeshRenderer& meshFilter, std::span<const int> parts = {});
    void DestroyMesh() { _mesh.reset(); }

private:
    std::shared_ptr<Mesh> _mesh;
};
