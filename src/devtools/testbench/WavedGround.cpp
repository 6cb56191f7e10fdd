#include "devtools/testbench/WavedGround.h"

COMPONENT(WavedGround, Component, Length, Height, WaveLength)

namespace {
constexpr float PointSpacing = 10;
constexpr size_t PiecePoints = 30;
constexpr float Thickness = 500;  // at the least: more than the camera sees of it
constexpr float BandRise = 5;     // above the line

struct Rung {
    Vector2 Upper, Lower, UpperCoordinate, LowerCoordinate;
};

std::shared_ptr<Mesh> Strip(const std::vector<Rung>& rungs) {
    auto mesh = std::make_shared<Mesh>();
    for (const Rung& rung : rungs) {
        uint32_t at = uint32_t(mesh->Vertices.size());
        mesh->Vertices.insert(mesh->Vertices.end(), {Vector3(rung.Upper, 0), Vector3(rung.Lower, 0)});
        mesh->Coordinates.insert(mesh->Coordinates.end(), {rung.UpperCoordinate, rung.LowerCoordinate});
        if (at > 0) mesh->Triangles[0].insert(mesh->Triangles[0].end(), {at - 2, at - 1, at, at, at - 1, at + 1});
    }
    return mesh;
}

std::shared_ptr<Material> Painted(const char* shader, const char* texture) {
    auto material = Material::Create(shader);
    material->SetMainTexture(Resources::Load<Texture>(texture));
    return material;
}
}  // namespace

void WavedGround::OnWake() {
    _fill = Painted("Kelvanor/UnlitTextureTiled", "world/meadow/fill");
    _band = Painted("Contour", "world/meadow/band");
    std::vector<Spot> line = Line();
    float farSide = -Height - Thickness;
    for (size_t first = 0; first + 1 < line.size(); first += PiecePoints)
        AddPiece(std::span(line).subspan(first, std::min(PiecePoints + 1, line.size() - first)), farSide);
}

std::vector<WavedGround::Spot> WavedGround::Line() const {
    std::vector<Vector2> points;
    for (float x = 0; x <= Length; x += PointSpacing)
        points.emplace_back(x, Height * std::sin(x / WaveLength * 2 * Pi));

    std::vector<Spot> line;
    for (size_t i = 0; i < points.size(); ++i) {
        Vector2 along = Normalized(points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0]);
        float way = i ? line.back().Way + glm::distance(points[i - 1], points[i]) : 0;
        line.push_back({points[i], Rotated(along, -90), way});
    }
    return line;
}

void WavedGround::AddPiece(std::span<const Spot> line, float farSide) {
    Vector2 tile = _fill->MainTexture()->Size(), band = _band->MainTexture()->Size();
    std::vector<Rung> fill, rim;
    std::vector<Vector2> outline;
    for (const auto& [place, inwards, way] : line) {
        Vector2 far(place.x, farSide), outside = place - inwards * BandRise;
        fill.push_back({place, far, place / tile, far / tile});
        rim.push_back({outside, outside + inwards * band.y, {way / band.x, 1}, {way / band.x, 0}});
        outline.push_back(place);
    }
    AddMesh(_fill, 0, Strip(fill));
    AddMesh(_band, 1, Strip(rim));

    outline.insert(outline.end(), {fill.back().Lower, fill.front().Lower});
    SceneObject* piece = SceneObject::Create("Collider", &Node());
    piece->SetLayer(Node().Layer());
    piece->Add<PolygonCollider>([&](PolygonCollider& collider) { collider.SetPoints(std::move(outline)); });
}

void WavedGround::AddMesh(const std::shared_ptr<Material>& material, int order, std::shared_ptr<Mesh> mesh) {
    SceneObject::Create("Mesh", &Node())->Add<MeshRenderer>([&](MeshRenderer& renderer) {
        renderer.Mesh = std::move(mesh);
        renderer.Material = material;
        renderer.Order = order;
    });
}
