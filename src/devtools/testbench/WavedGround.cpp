#include "devtools/testbench/WavedGround.h"

#include "devtools/testbench/RoundedLine.h"

RECORD(WavedGround::Scatter, void, Sprites, Spacing, Depth, Between, Order)
COMPONENT(WavedGround, Component, Corners, Length, Height, WaveLength, IsCeiling, IsSolid, Order, Tint, Scatters)

namespace {
constexpr float PointSpacing = 10;
constexpr size_t PiecePoints = 30;
constexpr float Thickness = 500;     // at the least: more than the camera sees of it
constexpr float BandRise = 5;        // above the line
constexpr float SteepestBed = 0.8f;  // cosine of the slope on which something still stands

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
    auto [lowest, highest] = std::ranges::minmax(line, {}, [](const Spot& spot) { return spot.Place.y; });
    float farSide = IsCeiling ? highest.Place.y + Thickness : lowest.Place.y - Thickness;
    for (size_t first = 0; first + 1 < line.size(); first += PiecePoints)
        AddPiece(std::span(line).subspan(first, std::min(PiecePoints + 1, line.size() - first)), farSide);

    SeededRandom random(line.size());
    for (const Scatter& scatter : Scatters) Strew(scatter, line, random);
}

std::vector<WavedGround::Spot> WavedGround::Line() const {
    std::vector<Vector2> points = RoundedLine(Corners, PointSpacing);
    if (points.empty())
        for (float x = 0; x <= Length; x += PointSpacing)
            points.emplace_back(x, Height * std::sin(x / WaveLength * 2 * Pi));

    std::vector<Spot> line;
    for (size_t i = 0; i < points.size(); ++i) {
        Vector2 along = Normalized(points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0]);
        float way = i ? line.back().Way + glm::distance(points[i - 1], points[i]) : 0;
        line.push_back({points[i], Rotated(along, IsCeiling ? 90 : -90), way});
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
    AddMesh(_fill, Order, Strip(fill));
    AddMesh(_band, Order + 1, Strip(rim));
    if (!IsSolid) return;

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
        renderer.Tint = Tint;
    });
}

void WavedGround::Strew(const Scatter& scatter, std::span<const Spot> line, SeededRandom& random) {
    if (scatter.Sprites.empty()) return;
    float next = scatter.Spacing * random.Range(0, 1);
    for (const auto& [place, inwards, way] : line) {
        if (way < next || std::abs(inwards.y) < SteepestBed) continue;
        next = way + scatter.Spacing * random.Range(0.4f, 1.6f);
        if (place.x < scatter.Between.x || place.x > scatter.Between.y) continue;

        float depth = random.Range(scatter.Depth.x, scatter.Depth.y);
        Vector2 down(0, IsCeiling ? 1 : -1);
        SceneObject* object = SceneObject::Create("Scenery", &Node());
        object->SetLocalPosition(place + down * depth);
        object->SetLocalScale(random.Range(0.8f, 1.1f));
        object->SetUp(-(inwards + down));  // between upright and at right angles to the slope
        if (depth > 0) object->Turn(random.Range(-40, 40));
        object->Add<SpriteRenderer>([&](SpriteRenderer& renderer) {
            renderer.Sprite = scatter.Sprites[size_t(random.Next(int(scatter.Sprites.size())))];
            renderer.FlipX = random.Next(2) == 0;
            renderer.Order = Order + scatter.Order;
            renderer.Tint = Tint;
        });
    }
}
