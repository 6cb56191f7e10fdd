/*
 * Collects vertices, texture coordinates and triangle indices, then fills one mesh with them and
 * gives it to a renderer; the mesh is kept and refilled by later calls until DestroyMesh lets go
 * of it.
 */
#include "level/terrain/MeshData.h"

uint32_t MeshData::AddVertex(Vector2 position, Vector2 uv) {
    Vertices.Add(Vector3(position, 0));
    UVs.Add(uv);
    return uint32_t(Vertices.Count() - 1);
}

void MeshData::AddQuad(const std::array<Vector2, 4>& corners, const std::array<Vector2, 4>& uvs) {
    auto first = uint32_t(Vertices.Count());
    for (size_t i = 0; i < corners.size(); ++i) AddVertex(corners[i], uvs[i]);
    // Splits the quad along the diagonal from corner 0 to corner 2, so the corners must go round
    // it in order. With first at 8: 8, 9, 10 and 8, 10, 11.
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) Triangles.Add(first + corner);
}

void MeshData::TrimBuffers() {
    Vertices.SetCapacity(Vertices.Count());
    UVs.SetCapacity(UVs.Count());
    Triangles.SetCapacity(Triangles.Count());
}

void MeshData::SetMeshFilter(MeshRenderer& meshFilter, std::span<const int> parts) {
    if (!_mesh) _mesh = std::make_shared<Mesh>();
    _mesh->Vertices = Vertices.Buffer();
    _mesh->Coordinates = UVs.Buffer();
    _mesh->Triangles.clear();
    if (parts.empty()) _mesh->Triangles.push_back(Triangles.Buffer());
    // The parts are consecutive runs, and their counts may not add up to more than there are
    // indices. Counts of 6 and 3 take indices 0 to 5 and 6 to 8.
    auto next = Triangles.begin();
    for (int count : parts) {
        _mesh->Triangles.emplace_back(next, next + count);
        next += count;
    }
    _mesh->Changed();
    meshFilter.Mesh = _mesh;
}
