#pragma once
#include "engine/physics/world/ShapeState.h"

namespace engine {

// Ground is a solid polygon without a dynamic body. It has a surface and a core.
//
// The surface is a chain of edges. Where pieces lie side by side, the edges between them are left out
// and the chain is told how it goes on, so that all of them make one smooth floor: bodies would catch
// on the borders between polygons.
//
// A chain alone is hollow. The core fills it with convex parts, which only notice what overlaps them.
// When the centre of a body comes to lie inside, they turn solid for this body and push it out through
// the nearest surface.
struct GroundPiece {
    // What no neighbour covers of one edge of the outline.
    struct OpenEdge {
        size_t Index;
        float Start, End;  // shares of the edge
        Vector2 From, To;  // in the world
    };
    struct Chain {
        std::vector<Vector2> Points;
        Vector2 Before{0, 0}, After{0, 0};  // where the surface comes from and goes on
        bool IsLoop = false;
    };

    std::vector<Vector2> Outline;  // in the body's frame, tidied
    std::vector<Vector2> Placed;   // the same in the world
    Rect Bounds;
    std::vector<OpenEdge> Surface;
    std::vector<const GroundPiece*> Neighbours;  // only while it is being joined
    std::vector<Chain> Chains;                   // in the body's frame, as built
    std::vector<b2Fixture*> Edges;
    bool IsOld = true;      // its surface is to be joined anew
    bool IsSolid = false;   // its core pushes
    bool IsFilled = false;  // the centre of a body lies inside
};

class Ground {
public:
    // The core is in the world already; Join makes the surface.
    void Add(ShapeState& shape, std::vector<Vector2> outline);
    void Remove(ShapeState& shape);
    void Move(ShapeState& shape);
    void Join();

    static bool IsCore(b2Fixture& fixture) {
        return ShapeState::Of(&fixture).Ground && fixture.GetType() == b2Shape::e_polygon;
    }
    // After a step, for what overlaps a core: does it count as a touch?
    bool CountsAsTouch(b2Contact& contact);
    // After that: which cores are to push in the next step.
    void SwitchCores();
    // Within the step, before a solid core acts on a body.
    void PushOut(b2Contact& contact) const;

private:
    struct SurfacePoint {
        Vector2 Position, Normal;  // in the world
    };
    static bool AreNeighbours(const ShapeState& a, const ShapeState& b);
    void MarkNeighbours(const ShapeState& shape);
    void FindSurface(ShapeState& shape) const;
    std::vector<GroundPiece::Chain> FindChains(const ShapeState& shape) const;
    // The edge of a neighbour's surface that ends, or starts, at a point.
    const GroundPiece::OpenEdge* FindEdge(const ShapeState& shape, Vector2 point,
                                          Vector2 GroundPiece::OpenEdge::* end) const;
    SurfacePoint NearestSurface(const ShapeState& shape, Vector2 point) const;

    std::vector<ShapeState*> _all;
    bool _isOld = false;  // a piece is
    bool _isAnyFilled = false, _isAnySolid = false;
};

}  // namespace engine
