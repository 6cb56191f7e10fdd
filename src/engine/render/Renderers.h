#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/render/Assets.h"

namespace engine {

class DrawList;

// What the camera sees on a node. Everything visible, canvases included, is drawn by order, then by
// depth, then by creation.
class Renderer : public Component {
public:
    std::shared_ptr<engine::Material> Material;  // may be shared; see OwnMaterial
    int Order = 0;
    Color Tint = White;

    // This renderer's own copy, made on the first call.
    engine::Material& OwnMaterial();
    virtual Rect Bounds() const = 0;  // in the world
    bool WasSeen() const;             // in the last picture

    virtual void Draw(DrawList& list) = 0;
    virtual void SkipDrawing() {}  // in its place, for a picture that nobody may ever look at

    // A class that overrides one of these calls it first.
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLoaded() override;

protected:
    Rect BoundsOf(Rect local) const;  // in the world, of a rectangle in the node's frame

private:
    friend class RenderPass;
    uint32_t _place = 0;  // among all that are on
    int64_t _seenInPicture = -1;
};

class SpriteRenderer : public Renderer {
public:
    std::shared_ptr<engine::Sprite> Sprite;
    DrawMode Mode = DrawMode::Simple;
    Vector2 Size{0, 0};  // drawn size when sliced or tiled
    bool FlipX = false;

    Rect Bounds() const override;
    void Draw(DrawList& list) override;

private:
    Rect Place() const;  // in the node's frame
};

class MeshRenderer : public Renderer {
public:
    std::shared_ptr<engine::Mesh> Mesh;                        // shared; see OwnMesh
    std::vector<std::shared_ptr<engine::Material>> Materials;  // one per triangle list; else Material

    engine::Mesh& OwnMesh();  // a copy of its own, made on the first call
    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void OnLoaded() override;
};

// A band through points of the node's frame. A picture on it repeats along the way if it can, else it
// is stretched from end to end; without one the ends are round.
class LineRenderer : public Renderer {
public:
    std::vector<Vector2> Points;
    bool Closed = false;
    float Width = 1;

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
};

// A band along the way of the node.
class TrailRenderer : public Renderer {
public:
    float StartWidth = 10;  // it ends in a point
    float Lifetime = 0.5f;
    std::shared_ptr<Gradient> Colors;  // from the node to the end
    float MinDistance = 3;
    bool RealTime = false;  // ages also while the game stands still

    void Clear();                 // a pooled object must not draw a line from its last place
    void MoveAlong(Vector2 way);  // what it has drawn: for a node whose surroundings move

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void OnLateFrame() override;
    void OnEnabled() override;

private:
    struct Point {
        Vector2 Position;
        double Born;
    };
    double Now() const;
    std::vector<Point> _points;  // oldest first
};

}  // namespace engine
