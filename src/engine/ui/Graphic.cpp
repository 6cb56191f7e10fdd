/*
 * Keeps the colour and tint of an interface element and turns pictures into rectangles, sprites or
 * partly filled shapes. An enabled graphic enters itself in its object's rectangle, which has one
 * place for it. Setters mark the element as changed, and those that can alter the preferred size
 * also tell the layout; Draw later adds the geometry to the list it is given. Partial fills are
 * built in the unit square and then stretched over the place and the sprite's area alike.
 */
#include "engine/ui/Graphic.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/DrawList.h"

ENUMERATION(engine::ImageType, Simple, Sliced, Tiled, Filled)
ENUMERATION(engine::FillMethod, Horizontal, Vertical, Radial90, Radial180, Radial360)
COMPONENT(engine::Graphic, engine::Component, (_color, Key("Color")), (Alpha, Ignored), SetAlpha, ReceivesPointer,
          Material)
COMPONENT(engine::Image, engine::Graphic, Sprite, SetSprite, Type, SetType, Fill, SetFill, FillOrigin, SetFillOrigin,
          FillClockwise, SetFillClockwise, FillAmount, SetFillAmount, KeepsAspect, SetKeepsAspect, SetNativeSize)

namespace engine {

// ---- all elements -------------------------------------------------------------------------------------------

void Graphic::OnEnabled() {
    auto& parts = Rectangle()._parts;
    if (parts.Graphic && parts.Graphic != this)
        Log::Warning("{}: one object shows one element; {} is not drawn", Node().Name(), parts.Graphic->Class().Name);
    parts.Graphic = this;
    Changed();
    Rectangle().TellCanvas();
}

void Graphic::OnDisabled() {
    engine::Rectangle* rectangle = Node().Rectangle();
    // The place may already belong to a graphic enabled later, which must stay entered.
    if (!rectangle || rectangle->_parts.Graphic != this) return;
    rectangle->_parts.Graphic = nullptr;
    rectangle->TellCanvas();
    rectangle->TellLayout();
}

void Graphic::Changed() {
    _changed = true;
    if (IsOn()) Rectangle().TellLayout();
}

void Graphic::SetColor(Color color) {
    if (_color == color) return;
    _color = color;
    Recolored();
}

// Worked out anew at each call, so a fade needs no update per frame. A fade of 2 seconds from 1 to
// 0 gives 0.75 after half a second; without a duration or past the end the target is returned
// exactly.
Color Graphic::Tint() const {
    if (_fadeSeconds <= 0) return _tintTo;
    float share = float((Time::RealNow() - _fadeStart) / _fadeSeconds);
    if (share >= 1) return _tintTo;
    auto blend = [&](float from, float to) { return from + (to - from) * share; };
    return {blend(_tintFrom.R, _tintTo.R), blend(_tintFrom.G, _tintTo.G), blend(_tintFrom.B, _tintTo.B),
            blend(_tintFrom.A, _tintTo.A)};
}

void Graphic::FadeTint(Color to, float seconds) {
    // Read before the fields are overwritten, since Tint is computed from them: a new fade starts
    // at the colour reached so far, without a jump.
    Color now = Tint();
    if (to == now) seconds = 0;
    _tintFrom = now;
    _tintTo = to;
    _fadeStart = Time::RealNow();
    _fadeSeconds = seconds;
}

// ---- pictures -------------------------------------------------------------------------------------------------

template <class T>
void Image::Write(T& value, T to) {
    // For values that PreferredSize does not use: they need a new drawing, but no new layout.
    if (value == to) return;
    value = std::move(to);
    Recolored();
}

void Image::SetSprite(std::shared_ptr<engine::Sprite> sprite) {
    if (_sprite == sprite) return;
    _sprite = std::move(sprite);
    Changed();
}
void Image::ShowInstead(std::shared_ptr<engine::Sprite> sprite) {
    if (_instead == sprite) return;
    _instead = std::move(sprite);
    Recolored();
}
void Image::SetType(ImageType type) {
    if (_type == type) return;
    _type = type;
    Changed();
}
void Image::SetFill(FillMethod method) { Write(_fill, method); }
void Image::SetFillOrigin(int origin) { Write(_fillOrigin, origin); }
void Image::SetFillClockwise(bool clockwise) { Write(_fillClockwise, clockwise); }
// The comparison also turns NaN into 0; as NaN differs from itself, it would mark the image as
// changed at each call.
void Image::SetFillAmount(float amount) { Write(_fillAmount, amount > 0 ? std::min(amount, 1.f) : 0.f); }
void Image::SetKeepsAspect(bool keeps) { Write(_keepsAspect, keeps); }

void Image::SetNativeSize() {
    if (_sprite) Rectangle().SetSize(_sprite->Size);
}

Vector2 Image::PreferredSize() const {
    if (!_sprite) return {0, 0};
    if (_type == ImageType::Simple || _type == ImageType::Filled) return _sprite->Size;
    // A sliced or tiled picture asks only for room for its borders: 4 and 6 across give a width of
    // 10.
    return {_sprite->Borders.x + _sprite->Borders.z, _sprite->Borders.y + _sprite->Borders.w};
}

Rect Image::Place() const {
    Rect place = Rectangle().Local();
    const engine::Sprite* sprite = Shown();
    bool canKeep = _type == ImageType::Simple || _type == ImageType::Filled;
    if (!_keepsAspect || !canKeep || !sprite || sprite->Size.x <= 0 || sprite->Size.y <= 0) return place;
    // The smaller ratio fits both ways, and the pivot shares out the room left over. A 50 by 50
    // sprite in a place of 200 by 100 is scaled by 2; with a pivot of 0.5, 50 units stay free on
    // each side.
    float scale = std::min(place.Size.x / sprite->Size.x, place.Size.y / sprite->Size.y);
    Vector2 size = sprite->Size * scale;
    return {place.Min + (place.Size - size) * Rectangle().Pivot(), size};
}

void Image::Draw(DrawList& list) {
    Rect place = Place();
    if (place.Size.x <= 0 || place.Size.y <= 0 || GetColor().A <= 0) return;
    if (_type == ImageType::Filled && _fillAmount < 1) return DrawFilled(list, place);
    if (!Shown()) return list.AddRectangle(place, GetColor());
    DrawMode mode = _type == ImageType::Sliced  ? DrawMode::Sliced
                    : _type == ImageType::Tiled ? DrawMode::Tiled
                                                : DrawMode::Simple;
    list.AddSprite(*Shown(), place, GetColor(), mode);
}

namespace {

// Pieces of the unit square that are filled one after the other, as corners in order around them.
class Filling {
public:
    // Four quarters of four corners each, the most that one fill with an amount up to 1 needs; Add
    // counts on it.
    static constexpr size_t MostCorners = 16;
    std::span<const Vector2> Corners() const { return {_corners.data(), _count}; }  // four for each piece

    void Line(int axis, bool fromTheEnd, float amount) {
        Vector2 min(0, 0), max(1, 1);
        if (fromTheEnd)
            min[axis] = 1 - amount;
        else
            max[axis] = amount;
        Add(min, {min.x, max.y}, max, {max.x, min.y});
    }
    // Quarter turns about a point, from one direction to the next.
    void Turn(Vector2 center, int direction, bool clockwise, int quarters, float amount) {
        // The last quarter may be partial: 0.6 of four quarters is 2.4, drawn as 1, 1 and 0.4.
        // Three steps on equal one step back, as Direction takes the number modulo 4.
        float rest = amount * float(quarters);
        int step = clockwise ? 3 : 1;
        for (; rest > 0; rest -= 1, direction += step)
            Quarter(center, Side(center, direction), Side(center, direction + step), std::min(rest, 1.f));
    }
    // From below counter-clockwise.
    static Vector2 Direction(int number) {
        constexpr Vector2 Directions[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
        return Directions[number & 3];
    }

private:
    // The way from the centre to the square's border.
    static Vector2 Side(Vector2 center, int direction) {
        Vector2 way = Direction(direction);
        return way * (way.x + way.y > 0 ? Vector2(1, 1) - center : center);
    }
    void Quarter(Vector2 center, Vector2 from, Vector2 to, float share) {
        // The moving edge meets the border at the tangent of its angle. Up to half a quarter, a
        // triangle with the centre given twice is enough. Later the square's corner is passed and
        // the point lies on the other side: a share of 0.75 has a slope of about 2.41 and leaves
        // 0.41 of from. At 1 the tangent has no usable value, so the end is given outright.
        float slope = std::tan(share * Pi / 2);
        if (share <= 0.5f)
            Add(center, center + from, center + from + to * slope, center);
        else
            Add(center, center + from, center + from + to, share < 1 ? center + to + from / slope : center + to);
    }
    void Add(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
        for (Vector2 corner : {a, b, c, d}) _corners[_count++] = corner;
    }

    std::array<Vector2, MostCorners> _corners;
    size_t _count = 0;
};

}  // namespace

void Image::DrawFilled(DrawList& list, Rect place) const {
    if (_fillAmount <= 0) return;
    Filling filling;
    const Vector2 middle(0.5f, 0.5f);
    switch (_fill) {
        case FillMethod::Horizontal: filling.Line(0, _fillOrigin == 1, _fillAmount); break;
        case FillMethod::Vertical: filling.Line(1, _fillOrigin == 1, _fillAmount); break;
        case FillMethod::Radial90: {
            // The corner lies between two neighbouring directions: origin 0 joins below and left
            // into (0, 0). Counter-clockwise the fill starts at the right and ends above,
            // clockwise the reverse.
            Vector2 corner = middle + (Filling::Direction(_fillOrigin) + Filling::Direction(_fillOrigin + 3)) * 0.5f;
            filling.Turn(corner, _fillOrigin + (_fillClockwise ? 2 : 1), _fillClockwise, 1, _fillAmount);
            break;
        }
        case FillMethod::Radial180: {
            Vector2 edge = middle + Filling::Direction(_fillOrigin) * 0.5f;
            filling.Turn(edge, _fillOrigin + (_fillClockwise ? 3 : 1), _fillClockwise, 2, _fillAmount);
            break;
        }
        case FillMethod::Radial360: filling.Turn(middle, _fillOrigin, _fillClockwise, 4, _fillAmount); break;
    }
    const engine::Sprite* sprite = Shown();
    const Rect area = sprite ? sprite->Area : Rect{{0, 0}, {1, 1}};
    std::array<Vertex, Filling::MostCorners> corners;
    size_t count = 0;
    // The same share places a corner and picks its point in the texture, so the picture is
    // uncovered bit by bit and not squeezed.
    for (Vector2 share : filling.Corners())
        corners[count++] = {Vector3(place.Min + place.Size * share, 0), area.Min + area.Size * share, GetColor()};
    list.SetTexture(sprite ? sprite->Texture : nullptr);
    list.AddQuads({corners.data(), count});
}

}  // namespace engine
