#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Asset.h"
#include "engine/core/Math.h"

// What renderers hold. Sizes are logical: units, never pixels of the finer picture.
namespace engine {

enum class Wrap { Clamp, Repeat };

class Texture : public Asset {
public:
    ~Texture() override;
    // From pixels with four bytes each, top row first; `size` is the logical size.
    static std::shared_ptr<Texture> Create(int pixelWidth, int pixelHeight, const uint8_t* rgba, Vector2 size);
    // One byte for each pixel, red in shaders, zero at first; parts are written later. For letters.
    static std::shared_ptr<Texture> CreateBytes(int pixelWidth, int pixelHeight);
    void WriteBytes(int x, int y, int width, int height, const uint8_t* bytes);

    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    Vector2 Size() const { return _size; }
    Vector2 PixelSize() const { return _pixels; }
    Wrap WrapX() const { return _wrapX; }
    Wrap WrapY() const { return _wrapY; }
    void SetWrap(Wrap x, Wrap y);
    bool IsSmooth() const { return _smooth; }
    void SetSmooth(bool smooth);

private:
    friend class Device;
    Vector2 _size{0, 0}, _pixels{0, 0};
    Wrap _wrapX = Wrap::Clamp, _wrapY = Wrap::Clamp;
    bool _smooth = true;
    uint32_t _handle = 0;
};

// How a sprite fills a size of its own: stretched; with borders that keep theirs; with a repeated middle.
enum class DrawMode { Simple, Sliced, Tiled };

// A part of a texture with a pivot and borders for slicing.
class Sprite : public Asset {
public:
    // Over the whole texture, pivot in the middle. One per texture.
    static std::shared_ptr<Sprite> Of(const std::shared_ptr<engine::Texture>& texture);

    std::shared_ptr<engine::Texture> Texture;
    Rect Area{{0, 0}, {1, 1}};     // in the texture, as shares; y upwards
    Vector2 Size{0, 0};
    Vector2 Pivot{0.5f, 0.5f};     // as shares of the size
    Vector4 Borders{0, 0, 0, 0};   // left, bottom, right, top

    float Width() const { return Size.x; }
    float Height() const { return Size.y; }
};

class SpriteAtlas : public Asset {
public:
    std::shared_ptr<Sprite> Find(std::string_view name) const;
    std::map<std::string, std::shared_ptr<Sprite>, std::less<>> Sprites;
};

// A program of the graphics device with named properties.
class Shader : public Asset {
public:
    ~Shader() override;
    static std::shared_ptr<Shader> Find(std::string_view name);  // missing: loud pink, logged once

private:
    friend class Device;
    struct Program;
    std::unique_ptr<Program> _program;
    Shader();
};

// A shader with values. Values of unknown names are kept for a later shader.
class Material : public Asset {
public:
    explicit Material(std::shared_ptr<engine::Shader> shader);
    static std::shared_ptr<Material> Create(std::string_view shader);
    std::shared_ptr<Material> Copy() const;

    const std::shared_ptr<engine::Shader>& Shader() const { return _shader; }
    void SetShader(std::shared_ptr<engine::Shader> shader);  // keeps all values
    float Float(std::string_view name) const;
    void SetFloat(std::string_view name, float value);
    Color GetColor(std::string_view name) const;
    void SetColor(std::string_view name, Color value);
    Vector4 Vector(std::string_view name) const;
    void SetVector(std::string_view name, Vector4 value);
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;
    void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);

    Color MainColor() const;
    void SetMainColor(Color color);
    std::shared_ptr<Texture> MainTexture() const;
    void SetMainTexture(std::shared_ptr<Texture> texture);
    Vector2 MainTextureOffset() const;
    void SetMainTextureOffset(Vector2 offset);
    Vector2 MainTextureScale() const;
    void SetMainTextureScale(Vector2 scale);

private:
    friend class Device;
    std::shared_ptr<engine::Shader> _shader;
    struct Values;
    std::shared_ptr<Values> _values;
};

// Triangles. All lists can be read and written; call Changed afterwards.
class Mesh : public Asset {
public:
    ~Mesh() override;
    std::vector<Vector3> Vertices;
    std::vector<Vector2> Coordinates;
    std::vector<Color> Colors;                    // empty: white
    std::vector<std::vector<uint32_t>> Triangles{1};  // one list per material
    bool IsDynamic = false;                       // rewritten nearly every frame

    void Changed() { ++_version; }
    void Clear();
    Rect Bounds() const;
    std::shared_ptr<Mesh> Copy() const;

private:
    friend class Device;
    uint32_t _version = 1;
    struct Buffers;
    mutable std::shared_ptr<Buffers> _buffers;
};

// A picture drawn by a camera.
class RenderTarget : public Asset {
public:
    static std::shared_ptr<RenderTarget> Create(int width, int height);
    int Width() const { return _width; }
    int Height() const { return _height; }
    std::vector<uint8_t> ReadRgb() const;  // top row first
    const std::shared_ptr<Texture>& Picture() const { return _picture; }

private:
    friend class Device;
    int _width = 0, _height = 0;
    uint32_t _frame = 0, _depth = 0;
    std::shared_ptr<Texture> _picture;
};

// Living textures, meshes and materials; none may be left over by a level that has gone.
struct AssetCounts { int Textures, Meshes, Materials; };
AssetCounts CountAssets();

bool WritePng(const std::string& file, int width, int height, const std::vector<uint8_t>& rgb);

}  // namespace engine
