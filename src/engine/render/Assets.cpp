#include "engine/render/Assets.h"

#include <fstream>

#include <epoxy/gl.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>

#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Window.h"

namespace engine {

namespace {
// Copies go through the same constructors as all others, so each destructor has its match.
AssetCounts Living;
}

AssetCounts CountAssets() { return Living; }

// ---- textures --------------------------------------------------------------------------------------

Texture::Texture(int pixelWidth, int pixelHeight, int channels, Vector2 size)
    : _size(size),
      _pixelWidth(pixelWidth),
      _pixelHeight(pixelHeight),
      _channels(channels),
      _waiting(size_t(pixelWidth) * size_t(pixelHeight) * size_t(channels)) {
    ++Living.Textures;
}

Texture::~Texture() {
    --Living.Textures;
    // Called while all members still exist, as the device needs the handle in them.
    GraphicsDevice::Release(*this);
}

std::shared_ptr<Texture> Texture::Create(int width, int height, const uint8_t* rgba, Vector2 size) {
    // The constructor is private, which rules out make_shared. The pixels are copied by Write, so
    // the caller may free its own afterwards.
    std::shared_ptr<Texture> texture(new Texture(width, height, 4, size));
    texture->Write(0, 0, width, height, rgba);
    return texture;
}

std::shared_ptr<Texture> Texture::CreateBytes(int width, int height) {
    return std::shared_ptr<Texture>(new Texture(width, height, 1, {width, height}));
}

void Texture::WriteBytes(int x, int y, int width, int height, const uint8_t* bytes) {
    // Write takes as many bytes for each pixel as the texture has channels, and would read four
    // times what the caller passed.
    if (_channels != 1) throw std::logic_error("a texture of colours takes no bytes");
    if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > _pixelWidth || y + height > _pixelHeight)
        throw std::out_of_range("a part outside of the texture");
    Write(x, y, width, height, bytes);
}

void Texture::Write(int x, int y, int width, int height, const uint8_t* pixels) {
    size_t channels = size_t(_channels), row = size_t(width) * channels;
    bool isWaiting = !_waiting.empty();
    std::vector<uint8_t> part;
    if (!isWaiting) part.resize(row * size_t(height));
    for (int line = 0; line < height; ++line) {
        const uint8_t* from = pixels + size_t(line) * row;
        uint8_t* to =
            isWaiting ? &_waiting[(size_t(_pixelHeight - 1 - y - line) * size_t(_pixelWidth) + size_t(x)) * channels]
                      : &part[size_t(height - 1 - line) * row];
        if (channels == 1)
            std::copy(from, from + row, to);
        else
            for (size_t i = 0; i < row; i += 4) {
                // Adding 127 rounds to the nearest: 100 at alpha 130 gives 13127 / 255 = 51, where
                // plain division would give 50.
                for (size_t c = 0; c < 3; ++c) to[i + c] = uint8_t((from[i + c] * from[i + 3] + 127) / 255);
                to[i + 3] = from[i + 3];
            }
    }
    if (!isWaiting) GraphicsDevice::Replace(*this, x, _pixelHeight - y - height, width, height, part.data());
}

void Texture::SetWrap(Wrap x, Wrap y) {
    // Only ever adds the mark, so that setting the same wrap again can't hide a change the device
    // hasn't applied yet.
    _samplingIsOld |= x != _wrapX || y != _wrapY;
    _wrapX = x, _wrapY = y;
}

// ---- sprites ---------------------------------------------------------------------------------------

std::shared_ptr<Sprite> Sprite::Of(const std::shared_ptr<engine::Texture>& texture) {
    if (!texture) return nullptr;
    // The texture holds its sprite weakly because the sprite holds the texture; two strong
    // pointers would keep both for ever. All callers share this sprite, so changing its pivot
    // changes it for each of them.
    std::shared_ptr<Sprite> sprite = texture->_whole.lock();
    if (sprite) return sprite;
    sprite = std::make_shared<Sprite>();
    sprite->SetName(texture->Name());
    sprite->Texture = texture;
    sprite->Size = texture->Size();
    texture->_whole = sprite;
    return sprite;
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view name) const {
    // The map compares without building a string from the view.
    auto found = Sprites.find(name);
    return found == Sprites.end() ? nullptr : found->second;
}

// ---- materials -------------------------------------------------------------------------------------

Material::Material(std::shared_ptr<engine::Shader> shader) : _shader(std::move(shader)) {
    constexpr size_t UsualValues = 6;
    _values.reserve(UsualValues);  // the first effect on a thing in play then asks for no memory
    ++Living.Materials;
}
Material::~Material() { --Living.Materials; }

std::shared_ptr<Material> Material::Create(std::string_view shader) {
    // Shader::Find never returns null, so a material made here has a shader, if only the pink one.
    return std::make_shared<Material>(Shader::Find(shader));
}

std::shared_ptr<Material> Material::Copy() const {
    // Shader and texture are shared, the values are the copy's own. The owner is left at 0: the
    // copy belongs to no renderer until one claims it.
    auto copy = std::make_shared<Material>(_shader);
    copy->SetName(Name());
    copy->_color = _color;
    copy->_texture = _texture;
    copy->_offset = _offset;
    copy->_values = _values;
    return copy;
}

void Material::SetShader(std::shared_ptr<engine::Shader> shader) { _shader = std::move(shader); }

// A plain search, as the lists are short. The pointer holds until Need adds a value, which may
// move the others.
const Material::Value* Material::Find(std::string_view name) const {
    for (const Value& value : _values)
        if (value.Name == name) return &value;
    return nullptr;
}

Material::Value& Material::Need(std::string_view name) {
    // Casting const away is fine here, since this method itself is not const.
    if (const Value* known = Find(name)) return const_cast<Value&>(*known);
    return _values.emplace_back(Value{std::string(name), {}});
}

Vector4 Material::Vector(std::string_view name) const {
    const Value* value = Find(name);
    return value ? value->Number : Vector4(0, 0, 0, 0);
}
void Material::SetVector(std::string_view name, Vector4 value) { Need(name).Number = value; }

// Values don't count, as a shader without its own painting leaves them unused. An offset does,
// because it shifts the texture, and a material without a shader is not plain.
bool Material::IsPlain() const { return _shader && _shader->_isPlain && _offset == Vector2(0, 0); }

// ---- meshes ----------------------------------------------------------------------------------------

Mesh::Mesh() { ++Living.Meshes; }
Mesh::~Mesh() { --Living.Meshes; }

void Mesh::Clear() {
    Vertices.clear();
    Coordinates.clear();
    Colors.clear();
    // One empty list, as in a new mesh, so that the first material still has its list.
    Triangles.assign(1, {});
    Changed();
}

Rect Mesh::Bounds() const {
    // The mesh's version starts at 1 and this one at 0, so the first call always measures. After
    // that, vertices changed without a call of Changed leave the old bounds in place.
    if (_boundsVersion == _version) return _bounds;
    _boundsVersion = _version;
    _bounds = {};
    if (Vertices.empty()) return _bounds;
    // Starts at a vertex and not at zero, which would stretch the bounds to the origin. Corners
    // (5, 2) and (8, 6) give the position (5, 2) and the size (3, 4).
    Vector2 low(Vertices[0]), high = low;
    for (const Vector3& vertex : Vertices) low = glm::min(low, Vector2(vertex)), high = glm::max(high, Vector2(vertex));
    return _bounds = {low, high - low};
}

std::shared_ptr<Mesh> Mesh::Copy() const {
    // The version, the owner and the device's buffers stay behind; the copy gets buffers of its
    // own.
    auto copy = std::make_shared<Mesh>();
    copy->SetName(Name());
    copy->Vertices = Vertices;
    copy->Coordinates = Coordinates;
    copy->Colors = Colors;
    copy->Triangles = Triangles;
    copy->IsDynamic = IsDynamic;
    return copy;
}

// ---- targets ---------------------------------------------------------------------------------------

std::shared_ptr<RenderTarget> RenderTarget::Create(int width, int height) {
    std::shared_ptr<RenderTarget> target(new RenderTarget());
    target->_width = width;
    target->_height = height;
    target->_picture.reset(new Texture(width, height, 4, {width, height}));
    target->_picture->_isTarget = true;
    // The constructor has filled this with zeros. A target gets its pixels by being drawn to, so
    // nothing may wait to be sent over them.
    target->_picture->_waiting = {};
    return target;
}

RenderTarget::~RenderTarget() {
    // Without a frame there is nothing to delete, and without a device no call to OpenGL may be
    // made. The picture is a texture of its own and lives on if others hold it.
    if (!_frame || !GraphicsDevice::IsReady()) return;
    glDeleteFramebuffers(1, &_frame);
}

std::vector<uint8_t> RenderTarget::ReadRgb() const {
    if (!GraphicsDevice::IsReady()) return {};
    // Must come first, as ReadRgb of the device takes no target and reads from the current one.
    GraphicsDevice::DrawTo(this);
    return GraphicsDevice::ReadRgb();
}

// ---- shaders ---------------------------------------------------------------------------------------

Shader::Shader() = default;
// Defined here and not in the header, where Program is only declared and unique_ptr could not
// delete it.
Shader::~Shader() = default;

// A friend of Shader, as its constructor and source are private.
struct ShaderFiles {
    static std::shared_ptr<Asset> Read(const std::string& file, std::string_view path) {
        std::shared_ptr<Shader> shader(new Shader());
        shader->SetName(std::string(path));
        shader->_source = Resources::ReadFile("shaders/" + std::string(path) + ".glsl");
        // Decided by the text alone: the word counts even where it stands in a comment of the
        // shader.
        shader->_isPlain = shader->_source.find("Paint(") == std::string::npos;
        // With the scene or the template, and not in the frame that first draws with it.
        if (!shader->_isPlain && GraphicsDevice::IsReady() && !Window::IsDrawnWhenRead()) shader->Link();
        return shader;
    }
    // Keeps one shader for each unknown name until the program ends, so the error is logged once
    // and not with every material. Its source stays empty, which is drawn pink, and it isn't
    // marked as plain, so the mistake is seen.
    static std::shared_ptr<Shader> Missing(std::string_view name) {
        static std::map<std::string, std::shared_ptr<Shader>, std::less<>> known;
        auto place = known.find(name);
        if (place != known.end()) return place->second;
        Log::Error("There is no shader {}", name);
        std::shared_ptr<Shader> shader(new Shader());
        shader->SetName(std::string(name));
        return known[std::string(name)] = shader;
    }
    inline static const bool IsRegistered = [] {
        Resources::Register(typeid(Shader), {"shaders", {".glsl"}, Read});
        return true;
    }();
};

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
    std::shared_ptr<Shader> shader = Resources::Load<Shader>(name);
    return shader ? shader : ShaderFiles::Missing(name);
}

// ---- pictures to keep ------------------------------------------------------------------------------

bool WritePng(const std::string& file, int width, int height, const std::vector<uint8_t>& rgb) {
    // Three bytes for each pixel, so 2 × 2 needs at least 12. The sizes are widened before they
    // are multiplied, or a large picture could overflow an int. An empty list, as from a target
    // without a device, ends here too.
    if (width <= 0 || height <= 0 || rgb.size() < size_t(width) * size_t(height) * 3) return false;
    std::ofstream stream(file, std::ios::binary);  // the library's own writer does not notice a full disk
    // Captures nothing, as the library wants a plain function; the stream comes back through its
    // first parameter.
    auto write = [](void* to, void* bytes, int count) {
        static_cast<std::ofstream*>(to)->write(static_cast<char*>(bytes), count);
    };
    // The stream remembers any failed write, also that of a file which could not be opened. The
    // flush brings out what is still buffered, so that a full disk shows before success is
    // reported.
    if (stbi_write_png_to_func(write, &stream, width, height, 3, rgb.data(), width * 3) && stream.flush()) return true;
    Log::Error("The picture {} cannot be written", file);
    return false;
}

bool SavePicture(const std::string& file) {
    auto size = glm::ivec2(Window::PixelSize());
    return WritePng(file, size.x, size.y, Window::ReadRgb());
}

}  // namespace engine
