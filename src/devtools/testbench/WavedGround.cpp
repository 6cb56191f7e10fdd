#include "devtools/testbench/WavedGround.h"

COMPONENT(WavedGround, Component, Points, Length, Height, WaveLength, Thickness, IsCeiling)

namespace {
constexpr float Spacing = 10;      // of the points of a wave
constexpr size_t PiecePoints = 12; // of a collider
constexpr float TileSize = 128, BandLength = 160, BandHeight = 44, BandRise = 5;

std::shared_ptr<Mesh> Strip(const std::vector<Vector2>& upper, const std::vector<Vector2>& lower,
                            const std::function<Vector2(size_t point, bool isUpper)>& coordinate) {
    auto mesh = std::make_shared<Mesh>();
    for (size_t i = 0; i < upper.size(); ++i) {
        mesh->Vertices.insert(mesh->Vertices.end(), {Vector3(upper[i], 0), Vector3(lower[i], 0)});
        mesh->Coordinates.insert(mesh->Coordinates.end(), {coordinate(i, true), coordinate(i, false)});
        if (i == 0) continue;
        uint32_t at = uint32_t(2 * i);
        mesh->Triangles[0].insert(mesh->Triangles[0].end(), {at - 2, at - 1, at, at, at - 1, at + 1});
    }
    return mesh;
}
}  // namespace

void WavedGround::OnWake() {
    if (Points.empty())
        for (float x = 0; x <= Length; x += Spacing) Points.emplace_back(x, Height * std::sin(x / WaveLength * 2 * Pi));
    else Smooth();

    float side = IsCeiling ? 1.f : -1.f;
    std::vector<Vector2> far, outside, inside;
    std::vector<float> distance{0};
    for (size_t i = 0; i < Points.size(); ++i) {
        Vector2 along = Normalized(Points[std::min(i + 1, Points.size() - 1)] - Points[i ? i - 1 : 0]);
        Vector2 inwards = Vector2(-along.y, along.x) * side;
        far.emplace_back(Points[i].x, Points[i].y + side * Thickness);
        outside.push_back(Points[i] - inwards * BandRise);
        inside.push_back(Points[i] + inwards * (BandHeight - BandRise));
        if (i) distance.push_back(distance.back() + glm::distance(Points[i], Points[i - 1]));
    }
    AddMesh("Fill", "Kelvanor/UnlitTextureTiled", "world/meadow/fill", 0, Strip(Points, far, [&](size_t i, bool isUpper) {
        return (isUpper ? Points[i] : far[i]) / TileSize;
    }));
    AddMesh("Band", "Contour", "world/meadow/band", 1, Strip(outside, inside, [&](size_t i, bool isUpper) {
        return Vector2(distance[i] / BandLength, isUpper ? 1 : 0);
    }));
    for (size_t first = 0; first + 1 < Points.size(); first += PiecePoints)
        AddCollider(first, std::min(first + PiecePoints, Points.size() - 1));
}

// A curve through the points that never swings beyond them: flat stays flat.
void WavedGround::Smooth() {
    auto slope = [&](size_t i) {
        if (i == 0 || i + 1 == Points.size()) return 0.f;
        float before = (Points[i].y - Points[i - 1].y) / (Points[i].x - Points[i - 1].x);
        float after = (Points[i + 1].y - Points[i].y) / (Points[i + 1].x - Points[i].x);
        return before * after <= 0 ? 0.f : 2 * before * after / (before + after);
    };
    std::vector<Vector2> smooth;
    for (size_t i = 0; i + 1 < Points.size(); ++i) {
        Vector2 from = Points[i], to = Points[i + 1];
        float length = to.x - from.x, first = slope(i) * length, last = slope(i + 1) * length;
        int steps = std::max(1, int(length / Spacing));
        for (int step = 0; step < steps; ++step) {
            float t = float(step) / float(steps), u = 1 - t;
            float y = u * u * (1 + 2 * t) * from.y + t * t * (3 - 2 * t) * to.y + t * u * u * first - t * t * u * last;
            smooth.emplace_back(from.x + length * t, y);
        }
    }
    smooth.push_back(Points.back());
    Points = std::move(smooth);
}

void WavedGround::AddMesh(const char* name, const char* shader, const char* texture, int order, std::shared_ptr<Mesh> mesh) {
    SceneObject::Create(name, &Node())->Add<MeshRenderer>([&](MeshRenderer& renderer) {
        renderer.Mesh = std::move(mesh);
        renderer.Order = order;
        renderer.Material = Material::Create(shader);
        renderer.Material->SetMainTexture(Resources::Load<Texture>(texture));
    });
}

void WavedGround::AddCollider(size_t first, size_t last) {
    std::vector<Vector2> outline(Points.begin() + long(first), Points.begin() + long(last) + 1);
    float edge = Points[first].y + (IsCeiling ? Thickness : -Thickness);
    outline.emplace_back(Points[last].x, edge);
    outline.emplace_back(Points[first].x, edge);
    SceneObject* piece = SceneObject::Create("Collider", &Node());
    piece->SetLayer(Node().Layer());
    piece->Add<PolygonCollider>([&](PolygonCollider& collider) { collider.SetPoints(std::move(outline)); });
}
