/*
 * Implements the larger helpers for vectors, scene objects, rectangles, lists, texts and curves.
 * The setters for scene objects read the present values into one vector, let SetValues replace the
 * chosen parts and write the result back, so parts not chosen keep their values. Most other
 * functions here work on copies and return the result.
 */
#include "foundation/EngineExtensions.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/data/TextFormat.h"

ENUMERATION(Axes, None, X, Y, XY, Z, XZ, YZ, XYZ, W, XW, YW, XYW, ZW, XZW, YZW, XYZW)
ENUMERATION(Channels, None, R, G, RG, B, RB, GB, RGB, A, RA, GA, RGA, BA, RBA, GBA, RGBA)
ENUMERATION(Axes2D, None, All, X, Y)

// ---- chosen axes and channels ----

Vector2 SetValues(Vector2 vector, Vector2 values, Axes axes) {
    // The borrowed z is dropped again, so Axes::Z changes nothing here.
    return Vector2(SetValues(Vector3(vector, 0), Vector3(values, 0), axes));
}
Vector3 SetValues(Vector3 vector, Vector3 values, Axes axes) {
    if (HasOneFlag(axes, Axes::X)) vector.x = values.x;
    if (HasOneFlag(axes, Axes::Y)) vector.y = values.y;
    if (HasOneFlag(axes, Axes::Z)) vector.z = values.z;
    return vector;
}
Color SetValues(Color color, Color values, Channels channels) {
    if (HasOneFlag(channels, Channels::R)) color.R = values.R;
    if (HasOneFlag(channels, Channels::G)) color.G = values.G;
    if (HasOneFlag(channels, Channels::B)) color.B = values.B;
    if (HasOneFlag(channels, Channels::A)) color.A = values.A;
    return color;
}

void SetPosition(SceneObject& object, Vector3 values, Axes axes) {
    // Depth serves as z, beside the two-dimensional position.
    object.SetPosition(SetValues(Vector3(object.Position(), object.Depth()), values, axes));
}
void SetLocalPosition(SceneObject& object, Vector3 values, Axes axes) {
    object.SetLocalPosition(SetValues(Vector3(object.LocalPosition(), object.LocalDepth()), values, axes));
}
void SetEulerAngles(SceneObject& object, Vector3 values, Axes axes) {
    Vector3 angles = SetValues(Vector3(object.Tilt(), object.Rotation()), values, axes);
    object.SetTilt(Vector2(angles));
    object.SetRotation(angles.z);
}
void SetLocalEulerAngles(SceneObject& object, Vector3 values, Axes axes) {
    // Tilt is read and written just as in SetEulerAngles; only the rotation about z is the local
    // one.
    Vector3 angles = SetValues(Vector3(object.Tilt(), object.LocalRotation()), values, axes);
    object.SetTilt(Vector2(angles));
    object.SetLocalRotation(angles.z);
}
void SetLocalScale(SceneObject& object, Vector3 values, Axes axes) {
    object.SetLocalScale(SetValues(object.LocalScale(), values, axes));
}

// ---- rectangles ----

bool Intersects(const Rect& src, const Rect& other) {
    return src.Max().x >= other.Min.x && src.Min.x <= other.Max().x && src.Max().y >= other.Min.y &&
           src.Min.y <= other.Max().y;
}
bool Contains(const Rect& src, const Rect& other) {
    // Strict on all four sides, so a rectangle does not contain itself.
    return other.Min.x > src.Min.x && other.Max().x < src.Max().x && other.Min.y > src.Min.y &&
           other.Max().y < src.Max().y;
}
// Clamping leaves a point unmoved only when it is already inside or on an edge.
bool Contains(const Rect& src, Vector2 point) { return Clamp(point, src) == point; }
Rect Merge(const Rect& src, const Rect& other) {
    // An empty rectangle still counts with its corner: merging with one at the origin stretches
    // the result to the origin.
    Vector2 min = glm::min(src.Min, other.Min);
    return {min, glm::max(src.Max(), other.Max()) - min};
}
Rect Inflate(const Rect& src, Vector2 amount) {
    // A negative amount shrinks: -1 turns a width of 4 into 2, and -3 stops at 0 rather than going
    // negative.
    return {src.Min - amount, glm::max(src.Size + 2.f * amount, Vector2(0))};
}

void CopyRectValues(Rectangle& target, const Rectangle& source) {
    target.SetSizeDelta(source.SizeDelta());
    target.SetAnchoredPosition(source.AnchoredPosition());
    target.SetAnchorMin(source.AnchorMin());
    target.SetAnchorMax(source.AnchorMax());
}

// ---- children ----

std::vector<SceneObject*> GetChildrenRecursive(const SceneObject& parent) {
    std::vector<SceneObject*> all;
    // The lambda receives itself as an argument because it cannot name itself. Each child is added
    // before its descendants, so the order is depth first.
    auto collect = [&](const SceneObject& object, auto& self) -> void {
        for (SceneObject* child : object.Children()) {
            all.push_back(child);
            self(*child, self);
        }
    };
    collect(parent, collect);
    return all;
}

void SpreadLocalPosition(const std::vector<SceneObject*>& objects, Vector3 position, float width,
                         TextAlignment alignment) {
    // The first object's place, in widths. Three objects stand at 0, 1, 2 for Left, at -1, 0, 1
    // for Center and at -4, -3, -2 for Right. Any other alignment leaves them where they are.
    float count = float(objects.size()), first;
    switch (alignment) {
        case TextAlignment::Left: first = 0; break;
        case TextAlignment::Center: first = 0.5f - count * 0.5f; break;
        case TextAlignment::Right: first = -count - 1; break;
        default: return;
    }
    for (size_t i = 0; i < objects.size(); ++i)
        objects[i]->SetLocalPosition(position + Vector3((first + float(i)) * width, 0, 0));
}

// ---- lists ----

void ShuffleBy(int count, const std::function<void(int, int)>& swap) {
    // A source of its own: shuffling a list must not change what others draw.
    static uint64_t shuffles = 0;
    // The counter gives two shuffles within the same clock tick different seeds.
    SeededRandom random(uint64_t(Clock::Utc().Ticks) + ++shuffles);
    // Each round fixes the last open place with one of the items still open, possibly the one
    // already there. Lists of one or none are left alone.
    for (int left = count; left > 1; --left) swap(random.Next(left), left - 1);
}

// ---- texts and curves ----

std::string Replace(std::string src, int index, char character) {
    // A negative index turns into a huge one, so at() throws for it as well.
    src.at(size_t(index)) = character;
    return src;
}

std::string ToLowerFirstCharacter(std::string_view src) {
    size_t end = src.empty() ? 0 : 1;
    while (end < src.size() && (src[end] & 0xc0) == 0x80) ++end;  // further bytes of the same character
    // Only the first character, with all its UTF-8 bytes, is lowered; cutting inside it would
    // split a letter such as É.
    return LowerCase(src.substr(0, end)) + std::string(src.substr(end));
}

// Empty text is one line, and a final line break opens another: "a\n" has 2.
int64_t LineCount(std::string_view text) { return 1 + std::count(text.begin(), text.end(), '\n'); }

Curve Reversed(const Curve& curve) {
    Curve reversed = curve;
    if (curve.Keys.empty()) return reversed;
    // Mirrors times within the same span: keys at 1, 2 and 4 move to 4, 3 and 1. Reversing the
    // list as well keeps the times ascending.
    float ends = curve.Keys.front().Time + curve.Keys.back().Time;
    std::reverse(reversed.Keys.begin(), reversed.Keys.end());
    // Run backwards, a slope changes sign, and what left a key now enters it, so the tangents swap
    // too.
    for (Curve::KeyPoint& key : reversed.Keys) key = {ends - key.Time, key.Value, -key.OutTangent, -key.InTangent};
    return reversed;
}
