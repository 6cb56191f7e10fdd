#pragma once
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/Assets.h"

namespace engine {

// A colour in four bytes, multiplied by its alpha, as the graphics device mixes it.
struct PackedColor {
    uint8_t R = 255, G = 255, B = 255, A = 255;

    PackedColor() = default;
    PackedColor(Color color)
        : R(Byte(color.R * color.A)), G(Byte(color.G * color.A)), B(Byte(color.B * color.A)), A(Byte(color.A)) {}
    PackedColor operator*(PackedColor c) const {
        PackedColor product;
        product.R = Times(R, c.R), product.G = Times(G, c.G), product.B = Times(B, c.B), product.A = Times(A, c.A);
        return product;
    }
    bool operator==(const PackedColor&) const = default;

private:
    static uint8_t Byte(float value) { return value <= 0 ? 0 : value >= 1 ? 255 : uint8_t(value * 255 + 0.5f); }
    static uint8_t Times(int a, int b) { return uint8_t((a * b + 127) / 255); }
};

// One corner of a triangle.
struct Vertex {
    Vector3 Position{0, 0, 0};
    Vector2 Coordinate{0, 0};  // in the texture, from (0, 0) lower left to (1, 1) upper right
    PackedColor Color;
};

class Recording;

// What a picture is made of, in the order of drawing: coloured, textured triangles. Those that share
// material, texture and clip go to the graphics device as one, when nothing between covers them.
class DrawList {
public:
    DrawList() = default;
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;

    // ---- how the following triangles are drawn ----
    // The frame in which positions are given, such as a node's DrawnMatrix.
    void SetFrame(const Matrix& toWorld);
    // None: plain sprites. Forgets the texture.
    void SetMaterial(const std::shared_ptr<Material>& material);
    // None: the material's own, else white.
    void SetTexture(const std::shared_ptr<Texture>& texture);
    // Multiplied into all colours.
    void SetTint(Color tint) { _tint = tint; }
    // Nothing is drawn outside of the rectangle, given in the present frame; nested ones intersect.
    void PushClip(Rect area);
    void PopClip();

    // ---- triangles ----
    // `triangles` counts the corners from zero, three for each.
    void Add(std::span<const Vertex> corners, std::span<const uint32_t> triangles);
    // Four corners for each quad, in order around it.
    void AddQuads(std::span<const Vertex> corners);
    void AddRectangle(Rect place, Color color);
    // Sets the sprite's texture. Borders keep their size when sliced; the middle is repeated when tiled.
    void AddSprite(const engine::Sprite& sprite, Rect place, Color color, DrawMode mode = DrawMode::Simple,
                   bool flipX = false);
    // Draws a recording in the present frame, with the present tint and clip.
    void Add(const Recording& recording);

private:
    friend class Recording;
    friend class GraphicsDevice;
    friend class RenderPass;
    friend class MeshRenderer;

    // Triangles that go to the device in one call, or something that stands in their place.
    struct Batch {
        const engine::Material* Material;
        const engine::Texture* Texture;
        uint32_t FirstIndex, IndexCount;
        int Clip;         // in _clips; -1: none
        int Insert = -1;  // in _inserts
    };
    struct Clip {
        Rect Area;
        float Depth;
    };
    // A mesh part or a recording, which have buffers of their own.
    struct Insert {
        Matrix Frame{1};
        Color Tint;
        const engine::Mesh* Mesh = nullptr;
        int Part = 0;
        const engine::Recording* Recording = nullptr;
    };
    // Some of the squares that the plane is divided into. The plane is wound up, so that squares far
    // apart count as one; those that count as two are two.
    struct Patch {
        static constexpr int Side = 16;  // units
        int FirstRow, Rows;
        uint64_t Columns;
    };
    struct Covered {
        std::array<uint64_t, 32> Rows{};
        bool Touches(const Patch& patch) const;
        void Add(const Patch& patch);
    };
    // The last batches, which more triangles can join.
    struct OpenBatch {
        size_t Number;
        Covered Area;
    };
    static constexpr size_t MostOpen = 8;
    // Indices in their order of adding, for one batch.
    struct Run {
        size_t Batch;
        uint32_t First, Count;
    };
    struct Room {
        Vertex* Corners;
        uint32_t* Indices;
        uint32_t FirstCorner, FirstIndex;
    };

    void Clear(Vector3 origin, bool isFlat = true);
    Room MakeRoom(size_t corners, size_t indices);
    Room MakeQuads(size_t count);  // with their indices
    void Use(const Room& room);    // once it is filled
    Patch PatchOf(const Vertex* corner, const Vertex* end) const;
    size_t BatchFor(const Patch& patch);
    Batch& StartBatch(const Patch& patch);
    void CloseBatches() { _openCount = 0; }
    void Arrange();  // indices by batches; when all is added
    void Copy(std::span<const Vertex> corners, Vertex* to);
    void AddQuad(Vector2 from, Vector2 to, Vector2 textureFrom, Vector2 textureTo, PackedColor color);
    void AddInsert(Insert insert);
    void AddMesh(const Mesh& mesh, int part);
    Vector3 Placed(Vector2 point) const { return _corner + _right * point.x + _up * point.y; }
    PackedColor Shade(Color color) const { return color * _tint * _materialColor; }
    void Hold(const std::shared_ptr<Asset>& asset);

    // Kept at their largest size; the counts tell what is in use.
    std::vector<Vertex> _corners;
    std::vector<uint32_t> _indices;
    size_t _cornerCount = 0, _indexCount = 0;
    std::vector<Batch> _batches;
    std::vector<Run> _runs;
    std::vector<uint32_t> _arranged;
    std::array<OpenBatch, MostOpen> _open;
    size_t _newestOpen = 0, _openCount = 0;
    bool _isFlat = true;  // all lies in one plane before the viewer
    std::vector<Clip> _clips;
    std::vector<int> _openClips;
    std::vector<Insert> _inserts;

    // Positions are kept relative to the origin, so that they are exact far from the world's.
    Vector3 _origin{0, 0, 0};
    Vector3 _corner{0, 0, 0}, _right{1, 0, 0}, _up{0, 1, 0}, _back{0, 0, 1};  // the present frame
    Color _tint = White, _materialColor = White;
    const engine::Material* _material = nullptr;
    const engine::Texture* _texture = nullptr;
    std::vector<std::shared_ptr<Asset>>* _held = nullptr;  // a recording keeps its assets alive
};

// Triangles that stay on the graphics device: recorded when something changed, drawn in every frame.
class Recording {
public:
    Recording();
    ~Recording();
    Recording(const Recording&) = delete;
    Recording& operator=(const Recording&) = delete;

    // Forgets the old content; what is added to the list becomes the new one. Frames are relative to
    // the frame in which the recording is drawn.
    DrawList& Start();
    bool IsEmpty() const { return _list._batches.empty(); }

private:
    friend class DrawList;
    friend class GraphicsDevice;
    mutable DrawList _list;
    std::vector<std::shared_ptr<Asset>> _assets;
    struct Buffers;
    mutable std::unique_ptr<Buffers> _buffers;
    uint32_t _version = 0;
};

}  // namespace engine
