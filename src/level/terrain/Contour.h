#pragma once
#include "foundation/WPath.h"
#include "level/terrain/MeshData.h"
#include "level/terrain/TerrainSide.h"

class TerrainSpriteData;

// What a curve wears from a node on. The band puts the transitions in by itself.
enum class SurfaceType { Ceiling, TransitionIn, Floor, TransitionOut };

// A stretch of the band with one texture.
struct SegmentInfo {
    int VertexStartIndex = 0, VertexEndIndex = 0;
    int TriangleCount = 0;  // of indices
    ::SurfaceType SurfaceType{};
    bool IsUReversed = false;  // it wears the other transition, mirrored
    std::shared_ptr<engine::Texture> Texture;

    // Moves one end outwards until it has the phase of this value; the other end stays.
    void StretchEndToFit(std::vector<Vector2>& uvBuffer, float uValue) const;
    void StretchStartToFit(std::vector<Vector2>& uvBuffer, float uValue) const;
    void ReverseU(MeshData& meshData) const;
};

// The textured band along the curve of a terrain: half in the solid, half in the open.
struct Contour {
    struct Shape {
        const WPath& Path;
        std::span<const Vector2> Points;  // of the curve, without those that close it
        TerrainSide Side;
        float Resolution;  // texture pixels per unit
        bool MergeGeometry;
    };

    MeshData Mesh;
    std::vector<SegmentInfo> Segments;
    float EndU = 0;  // at the last point, before any stretching

    static Contour Build(const Shape& shape, const TerrainSpriteData& look);

    static SurfaceType GetNodeSurface(const WPath::PathNode& nodeData);
    static void SetNodeSurface(WPath::PathNode& nodeData, SurfaceType surface);
    // Of the segment that follows one of the current type.
    static SurfaceType GetSurfaceType(SurfaceType currentType, SurfaceType wantedType);
    static bool IsSurfaceTileable(SurfaceType surfaceType);
    // `flipped`: the other transition stands in.
    static std::shared_ptr<Texture> GetFloorTexture(const TerrainSpriteData& terrainSpriteData, SurfaceType surfaceType,
                                                    bool* flipped = nullptr);
    static Vector2 GetPointPerp(Vector2 prevPoint, Vector2 point, Vector2 nextPoint);  // to the left of the way
};
