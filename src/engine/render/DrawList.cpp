/*
 * Collects triangles in drawing order and gathers them into few batches without changing the
 * picture. Frame, material, texture, tint and clip are state that applies to whatever is added
 * next. Each addition reserves room, fills the corners and then calls Use, which finds a batch and
 * notes a run of indices. Once all is added, Arrange puts the indices of each batch side by side.
 * Clear has to come before a new filling.
 */
#include "engine/render/DrawList.h"

#include <bit>

#include "engine/render/GraphicsDevice.h"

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
        // Pieces without length are dropped, so borders of zero cost no quads.
        if (to > from) Items.push_back({from, to, textureFrom, textureTo});
    }
    // `size`: of the sprite along this axis; `area`: its part of the texture.
    void Fill(float from, float length, float size, float lower, float upper, float areaFrom, float areaSize,
              DrawMode mode, bool wraps) {
        Items.clear();
        float perUnit = size > 0 ? areaSize / size : 0;
        float areaTo = areaFrom + areaSize, to = from + length;
        if (mode == DrawMode::Simple || size <= 0) return Add(from, to, areaFrom, areaTo);

        // With borders of 10 and 30 on a length of 20, shrink is 0.5: they take 5 and 15, still
        // show their full texture parts, and leave no middle.
        float shrink = lower + upper > length ? length / (lower + upper) : 1;  // borders that do not fit
        float middleFrom = from + lower * shrink, middleTo = to - upper * shrink;
        float textureFrom = areaFrom + lower * perUnit, textureTo = areaTo - upper * perUnit;
        float step = size - lower - upper;
        Add(from, middleFrom, areaFrom, textureFrom);
        // A step of zero or less must not reach the loop below, which would not advance.
        if (mode == DrawMode::Sliced || step <= 0 || middleTo - middleFrom > step * Most) {
            Add(middleFrom, middleTo, textureFrom, textureTo);
        } else if (wraps && areaSize == 1 && step == size) {
            // Without borders and with the whole texture in use, the device can repeat it in a
            // single quad: length 250 at size 100 runs from 0 to 2.5.
            Add(middleFrom, middleTo, 0, length / size);
        } else {
            // Starts are multiplied, not summed, so rounding errors do not pile up. The last piece
            // is cut in place and texture alike: for a step of 100 and a middle of 250, the third
            // is 50 long and shows half.
            for (int i = 0; middleFrom + float(i) * step < middleTo; ++i) {
                float start = middleFrom + float(i) * step, end = std::min(start + step, middleTo);
                Add(start, end, textureFrom, textureFrom + (end - start) * perUnit);
            }
        }
        Add(middleTo, to, textureTo, areaTo);
    }
};

}  // namespace

// Arrays keep their size and only the counts go back. Open batches must be closed too, as their
// numbers point into the emptied list. The frame comes last because it is taken relative to the
// new origin.
void DrawList::Clear(Vector3 origin, bool isFlat) {
    _cornerCount = _indexCount = 0;
    _batches.clear();
    _runs.clear();
    CloseBatches();
    _isFlat = isFlat;
    _clips.clear();
    _openClips.clear();
    _inserts.clear();
    _origin = origin;
    _tint = _materialColor = White;
    _material = nullptr;
    _texture = nullptr;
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
    // Only the last entry is compared. That catches the usual repeats cheaply, and a double entry
    // merely holds the asset twice.
    if (asset && (_held->empty() || _held->back() != asset)) _held->push_back(asset);
}

// Material and texture are kept as bare pointers. Outside a recording, nothing here keeps them
// alive until the picture is drawn.
void DrawList::SetMaterial(const std::shared_ptr<Material>& material) {
    if (_held) Hold(material);
    _material = material.get();
    _texture = nullptr;
    _materialColor = White;
    // Plain materials differ in colour only, so their triangles can be drawn together. A recording
    // keeps the material, whose colour may change later.
    if (!_material || _held || !_material->IsPlain()) return;
    // The colour moves into the corners and the material becomes none, so two plain materials with
    // the same texture match in BatchFor.
    _materialColor = _material->MainColor();
    _texture = _material->MainTexture().get();
    _material = nullptr;
}

void DrawList::SetTexture(const std::shared_ptr<Texture>& texture) {
    if (_held) Hold(texture);
    _texture = texture.get();
}

void DrawList::PushClip(Rect area) {
    // All four corners are needed since the frame may be turned; the clip is the upright box
    // around them.
    Vector3 a = Placed(area.Min), b = Placed(area.Max());
    Vector3 c = Placed({area.Min.x, area.Max().y}), d = Placed({area.Max().x, area.Min.y});
    Vector2 low = glm::min(glm::min(Vector2(a), Vector2(b)), glm::min(Vector2(c), Vector2(d)));
    Vector2 high = glm::max(glm::max(Vector2(a), Vector2(b)), glm::max(Vector2(c), Vector2(d)));
    if (!_openClips.empty()) {
        const Rect& outer = _clips[size_t(_openClips.back())].Area;
        low = glm::max(low, outer.Min);
        high = glm::min(high, outer.Max());
    }
    // Clips that do not meet give an empty area, not a negative one.
    Rect inner{low, glm::max(high - low, Vector2(0, 0))};
    // An equal clip is used again, because batches are matched by its number.
    if (_clips.empty() || _clips.back().Area != inner || _clips.back().Depth != a.z) _clips.push_back({inner, a.z});
    _openClips.push_back(int(_clips.size()) - 1);
}

// Needs a PushClip that is still open.
void DrawList::PopClip() { _openClips.pop_back(); }

// ---- triangles ------------------------------------------------------------------------------------

DrawList::Room DrawList::MakeRoom(size_t corners, size_t indices) {
    if (_cornerCount + corners > _corners.size())
        _corners.resize(std::max(_corners.size() * 2, _cornerCount + corners));
    if (_indexCount + indices > _indices.size()) {
        _indices.resize(std::max(_indices.size() * 2, _indexCount + indices));
        // Arrange copies into this array and swaps the two, so they must be equally long.
        _arranged.resize(_indices.size());
    }
    // These pointers hold only until the next MakeRoom, which may move the arrays.
    Room room{&_corners[_cornerCount], &_indices[_indexCount], uint32_t(_cornerCount), uint32_t(_indexCount)};
    _cornerCount += corners;
    _indexCount += indices;
    return room;
}

DrawList::Room DrawList::MakeQuads(size_t count) {
    Room room = MakeRoom(count * 4, count * 6);
    uint32_t* index = room.Indices;
    // Two triangles share the diagonal from the first to the third corner: a quad starting at
    // corner 4 gets 4 5 6 and 4 6 7.
    for (uint32_t corner = room.FirstCorner; corner < room.FirstCorner + count * 4; corner += 4)
        for (uint32_t step : {0u, 1u, 2u, 0u, 2u, 3u}) *index++ = corner + step;
    return room;
}

void DrawList::Use(const Room& room) {
    // The covered area is read from the corners, so they must be filled by now. All corners from
    // the room to the end count as its own, so no other room may be made in between.
    size_t batch = BatchFor(PatchOf(room.Corners, &_corners[0] + _cornerCount));
    uint32_t count = uint32_t(_indexCount) - room.FirstIndex;
    _batches[batch].IndexCount += count;
    // Rooms follow one another without gaps, so a run of the same batch can simply grow.
    if (!_runs.empty() && _runs.back().Batch == batch)
        _runs.back().Count += count;
    else
        _runs.push_back({batch, room.FirstIndex, count});
}

void DrawList::Copy(std::span<const Vertex> corners, Vertex* to) {
    // Tint and material colour are merged once; if both are white, the product per corner is
    // saved.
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
    std::transform(triangles.begin(), triangles.end(), room.Indices,
                   [&](uint32_t corner) { return room.FirstCorner + corner; });
    Use(room);
}

void DrawList::AddQuads(std::span<const Vertex> corners) {
    // Corners left over are ignored: 10 make two quads.
    if (corners.size() < 4) return;
    Room room = MakeQuads(corners.size() / 4);
    Copy(corners.first(corners.size() / 4 * 4), room.Corners);
    Use(room);
}

// The colour must be shaded already. If `to` lies left of `from`, the quad is mirrored.
void DrawList::AddQuad(Vector2 from, Vector2 to, Vector2 textureFrom, Vector2 textureTo, PackedColor color) {
    Room room = MakeQuads(1);
    Vertex* corner = room.Corners;
    Vector3 low = Placed(from), across = _right * (to.x - from.x), upwards = _up * (to.y - from.y);
    corner[0] = {low, textureFrom, color};
    corner[1] = {low + upwards, {textureFrom.x, textureTo.y}, color};
    corner[2] = {low + upwards + across, textureTo, color};
    corner[3] = {low + across, {textureTo.x, textureFrom.y}, color};
    Use(room);
}

void DrawList::AddRectangle(Rect place, Color color) { AddQuad(place.Min, place.Max(), {0, 0}, {1, 1}, Shade(color)); }

void DrawList::AddSprite(const Sprite& sprite, Rect place, Color color, DrawMode mode, bool flipX) {
    SetTexture(sprite.Texture);
    PackedColor shade = Shade(color);
    Vector2 end = place.Max();
    // Mirrored sprites start at the right edge and run left: for a place from 10 to 30, a column
    // from 0 to 5 lands between 30 and 25.
    if (flipX) std::swap(place.Min.x, end.x);
    if (mode == DrawMode::Simple) return AddQuad(place.Min, end, sprite.Area.Min, sprite.Area.Max(), shade);

    static Spans columns, rows;  // kept for their room
    const Texture* texture = sprite.Texture.get();
    const Vector4& borders = sprite.Borders;  // left, bottom, right, top
    columns.Fill(0, place.Size.x, sprite.Size.x, borders.x, borders.z, sprite.Area.Min.x, sprite.Area.Size.x, mode,
                 texture && texture->WrapX() == Wrap::Repeat);
    rows.Fill(0, place.Size.y, sprite.Size.y, borders.y, borders.w, sprite.Area.Min.y, sprite.Area.Size.y, mode,
              texture && texture->WrapY() == Wrap::Repeat);
    Vector2 way(flipX ? -1 : 1, 1);
    for (const Span& row : rows.Items)
        for (const Span& column : columns.Items)
            AddQuad(place.Min + way * Vector2(column.From, row.From), place.Min + way * Vector2(column.To, row.To),
                    {column.TextureFrom, row.TextureFrom}, {column.TextureTo, row.TextureTo}, shade);
}

void DrawList::AddInsert(Insert insert) {
    insert.Frame = Matrix(Vector4(_right, 0), Vector4(_up, 0), Vector4(_back, 0), Vector4(_corner, 1));
    insert.Tint = _tint * _materialColor;
    // The number is taken before the insert is appended, so it is the index the insert will get.
    // The batch itself holds no indices.
    StartBatch({}).Insert = int(_inserts.size());
    _inserts.push_back(insert);
    CloseBatches();  // how far it reaches is not known
}

void DrawList::Add(const Recording& recording) {
    // The list keeps only the address, so the recording must outlive the drawing. An empty one
    // adds nothing and leaves the open batches open.
    if (!recording.IsEmpty()) AddInsert({.Recording = &recording});
}

void DrawList::AddMesh(const Mesh& mesh, int part) { AddInsert({.Mesh = &mesh, .Part = part}); }

// ---- fewer calls to the device ---------------------------------------------------------------------

bool DrawList::Covered::Touches(const Patch& patch) const {
    // Places 512 units apart in height share a row, so a yes may be needless and costs one more
    // batch. A no can be relied on.
    for (int row = 0; row < patch.Rows; ++row)
        if (Rows[size_t(patch.FirstRow + row) % Rows.size()] & patch.Columns) return true;
    return false;
}

void DrawList::Covered::Add(const Patch& patch) {
    for (int row = 0; row < patch.Rows; ++row) Rows[size_t(patch.FirstRow + row) % Rows.size()] |= patch.Columns;
}

DrawList::Patch DrawList::PatchOf(const Vertex* corner, const Vertex* end) const {
    constexpr int AllRows = int(std::tuple_size_v<decltype(Covered::Rows)>), AllColumns = 64;
    const Patch everywhere{0, AllRows, ~0ull};
    if (!_isFlat) return everywhere;
    Vector2 low(corner->Position), high = low;
    for (; ++corner < end;)
        low = glm::min(low, Vector2(corner->Position)), high = glm::max(high, Vector2(corner->Position));
    low = glm::floor(low / float(Patch::Side));
    high = glm::floor(high / float(Patch::Side));
    Vector2 size = high - low + 1.f;
    // Fewer than 64 columns keep the shift below defined, and the limit on `low` keeps the
    // conversion to int in range. Written as a negation, it also sends a size that is not a number
    // to `everywhere`.
    if (!(size.x < AllColumns && size.y < AllRows && glm::max(std::abs(low.x), std::abs(low.y)) < 1e6f))
        return everywhere;
    // From x = -20 to 5 the squares are -2 to 0: three columns starting at -2 & 63 = 62, so bits
    // 62, 63 and 0 are set.
    int column = int(low.x) & (AllColumns - 1), row = int(low.y) & (AllRows - 1);
    return {row, int(size.y), std::rotl((1ull << int(size.x)) - 1, column)};
}

// An earlier batch, when nothing that came after it lies there; else a new one.
size_t DrawList::BatchFor(const Patch& patch) {
    int clip = _openClips.empty() ? -1 : _openClips.back();
    // Searches from the newest batch backwards. Sprites, then text, then sprites elsewhere make
    // two batches; if the last sprites lie over the text, they need a third.
    for (size_t back = 0; back < _openCount; ++back) {
        OpenBatch& open = _open[(_newestOpen - back) % MostOpen];
        const Batch& batch = _batches[open.Number];
        // Tested before the overlap, since triangles within one batch keep their order and may
        // cover each other.
        if (batch.Texture == _texture && batch.Material == _material && batch.Clip == clip) {
            open.Area.Add(patch);
            return open.Number;
        }
        // Joining anything older would draw these triangles beneath what they should cover.
        if (open.Area.Touches(patch)) break;
    }
    StartBatch(patch);
    return _batches.size() - 1;
}

DrawList::Batch& DrawList::StartBatch(const Patch& patch) {
    // The slots form a ring, so a ninth open batch takes the place of the oldest, which nothing
    // can join any more.
    OpenBatch& open = _open[++_newestOpen % MostOpen];
    open = {_batches.size(), {}};
    open.Area.Add(patch);
    _openCount = std::min(_openCount + 1, MostOpen);
    _batches.push_back({_material, _texture, 0, 0, _openClips.empty() ? -1 : _openClips.back()});
    return _batches.back();
}

// First each batch gets its start from the counts, then the runs are copied there in order. Runs
// of 6 for batches 0, 1, 0 give starts 0 and 12, and the runs land at 0, 12 and 6. Call it once
// for each filling: after the swap, the runs no longer describe the indices.
void DrawList::Arrange() {
    uint32_t first = 0;
    for (Batch& batch : _batches) {
        batch.FirstIndex = first;
        first += std::exchange(batch.IndexCount, 0u);  // counted again below
    }
    for (const Run& run : _runs) {
        Batch& batch = _batches[run.Batch];
        std::copy_n(&_indices[run.First], run.Count, &_arranged[batch.FirstIndex + batch.IndexCount]);
        batch.IndexCount += run.Count;
    }
    _indices.swap(_arranged);
}

// ---- recordings ------------------------------------------------------------------------------------

Recording::Recording() : _buffers(std::make_unique<Buffers>()) {
    // The same triangles make more or fewer batches as they move.
    constexpr size_t UsualBatches = 64;
    _list._batches.reserve(UsualBatches);
}
Recording::~Recording() = default;

DrawList& Recording::Start() {
    _assets.clear();
    _list.Clear({0, 0, 0});
    // From here on, the list holds each material and texture it is given and leaves plain
    // materials unmerged.
    _list._held = &_assets;
    ++_version;
    return _list;
}

}  // namespace engine
