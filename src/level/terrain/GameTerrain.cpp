/*
 * Turns a path into solid ground in steps, so that the work can be spread over time. The sampled
 * curve, closed to an outline where it is open, is the common source: workers cut it into
 * triangles and collision pieces, while the band uses just the curve part. Each new run raises a
 * generation number, which ends an older run at its next step. Child objects for meshes and
 * colliders are made once and used again by later runs.
 */
#include "level/terrain/GameTerrain.h"

#include "engine/core/Worker.h"
#include "foundation/Helper.h"
#include "foundation/WMath.h"
#include "level/curves/CurveObject.h"
#include "level/patterns/TerrainSpriteData.h"
#include "level/terrain/Polygons.h"

COMPONENT(GameTerrain, Component, Curve, Side, FillingSize, MergeGeometry, Resolution)

namespace {
constexpr float BandDepth = -5;  // in front of the fill
constexpr size_t ColliderSteps = 10;

// What the worker found; a failure costs this result, not the level.
template <class T>
T ResultOrNothing(const WorkerResult<T>& job) {
    // An exception from the worker surfaces at Get; it is logged, and the caller goes on with an
    // empty result, such as no triangles.
    try {
        return std::move(job.Get());
    } catch (const std::exception&) {
        Log::CaughtException("cutting up a terrain");
        return {};
    }
}
}  // namespace

// ---- generation ----

Steps<> GameTerrain::GenerateRoutine() { return WhileCurrent(this, BuildRoutine()); }

// Others advance the steps, and the terrain may be gone or built anew between two of them.
Steps<> GameTerrain::WhileCurrent(Ref<GameTerrain> terrain, Steps<> steps) {
    if (!terrain) co_return;
    // The order of the tests matters: Next runs code of the terrain, so it may be called only
    // after the terrain is known to exist and to be in the same generation. If a newer run has
    // made 4 into 5, the older one stops here.
    int generation = ++terrain->_generation;
    while (terrain && terrain->_generation == generation && steps.Next()) co_yield Empty;
}

Steps<> GameTerrain::BuildRoutine() {
    CreateComponents();
    // A run that was stopped halfway has left its colliders in this list too, so they go with the
    // rest.
    for (PolygonCollider* collider : std::exchange(_colliders, {}))
        if (collider) Destroy(&collider->Node());
    co_yield Empty;

    GeneratePoints();
    co_yield Empty;

    // The worker gets a copy of the outline, as _points may be replaced by a newer run meanwhile.
    // It is started before the collision steps so that both jobs can overlap.
    auto triangles = Worker::Run([outline = _points] { return Polygons::CutEars(outline); });
    co_yield GenerateCollisionRoutine();
    GenerateFilling(ResultOrNothing(triangles));
    co_yield Empty;

    GenerateContour();
}

void GameTerrain::CreateComponents() {
    auto addMesh = [this](std::string name, std::string_view shader) {
        auto* renderer = Utils::CreateChildSceneObject(&Node(), std::move(name))->Add<MeshRenderer>();
        renderer->Material = Material::Create(shader);
        return renderer;
    };
    if (!_meshRendererTop) _meshRendererTop = addMesh("MeshTop", "Basic/Transparent");
    if (!_meshRendererFill) _meshRendererFill = addMesh("MeshFill", "Kelvanor/UnlitTextureTiled");
    if (_collidersParent) return;
    _collidersParent = Utils::CreateChildSceneObject(&Node(), "Colliders");
    _collidersParent->SetLayer(Node().Layer());
}

// ---- outline ----

void GameTerrain::OrderPoints() {
    if (Curve->Nodes().size() < 2 || Curve->Loop()) return;
    // This turns the path itself, so First and Last change places too. It has to come before the
    // sampling, since the band takes the left of the way as its outer side.
    if (RunsAgainst(Side, Curve->First()->LocalPosition, Curve->Last()->LocalPosition)) Curve->Reverse();
}

void GameTerrain::GeneratePoints() {
    OrderPoints();
    _points = SamplePath(*Curve);
    // Counted before the closing points are added; GenerateContour uses it to keep the band off
    // them.
    _surfacePointsCount = _points.size();
    if (Curve->Loop()) return;
    for (Vector2 point : ClosingPoints(Side, _points, FillingSize)) _points.push_back(point);
}

// Index -1 is the last point of the outline, which on an open terrain can be a closing point.
Vector2 GameTerrain::GetPoint(int index) const { return _points.at(size_t(WMath::Wrap(index, int(_points.size())))); }

const WPath::PathNode& GameTerrain::EndNode(LineEndTypes endType) const {
    return endType == LineEndTypes::Last ? *Curve->Last() : *Curve->First();
}

Vector2 GameTerrain::EndPosition(LineEndTypes endType) const {
    return Curve->Node().ToWorld(EndNode(endType).LocalPosition);
}

SurfaceType GameTerrain::GetNodeSurface(int index) const {
    const auto& nodes = Curve->Nodes();
    return GetNodeSurface(*nodes.at(size_t(WMath::Wrap(index, int(nodes.size())))));
}

void GameTerrain::ToggleNodeSurface(WPath::PathNode& nodeData) {
    SurfaceType surface = GetNodeSurface(nodeData);
    // The surface is read once beforehand, so the second test does not undo the first. Nodes with
    // a transition stay as they are.
    if (surface == SurfaceType::Floor) Contour::SetNodeSurface(nodeData, SurfaceType::Ceiling);
    if (surface == SurfaceType::Ceiling) Contour::SetNodeSurface(nodeData, SurfaceType::Floor);
}

// ---- colliders ----

Steps<> GameTerrain::GenerateCollisionRoutine() {
    auto job = Worker::Run([outline = _points] { return Polygons::GenerateCollision(outline); });
    while (!job.IsReady()) co_yield Empty;
    auto [pieces, isBudgetExhausted] = ResultOrNothing(job);
    // Only a warning: the pieces that did come back are still used.
    if (isBudgetExhausted) Log::Warning("Terrain decomposition budget exhausted. ({})", Node().Name());

    // The outline is in the curve's own space, so the parent takes over the curve's position.
    _collidersParent->SetLocalPosition(Curve->Node().LocalPosition());
    // Spreads the colliders over roughly ten pauses: 35 pieces give 3, so there is a pause after
    // pieces 0, 3, 6 and so on. Below 20 pieces there is one after each.
    size_t every = std::max<size_t>(pieces.size() / ColliderSteps, 1);
    for (size_t i = 0; i < pieces.size(); ++i) {
        AddCollider(std::move(pieces[i]));
        if (i % every == 0) co_yield Empty;
    }
}

void GameTerrain::AddCollider(std::vector<Vector2> piece) {
    SceneObject* object = Utils::CreateChildSceneObject(_collidersParent, fmt::format("Collider{}", _colliders.size()));
    object->SetLayer(_collidersParent->Layer());
    auto shape = [&](PolygonCollider& collider) { collider.SetPoints(std::move(piece)); };
    _colliders.push_back(object->Add<PolygonCollider>(shape));
}

// ---- fill and band ----

ThemeManager::ThemeType GameTerrain::GetTheme() const {
    // A theme set on the terrain goes before the manager's DebugTheme, which counts only for
    // templates.
    if (Theme) return *Theme;
    bool isContent = Node().IsTemplate() && ThemeManager::Instance();  // no part of a running game
    return isContent ? ThemeManager::Instance()->DebugTheme : ThemeManager::ThemeType::NightMountain;
}

void GameTerrain::GenerateFilling(const std::vector<Vector2>& corners) {
    ThemeManager* themes = ThemeManager::Instance();
    std::shared_ptr<Texture> texture = themes ? themes->GetFill(GetTheme()) : nullptr;
    // Cleared before the texture is looked up, so a theme without a fill shows none instead of the
    // old one.
    _meshRendererFill->Mesh = nullptr;
    if (!texture) return Log::WarningOnce("the theme {} has no fill for its ground", NameOf(GetTheme()));

    MeshData fill;
    // Texture coordinates come from the position: a corner that Node() puts at (300, 50) gets
    // (1.5, 0.5) with a texture of 200 by 100.
    for (Vector2 corner : corners) fill.Triangles.Add(fill.AddVertex(corner, Node().ToWorld(corner) / texture->Size()));
    fill.TrimBuffers();
    fill.SetMeshFilter(*_meshRendererFill);
    _meshRendererFill->Material->SetMainTexture(texture);
    _meshRendererFill->Node().SetLocalPosition(Curve->Node().LocalPosition());
}

void GameTerrain::GenerateContour() {
    ThemeManager* themes = ThemeManager::Instance();
    std::shared_ptr<TerrainSpriteData> look = themes ? themes->GetTerrain(GetTheme()) : nullptr;
    if (!look || look->Floors.empty()) return;

    std::span<const Vector2> curve(_points.data(), _surfacePointsCount);
    _contour = Contour::Build({*Curve, curve, Side, Resolution, MergeGeometry}, *look);
    std::vector<int> parts;
    _meshRendererTop->Materials.clear();
    for (const SegmentInfo& segment : _contour.Segments) {
        if (!segment.Texture) Log::WarningOnce("the theme {} lacks a band for its ground", NameOf(GetTheme()));
        auto material = look->FloorShader ? std::make_shared<Material>(look->FloorShader) : Material::Create("Contour");
        material->SetMainTexture(segment.Texture);
        // Materials and parts grow together, one entry per segment even without a texture, so that
        // each part of the mesh meets its own material.
        _meshRendererTop->Materials.push_back(material);
        parts.push_back(segment.TriangleCount);
    }
    _contour.Mesh.SetMeshFilter(*_meshRendererTop, parts);
    _meshRendererTop->Node().SetLocalPosition(Vector3(Curve->Node().LocalPosition(), BandDepth));
}

void GameTerrain::StretchTopUVs(float uNewValue, LineEndTypes endType) {
    if (!_meshRendererTop || _contour.Segments.empty()) return;
    const SegmentInfo& segment = endType == LineEndTypes::Last ? _contour.Segments.back() : _contour.Segments.front();
    // A transition at the end is left alone, as its picture is not made to repeat.
    if (!Contour::IsSurfaceTileable(segment.SurfaceType)) return;
    Mesh& mesh = *_meshRendererTop->Mesh;
    if (endType == LineEndTypes::Last)
        segment.StretchEndToFit(mesh.Coordinates, uNewValue);
    else
        segment.StretchStartToFit(mesh.Coordinates, uNewValue);
    // The coordinates were edited in place, so the mesh has to be told.
    mesh.Changed();
}
