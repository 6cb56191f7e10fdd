#include "engine/render/DrawList.h"

#include "engine/render/Device.h"

namespace engine {

namespace {

// One piece of a sprite along one axis: where it stands and what it shows.
struct Span {
    float From, To;
    float TextureFrom, TextureTo;
};

// The pieces of a length: the two borders and, between them, the middle once or again and again.
struct Spans {
    static constexpr int Most = 1000;  // more repeats than this nobody can see
    std::vector<Span> Items;

    void Add(float from, float to, float textureFrom, float textureTo) {
        if (to > from) Items.push_back({from, to, textureFrom, textureTo});
    }
    // `size`: of the sprite along this axis; `area`: its part of the texture.
    void Fill(float from, float length, float size, float lower, float upper, float areaFrom, float areaSize,
              DrawMode mode, bool wraps) {
        Items.clear();
        float perUnit = size > 0 ? areaSize / size : 0;
        float areaTo = areaFrom + areaSize, to = from + length;
        if (mode == DrawMode::Simple || size <= 0) return Add(from, to, areaFrom, areaTo);

        float shrink = lower + upper > length ? length / (lower + upper) : 1;  // borders that do not fit
        float middleFrom = from + lower * shrink, middleTo = to - upper * shrink;
        float textureFrom = areaFrom + lower * perUnit, textureTo = areaTo - upper * perUnit;
        float step = size - lower - upper;
        Add(from, middleFrom, areaFrom, textureFrom);
        if (mode == DrawMode::Sliced || step <= 0 || middleTo - middleFrom > step * Most) {
            Add(middleFrom, middleTo, textureFrom, textureTo);
        } else if (wraps && areaSize == 1 && step == size) {
            Add(middleFrom, middleTo, 0, length / size);
        } else {
            for (int i = 0; middleFrom + float(i) * step < middleTo; ++i) {
                float start = middleFrom + float(i) * step, end = std::min(start + step, middleTo);
                Add(start, end, textureFrom, textureFrom + (end - start) * perUnit);
            }
        }
        Add(middleTo, to, textureTo, areaTo);
    }
};

}  // namespace

void DrawList::Clear(Vector3 origin) {
    _cornerCount = _indexCount = 0;
    _batches.clear();
    _clips.clear();
    _openClips.clear();
    _inserts.clear();
    _origin = origin;
    _tint = _materialColor = White;
    _material = nullptr;
    _texture = nullptr;
    _mask = 0;
    _maskNumber = 0;
    SetFrame(Matrix(1));
}

// ---- how things are drawn ------------------------------------------------------------------------

void DrawList::SetFrame(const Matrix& toWorld) {
    _right = Vector3(toWorld[0]);
    _up = Vector3(toWorld[1]);
    _back = Vector3(toWorld[2]);
    _corner = Vector3(toWorld[3]) - _origin;
}

void DrawList::Hold(const std::shared_ptr<Asset>& asset) {
    if (_held && asset && (_held->empty() || _held->back() != asset)) _held->push_back(asset);
}

void DrawList::SetMaterial(const std::shared_ptr<Material>& material) {
    Hold(material);
    _material = material.get();
    _texture = nullptr;
    _materialColor = White;
    // Plain materials differ in colour only, so their triangles can be drawn together. A recording
    // keeps the material, whose colour may change later.
    if (!_material || _held || !_material->IsPlain()) return;
    _materialColor = _material->MainColor();
    _texture = _material->MainTexture().get();
    _material = nullptr;
}

void DrawList::SetTexture(const std::shared_ptr<Texture>& texture) {
    Hold(texture);
    _texture = texture.get();
}

void DrawList::PushClip(Rect area) {
    Vector3 a = Placed(area.Min), b = Placed(area.Max());
    Vector3 c = Placed({area.Min.x, area.Max().y}), d = Placed({area.Max().x, area.Min.y});
    Vector2 low = glm::min(glm::min(Vector2(a), Vector2(b)), glm::min(Vector2(c), Vector2(d)));
    Vector2 high = glm::max(glm::max(Vector2(a), Vector2(b)), glm::max(Vector2(c), Vector2(d)));
    if (!_openClips.empty()) {
        const Rect& outer = _clips[size_t(_openClips.back())].Area;
        low = glm::max(low, outer.Min);
        high = glm::min(high, outer.Max());
    }
    _clips.push_back({{low, glm::max(high - low, Vector2(0, 0))}, a.z});
    _openClips.push_back(int(_clips.size()) - 1);
}

void DrawList::PopClip() { _openClips.pop_back(); }

// ---- triangles ------------------------------------------------------------------------------------

DrawList::Room DrawList::MakeRoom(size_t corners, size_t indices) {
    int clip = _openClips.empty() ? -1 : _openClips.back();
    Batch* last = _batches.empty() ? nullptr : &_batches.back();
    if (!last || last->Insert >= 0 || last->Texture != _texture || last->Material != _material ||
        last->Clip != clip || last->Mask != _mask) {
        _batches.push_back({_material, _texture, uint32_t(_indexCount), 0, clip, _mask});
        last = &_batches.back();
    }
    last->IndexCount += uint32_t(indices);

    if (_cornerCount + corners > _corners.size()) _corners.resize(std::max(_corners.size() * 2, _cornerCount + corners));
    if (_indexCount + indices > _indices.size()) _indices.resize(std::max(_indices.size() * 2, _indexCount + indices));
    Room room{&_corners[_cornerCount], &_indices[_indexCount], uint32_t(_cornerCount)};
    _cornerCount += corners;
    _indexCount += indices;
    return room;
}

DrawList::Room DrawList::MakeQuads(size_t count) {
    Room room = MakeRoom(count * 4, count * 6);
    uint32_t* index = room.Indices;
    for (uint32_t corner = room.First; corner < room.First + count * 4; corner += 4)
        for (uint32_t step : {0u, 1u, 2u, 0u, 2u, 3u}) *index++ = corner + step;
    return room;
}

void DrawList::Copy(std::span<const Vertex> corners, Vertex* to) {
    PackedColor shade = Shade(White);
    bool isWhite = shade == PackedColor();
    for (const Vertex& corner : corners) {
        to->Position = _corner + _right * corner.Position.x + _up * corner.Position.y + _back * corner.Position.z;
        to->Coordinate = corner.Coordinate;
        to->Color = isWhite ? corner.Color : corner.Color * shade;
        ++to;
    }
}

void DrawList::Add(std::span<const Vertex> corners, std::span<const uint32_t> triangles) {
    if (triangles.empty()) return;
    Room room = MakeRoom(corners.size(), triangles.size());
    Copy(corners, room.Corners);
    for (uint32_t corner : triangles) *room.Indices++ = room.First + corner;
}

void DrawList::AddQuads(std::span<const Vertex> corners) {
    if (corners.size() < 4) return;
    Copy(corners, MakeQuads(corners.size() / 4).Corners);
}

void DrawList::AddQuad(Vector2 from, Vector2 to, Vector2 textureFrom, Vector2 textureTo, PackedColor color) {
    Vertex* corner = MakeQuads(1).Corners;
    Vector3 low = Placed(from), across = _right * (to.x - from.x), upwards = _up * (to.y - from.y);
    corner[0] = {low, textureFrom, color};
    corner[1] = {low + upwards, {textureFrom.x, textureTo.y}, color};
    corner[2] = {low + upwards + across, textureTo, color};
    corner[3] = {low + across, {textureTo.x, textureFrom.y}, color};
}

void DrawList::AddRectangle(Rect place, Color color) {
    AddQuad(place.Min, place.Max(), {0, 0}, {1, 1}, Shade(color));
}

void DrawList::AddSprite(const Sprite& sprite, Rect place, Color color, DrawMode mode, bool flipX, bool flipY) {
    SetTexture(sprite.Texture);
    PackedColor shade = Shade(color);
    Vector2 end = place.Max();
    if (flipX) std::swap(place.Min.x, end.x);
    if (flipY) std::swap(place.Min.y, end.y);
    if (mode == DrawMode::Simple)
        return AddQuad(place.Min, end, sprite.Area.Min, sprite.Area.Max(), shade);

    static Spans columns, rows;  // kept for their room
    const Texture* texture = sprite.Texture.get();
    const Vector4& borders = sprite.Borders;  // left, bottom, right, top
    columns.Fill(0, place.Size.x, sprite.Size.x, borders.x, borders.z, sprite.Area.Min.x, sprite.Area.Size.x, mode,
                 texture && texture->WrapX() == Wrap::Repeat);
    rows.Fill(0, place.Size.y, sprite.Size.y, borders.y, borders.w, sprite.Area.Min.y, sprite.Area.Size.y, mode,
              texture && texture->WrapY() == Wrap::Repeat);
    Vector2 way(flipX ? -1 : 1, flipY ? -1 : 1);
    for (const Span& row : rows.Items)
        for (const Span& column : columns.Items)
            AddQuad(place.Min + way * Vector2(column.From, row.From), place.Min + way * Vector2(column.To, row.To),
                    {column.TextureFrom, row.TextureFrom}, {column.TextureTo, row.TextureTo}, shade);
}

void DrawList::AddInsert(Insert insert) {
    insert.Frame = Matrix(Vector4(_right, 0), Vector4(_up, 0), Vector4(_back, 0), Vector4(_corner, 1));
    insert.Tint = _tint * _materialColor;
    _batches.push_back({_material, _texture, 0, 0, _openClips.empty() ? -1 : _openClips.back(), _mask,
                        int(_inserts.size())});
    _inserts.push_back(insert);
}

void DrawList::Add(const Recording& recording) {
    if (!recording.IsEmpty()) AddInsert({.Recording = &recording});
}

void DrawList::AddMesh(const Mesh& mesh, int part) { AddInsert({.Mesh = &mesh, .Part = part}); }

// ---- recordings ------------------------------------------------------------------------------------

Recording::Recording() = default;
Recording::~Recording() = default;

DrawList& Recording::Start() {
    _assets.clear();
    _list.Clear({0, 0, 0});
    _list._held = &_assets;
    ++_version;
    return _list;
}

}  // namespace engine
