// The part of GameTerrain that bridges the gap between two of them.
#include "foundation/Helper.h"
#include "level/terrain/GameTerrain.h"

// What is compared is what GetSide gives for each end, not the Side values themselves, so terrains
// of different Sides can still be linked where their ends agree.
bool GameTerrain::AreSidesCompatible(Sides exit, LineEndTypes endType1, Sides entry, LineEndTypes endType2) {
    return GetSide(exit, endType1) == GetSide(entry, endType2);
}

// Copies only what the link shares with its neighbour. Side and nodes are still missing
// afterwards: ShapeAsLink has to supply them before anything is generated.
GameTerrain* GameTerrain::CreateGameTerrainObject(const GameTerrain& properties, SceneObject* parent) {
    SceneObject* object = Utils::CreateChildSceneObject(parent, "GameTerrain (Generated)");
    object->SetLayer(properties.Node().Layer());  // only ground of one layer joins into a smooth floor
    auto* terrain = object->Add<GameTerrain>();
    terrain->Theme = properties.Theme;
    terrain->FillingSize = properties.FillingSize;
    terrain->Curve = Utils::CreateChildSceneObject(object, "Curve")->Add<WPath>();
    terrain->Curve->SetResolution(properties.Curve->Resolution());
    terrain->Curve->EditorListeners.push_back(object);
    return terrain;
}

// Yields the finished link as its last step. It ends without one when the sides do not fit or when
// an object is gone after generating. The parameters are Refs because the routine outlives the
// call that starts it.
Steps<GameTerrain*> GameTerrain::CreateLinkRoutine(Ref<GameTerrain> terrain1, LineEndTypes endType1,
                                                   Ref<GameTerrain> terrain2, LineEndTypes endType2,
                                                   Ref<SceneObject> parent) {
    if (!AreSidesCompatible(terrain1->Side, endType1, terrain2->Side, endType2)) {
        Log::Error("Cannot link terrains, 'Side' not matching.");
        co_return;
    }
    Ref<GameTerrain> link = CreateGameTerrainObject(*terrain1, parent);
    link->ShapeAsLink(*terrain1, endType1, *terrain2, endType2);
    co_yield link->GenerateRoutine();
    // Generating may have taken several frames, and each of the three can have been destroyed
    // meanwhile.
    if (!link || !terrain1 || !terrain2) co_return;

    // A link is shorter than one repeat of its texture: stretched to fit, it would look crumpled. It only takes
    // the phase over, and the long terrain behind it does the stretching.
    bool isReversed = !Same(link->Curve->First()->LocalPosition, {0, 0});
    // ShapeAsLink puts the node at terrain1 first, at {0, 0}. If another node comes first now,
    // generating has turned the curve round, and the link touches terrain1 with its Last end.
    LineEndTypes nearEnd = isReversed ? LineEndTypes::Last : LineEndTypes::First;
    LineEndTypes farEnd = isReversed ? LineEndTypes::First : LineEndTypes::Last;
    // With U at 7.25 on terrain1's end and 0 on the link's near end, the shift is 7.25. A far end
    // of 0.5 then hands 7.75 on to terrain2.
    float shift = terrain1->UAt(endType1) - link->UAt(nearEnd);
    link->ShiftTopUVs(shift);
    terrain2->StretchTopUVs(link->UAt(farEnd) + shift, endType2);
    co_yield link.Get();
}

void GameTerrain::ShapeAsLink(const GameTerrain& from, LineEndTypes fromEnd, const GameTerrain& to,
                              LineEndTypes toEnd) {
    Vector2 perp = GetDefaultPerp(from.Side, fromEnd);
    // Points onward out of the terrain: a perpendicular of (0, 1) gives (1, 0) at the Last end and
    // (-1, 0) at the First.
    Vector2 connectionDir = fromEnd == LineEndTypes::Last ? Vector2(perp.y, -perp.x) : Vector2(-perp.y, perp.x);
    Vector2 way = to.EndPosition(toEnd) - from.EndPosition(fromEnd);
    // Only the part of the gap that runs in this direction sets the handles. For a way of (4, 1)
    // and a direction of (1, 0) it is 4, so the handles are (2, 0) and (-2, 0): the curve leaves
    // and arrives level and climbs in between.
    float distanceAlongDirection = glm::dot(connectionDir, way);
    Vector2 handle = connectionDir * distanceAlongDirection / 2.f;

    SurfaceTypes lastSurface = from.GetNodeSurface(-1);
    bool isFloor = lastSurface == SurfaceTypes::Floor || lastSurface == SurfaceTypes::TransitionOut;
    auto addNode = [&](Vector2 position, const WPath::PathNode& continued) -> WPath::PathNode& {
        WPath::PathNode& node = *Curve->Nodes().emplace_back(std::make_shared<WPath::PathNode>());
        node.LocalPosition = position;
        // A straight neighbour is continued straight. Other curve types become Bezier, so that the
        // handle set by the caller shapes the node.
        node.Curve = continued.Curve == WPath::CurveType::Linear ? continued.Curve : WPath::CurveType::Bezier;
        Contour::SetNodeSurface(node, isFloor ? SurfaceTypes::Floor : SurfaceTypes::Ceiling);
        return node;
    };
    addNode({0, 0}, from.EndNode(fromEnd)).BezierPositionNext = handle;
    addNode(way, to.EndNode(toEnd)).BezierPositionPrevious = -handle;
    Curve->Refresh();
    Node().SetPosition(from.EndPosition(fromEnd));
    // One side is enough for the whole link, since CreateLinkRoutine has checked that both ends
    // agree on it.
    Side = GetSide(from.Side, fromEnd);
}

void GameTerrain::ShiftTopUVs(float by) {
    if (_contour.Segments.empty()) return;
    for (Vector2& uv : _meshRendererTop->Mesh->Coordinates) uv.x += by;
    _meshRendererTop->Mesh->Changed();
}
