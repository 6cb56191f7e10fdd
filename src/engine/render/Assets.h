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
class Sprite;

class Texture : public Asset {
public:
    ~Texture() override;
    // From pixels with four bytes each, colours not multiplied by alpha, top row first; `size` is the
    // logical size.
    static std::shared_ptr<Texture> Create(int pixelWidth, int pixelHeight, const uint8_t* rgba, Vector2 size);
    // One byte for each pixel, zero at first, in shaders every channel at once. For letters; parts are
    // written later, counted from the upper left corner.
    static std::shared_ptr<Texture> CreateBytes(int pixelWidth, int pixelHeight);
    void WriteBytes(int x, int y, int width, int height, const uint8_t* bytes);

    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    Vector2 Size() const { return _size; }
    Vector2 PixelSize() const { return {_pixelWidth, _pixelHeight}; }
    Wrap WrapX() const { return _wrapX; }
    Wrap WrapY() const { return _wrapY; }
    void SetWrap(Wrap x, Wrap y);

private:
    friend class GraphicsDevice;
    friend class ArtFiles;
    friend class RenderTarget;
    friend class Sprite;
    Texture(int pixelWidth, int pixelHeight, int channels, Vector2 size);
    void Write(int x, int y, int width, int height, const uint8_t* pixels);

    Vector2 _size;
    std::string _file;  // of one that reads its pixels when it needs them; see ArtMemory
    mutable int _pixelWidth, _pixelHeight;
    int _channels;
    Wrap _wrapX = Wrap::Clamp, _wrapY = Wrap::Clamp;
    // Lowest row first, colours multiplied by alpha; goes to the device when it is next drawn.
    mutable std::vector<uint8_t> _waiting;
    mutable uint32_t _handle = 0;
    struct Coming;
    mutable std::shared_ptr<Coming> _coming;  // while a thread beside the frames reads it
    mutable bool _samplingIsOld = true;
    mutable int64_t _lastPicture = -1;  // in which it was drawn
    mutable bool _isLetGo = false;      // its pixels go as soon as it is not drawn any more
    bool _isTarget = false;
    std::weak_ptr<Sprite> _whole;
};

// How a sprite fills a size of its own: stretched; with borders that keep theirs; with a repeated middle.
enum class DrawMode { Simple, Sliced, Tiled };

// A part of a texture with a pivot and borders for slicing.
class Sprite : public Asset {
public:
    // Over the whole texture, pivot in the middle. One per texture.
    static std::shared_ptr<Sprite> Of(const std::shared_ptr<engine::Texture>& texture);

    std::shared_ptr<engine::Texture> Texture;
    Rect Area{{0, 0}, {1, 1}};  // in the texture, as shares; y upwards
    Vector2 Size{0, 0};
    Vector2 Pivot{0.5f, 0.5f};    // as shares of the size
    Vector4 Borders{0, 0, 0, 0};  // left, bottom, right, top

    float Width() const { return Size.x; }
    float Height() const { return Size.y; }
};

class SpriteAtlas : public Asset {
public:
    std::shared_ptr<Sprite> Find(std::string_view name) const;
    std::map<std::string, std::shared_ptr<Sprite>, std::less<>> Sprites;
};

// A program of the graphics device with named properties, from `content/shaders/NAME.glsl`.
class Shader : public Asset {
public:
    ~Shader() override;
    static std::shared_ptr<Shader> Find(std::string_view name);  // missing: loud pink, logged once

private:
    friend class GraphicsDevice;
    friend class Material;
    friend struct ShaderFiles;
    Shader();
    void Link() const;
    mutable std::string _source;  // empty: pink
    bool _isPlain = false;        // draws pictures as they are
    struct Program;
    mutable std::unique_ptr<Program> _program;
};

// A shader with values. Values of unknown names are kept for a later shader.
class Material : public Asset {
public:
    explicit Material(std::shared_ptr<engine::Shader> shader);
    ~Material() override;
    static std::shared_ptr<Material> Create(std::string_view shader);
    std::shared_ptr<Material> Copy() const;

    const std::shared_ptr<engine::Shader>& Shader() const { return _shader; }
    void SetShader(std::shared_ptr<engine::Shader> shader);  // keeps all values
    // A name that was never set reads as 0, clear or none.
    float Float(std::string_view name) const { return Vector(name).x; }
    void SetFloat(std::string_view name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetColor(std::string_view name, Color value) { SetVector(name, {value.R, value.G, value.B, value.A}); }
    Vector4 Vector(std::string_view name) const;
    void SetVector(std::string_view name, Vector4 value);

    Color MainColor() const { return _color; }
    void SetMainColor(Color color) { _color = color; }
    const std::shared_ptr<Texture>& MainTexture() const { return _texture; }
    void SetMainTexture(std::shared_ptr<Texture> texture) { _texture = std::move(texture); }
    Vector2 MainTextureOffset() const { return _offset; }
    void SetMainTextureOffset(Vector2 offset) { _offset = offset; }

private:
    friend class GraphicsDevice;
    friend class DrawList;
    friend class Renderer;
    struct Value {
        std::string Name;
        Vector4 Number{0, 0, 0, 0};
    };
    const Value* Find(std::string_view name) const;
    Value& Need(std::string_view name);
    // Says nothing that the triangles' own colour and texture could not say.
    bool IsPlain() const;

    std::shared_ptr<engine::Shader> _shader;
    Color _color = White;
    std::shared_ptr<Texture> _texture;
    Vector2 _offset{0, 0};
    std::vector<Value> _values;
    uint64_t _owner = 0;  // the renderer that it was copied for
};

// Triangles. All lists can be read and written; call Changed afterwards.
class Mesh : public Asset {
public:
    Mesh();
    ~Mesh() override;
    std::vector<Vector3> Vertices;
    std::vector<Vector2> Coordinates;
    std::vector<Color> Colors;                        // empty: white
    std::vector<std::vector<uint32_t>> Triangles{1};  // one list per material
    bool IsDynamic = false;                           // rewritten nearly every frame

    void Changed() { ++_version; }
    void Clear();
    Rect Bounds() const;
    std::shared_ptr<Mesh> Copy() const;

private:
    friend class GraphicsDevice;
    friend class MeshRenderer;
    uint32_t _version = 1;
    mutable uint32_t _boundsVersion = 0;
    mutable Rect _bounds;
    uint64_t _owner = 0;  // the renderer that it was copied for
    struct Buffers;
    mutable std::unique_ptr<Buffers> _buffers;
};

// A picture drawn by a camera.
class RenderTarget : public Asset {
public:
    ~RenderTarget() override;
    static std::shared_ptr<RenderTarget> Create(int width, int height);
    int Width() const { return _width; }
    int Height() const { return _height; }
    std::vector<uint8_t> ReadRgb() const;  // top row first
    const std::shared_ptr<Texture>& Picture() const { return _picture; }

private:
    friend class GraphicsDevice;
    RenderTarget() = default;
    int _width = 0, _height = 0;
    mutable uint32_t _frame = 0;
    std::shared_ptr<Texture> _picture;
};

// Living textures, meshes and materials; none may be left over by a level that has gone.
struct AssetCounts {
    int Textures = 0, Meshes = 0, Materials = 0;
    bool operator==(const AssetCounts&) const = default;
};
AssetCounts CountAssets();
// How often triangles or pixels were sent to the graphics device; a picture at rest sends none.
int64_t CountUploads();

bool WritePng(const std::string& file, int width, int height, const std::vector<uint8_t>& rgb);
bool SavePicture(const std::string& file);  // what the window shows, as PNG

}  // namespace engine
