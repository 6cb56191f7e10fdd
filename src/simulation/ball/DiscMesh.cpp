/*
 * Lays down the vertices first, one in the middle and 48 on each of 4 rings, 193 in all, then
 * joins them into triangles by index.
 */
#include "simulation/ball/DiscMesh.h"

std::shared_ptr<engine::Mesh> MakeDiscMesh(float radius) {
    constexpr int rimVertices = 48, rings = 4;
    auto mesh = std::make_shared<engine::Mesh>();
    auto add = [&](engine::Vector2 place) {
        mesh->Vertices.emplace_back(place * radius, 0);
        mesh->Coordinates.emplace_back(0.5f - place.x * 0.5f, 0.5f + place.y * 0.5f);
    };
    add({0, 0});
    for (int ring = 1; ring <= rings; ++ring)
        for (int i = 0; i < rimVertices; ++i)
            add(engine::Rotated({float(ring) / float(rings), 0}, 360.f * float(i) / float(rimVertices)));

    // The remainder closes the ring: place 48 is place 0 again. On ring 0 every place is the
    // middle vertex.
    auto vertex = [&](int ring, int i) {
        return ring == 0 ? 0u : uint32_t(1 + (ring - 1) * rimVertices + i % rimVertices);
    };
    std::vector<uint32_t>& triangles = mesh->Triangles[0];
    for (int ring = 0; ring < rings; ++ring)
        for (int i = 0; i < rimVertices; ++i) {
            // Around the middle one triangle fills each step; farther out a second completes the
            // four-cornered field.
            triangles.insert(triangles.end(), {vertex(ring, i), vertex(ring + 1, i), vertex(ring + 1, i + 1)});
            if (ring > 0)
                triangles.insert(triangles.end(), {vertex(ring, i), vertex(ring + 1, i + 1), vertex(ring, i + 1)});
        }
    return mesh;
}
