#pragma once
#include "engine/Engine.h"
#include "level/patterns/ThemeManager.h"
#include "level/terrain/Contour.h"

// Solid ground from a path: colliders, a fill whose texture stands still in the world, and a band along the curve.
class GameTerrain : public Component {
public:
    using Sides = TerrainSide;
    using SurfaceTypes = SurfaceType;
    using LineEndTypes = LineEnd;
    enum class TerrainNodeCustomData { SurfaceType = 10 };

    Ref<WPath> Curve;           // open, or a clockwise loop
    Sides Side = Sides::Left;   // where the solid of an open one lies
    float FillingSize = 1000;   // how far it reaches beyond the curve
    bool MergeGeometry = true;  // the band's inner edge under sharp peaks
    float Resolution = 1;       // texture pixels per unit of the band
    std::optional<ThemeManager::ThemeType> Theme;

    // Builds all anew from the path's nodes. An earlier sequence that is still under way ends at its next step.
    Steps<> GenerateRoutine();
    void Generate() { GenerateRoutine().Drain(); }

    // ---- outline ----
    Vector2 GetPoint(int index) const;                // goes round
    Vector2 EndPosition(LineEndTypes endType) const;  // in the world
    SurfaceTypes GetNodeSurface(int index) const;     // goes round
    static SurfaceTypes GetNodeSurface(const WPath::PathNode& nodeData) { return Contour::GetNodeSurface(nodeData); }
    static void ToggleNodeSurface(WPath::PathNode& nodeData);  // between floor and ceiling
    static Vector2 GetDefaultPerp(Sides side, LineEndTypes endType) { return NormalAt(side, endType); }
    static Sides GetSide(Sides side, LineEndTypes endType) { return SimpleSideAt(side, endType); }

    // ---- band ----
    float StartU() const { return 0; }
    float EndU() const { return _contour.EndU; }
    // Lets the texture at this end go on from a neighbour's.
    void StretchTopUVs(float uNewValue, LineEndTypes endType);

    // ---- links ----
    static bool AreSidesCompatible(Sides exit, LineEndTypes endType1, Sides entry, LineEndTypes endType2);
    // Bridges the gap between two ends with a terrain of its own, which the last step gives.
    static Steps<GameTerrain*> CreateLinkRoutine(Ref<GameTerrain> terrain1, LineEndTypes endType1,
                                                 Ref<GameTerrain> terrain2, LineEndTypes endType2,
                                                 Ref<SceneObject> parent);
    static GameTerrain* CreateGameTerrainObject(const GameTerrain& properties, SceneObject* parent);

private:
    static Steps<> WhileCurrent(Ref<GameTerrain> terrain, Steps<> steps);
    Steps<> BuildRoutine();
    void CreateComponents();
    void OrderPoints();
    void GeneratePoints();
    Steps<> GenerateCollisionRoutine();
    void AddCollider(std::vector<Vector2> piece);
    void GenerateFilling(const std::vector<Vector2>& corners);
    void GenerateContour();
    ThemeManager::ThemeType GetTheme() const;
    const WPath::PathNode& EndNode(LineEndTypes endType) const;
    float UAt(LineEndTypes endType) const { return endType == LineEndTypes::Last ? EndU() : StartU(); }
    void ShiftTopUVs(float by);
    void ShapeAsLink(const GameTerrain& from, LineEndTypes fromEnd, const GameTerrain& to, LineEndTypes toEnd);

    // The children own their meshes and materials, which go when they are replaced.
    Ref<MeshRenderer> _meshRendererTop, _meshRendererFill;
    Ref<SceneObject> _collidersParent;
    std::vector<Ref<PolygonCollider>> _colliders;
    std::vector<Vector2> _points;  // the outline: the curve, then what closes it
    size_t _surfacePointsCount = 0;
    Contour _contour;
    int _generation = 0;
};
