#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Curve.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/text/TextBlock.h"
#include "foundation/FlagExtensions.h"
#include "foundation/Query.h"
#include "foundation/WMath.h"

// Small operations on the engine's values and scene objects.

// ---- chosen axes and channels ------------------------------------------------------------------

enum class Axes : int32_t {
    None = 0,
    X = 1,
    Y = 2,
    Z = 4,
    XY = 3,
    XZ = 5,
    YZ = 6,
    XYZ = 7,
    W = 8,
    XW = 9,
    YW = 10,
    XYW = 11,
    ZW = 12,
    XZW = 13,
    YZW = 14,
    XYZW = 15,
};
enum class Channels : int32_t {
    None = 0,
    R = 1,
    G = 2,
    B = 4,
    RG = 3,
    RB = 5,
    GB = 6,
    RGB = 7,
    A = 8,
    RA = 9,
    GA = 10,
    RGA = 11,
    BA = 12,
    RBA = 13,
    GBA = 14,
    RGBA = 15,
};
enum class Axes2D : int32_t { None = 0, All = -1, X = 1, Y = 2 };
FLAGS(Axes)
FLAGS(Channels)
FLAGS(Axes2D)
inline bool Contains(Axes2D axes, Axes2D other) { return HasAllFlag(axes, other); }

// The vector or colour with the chosen parts of another one. A single number serves for all parts.
Vector2 SetValues(Vector2 vector, Vector2 values, Axes axes);
Vector3 SetValues(Vector3 vector, Vector3 values, Axes axes);
Color SetValues(Color color, Color values, Channels channels);
inline Vector2 SetValues(Vector2 vector, float value, Axes axes) { return SetValues(vector, Vector2(value), axes); }
inline Vector3 SetValues(Vector3 vector, float value, Axes axes) { return SetValues(vector, Vector3(value), axes); }
inline Color SetValues(Color color, float v, Channels channels) {
    return SetValues(color, Color{v, v, v, v}, channels);
}
inline Vector2 Set(Vector2 vector, Vector2 value, Axes2D axes) { return SetValues(vector, value, Axes(int(axes) & 3)); }
inline Vector2 Set(Vector2 vector, float value, Axes2D axes) { return Set(vector, Vector2(value), axes); }

// The same on a scene object. Angles are its tilt and its rotation.
void SetPosition(SceneObject& object, Vector3 values, Axes axes);
void SetLocalPosition(SceneObject& object, Vector3 values, Axes axes);
void SetEulerAngles(SceneObject& object, Vector3 values, Axes axes);
void SetLocalEulerAngles(SceneObject& object, Vector3 values, Axes axes);
void SetLocalScale(SceneObject& object, Vector3 values, Axes axes);
inline void SetPosition(SceneObject& object, float value, Axes axes) { SetPosition(object, Vector3(value), axes); }
inline void SetLocalPosition(SceneObject& object, float value, Axes axes) {
    SetLocalPosition(object, Vector3(value), axes);
}
inline void SetEulerAngles(SceneObject& object, float value, Axes axes) {
    SetEulerAngles(object, Vector3(value), axes);
}
inline void SetLocalEulerAngles(SceneObject& object, float value, Axes axes) {
    SetLocalEulerAngles(object, Vector3(value), axes);
}
inline void SetLocalScale(SceneObject& object, float value, Axes axes) { SetLocalScale(object, Vector3(value), axes); }

// ---- vectors -------------------------------------------------------------------------------------

inline Vector2 ToVector2(Vector3 v) { return Vector2(v); }
inline Vector3 ToVector3(Vector2 v, float z = 0) { return Vector3(v, z); }
inline Vector3 Multiply(Vector3 src, Vector3 v) { return src * v; }
inline Vector3 Divide(Vector3 src, Vector3 v) { return src / v; }
inline Vector2 Rotate(Vector2 v, float radian) {
    float c = std::cos(radian), s = std::sin(radian);
    return {c * v.x - s * v.y, s * v.x + c * v.y};
}
inline Vector3 RotateAroundZ(Vector3 v, float radian) { return Vector3(Rotate(Vector2(v), radian), v.z); }
inline float Distance2D(Vector3 v, Vector3 other) { return glm::distance(Vector2(v), Vector2(other)); }
inline float DistanceSqr2D(Vector3 v, Vector3 other) {
    Vector2 way = Vector2(other) - Vector2(v);
    return glm::dot(way, way);
}
// A vector without length stays so.
template <class V>
V ClampMagnitude(V vector, float min, float max) {
    float length = glm::length(vector);
    if (length == 0 || (length >= min && length <= max)) return vector;
    return vector / length * (length < min ? min : max);
}
inline Vector2 Clamp(Vector2 v, Vector2 min, Vector2 max) { return glm::min(glm::max(v, min), max); }
inline Vector2 Clamp(Vector2 v, const Rect& bounds) { return Clamp(v, bounds.Min, bounds.Max()); }
inline Vector2 Clamp(Vector2 v, float xMin, float yMin, float xMax, float yMax) {
    return Clamp(v, {xMin, yMin}, {xMax, yMax});
}
inline Vector2 ClampBetween(Vector2 v, Vector2 v1, Vector2 v2) { return Clamp(v, glm::min(v1, v2), glm::max(v1, v2)); }

// As in WMath, but the answer is the new position.
template <class V>
V MoveToward(V v, V target, float& speed, float maxSpeed, float accel, float deccel, float deltaTime, bool& finished) {
    finished = WMath::MoveToward(v, target, speed, maxSpeed, accel, deccel, deltaTime);
    return v;
}
inline Vector2 MoveToward(Vector2 v, Vector2 target, Vector2& speed, float maxSpeed, float accel, float deltaTime,
                          bool& finished) {
    finished = WMath::MoveToward(v, target, speed, maxSpeed, accel, deltaTime);
    return v;
}

// ---- rectangles and what the camera sees ---------------------------------------------------------

bool Intersects(const Rect& src, const Rect& other);  // touching counts
bool Contains(const Rect& src, const Rect& other);    // strictly inside
bool Contains(const Rect& src, Vector2 point);        // edges included
Rect Merge(const Rect& src, const Rect& other);
Rect Inflate(const Rect& src, Vector2 amount);  // on each side
inline float Volume(const Rect& src) { return src.Width() * src.Height(); }
inline Vector2 Restrict(const Rect& src, Vector2 point) { return Clamp(point, src); }
inline Vector3 Restrict(const Rect& src, Vector3 point) { return Vector3(Clamp(Vector2(point), src), point.z); }

// What the camera shows of the plane at this depth.
inline Rect GetRect(const Camera& camera, float depth) { return camera.WorldView(depth); }
inline bool WorldRectInView(const Camera& camera, const Rect& rect, float depth = 0) {
    return Intersects(rect, GetRect(camera, depth));
}
inline bool PointInView(const Camera& camera, Vector2 point) { return GetRect(camera, 0).Contains(point); }

void CopyRectValues(Rectangle& target, const Rectangle& source);  // its place, below the same parent

// ---- children --------------------------------------------------------------------------------------

inline std::vector<SceneObject*> GetChildren(const SceneObject& parent) { return parent.Children(); }
std::vector<SceneObject*> GetChildrenRecursive(const SceneObject& parent);  // each followed by its own

// `which` is a name or a condition.
template <class Which>
bool IsMeant(SceneObject* object, Which& which) {
    if constexpr (std::is_invocable_v<Which&, SceneObject*>)
        return which(object);
    else
        return object->Name() == which;
}
template <class Which>
std::vector<SceneObject*> Chosen(std::vector<SceneObject*> objects, Which which) {
    std::erase_if(objects, [&](SceneObject* object) { return !IsMeant(object, which); });
    return objects;
}
template <class Which>
SceneObject* FirstChosen(const std::vector<SceneObject*>& objects, Which which) {
    auto found = std::ranges::find_if(objects, [&](SceneObject* object) { return IsMeant(object, which); });
    return found == objects.end() ? nullptr : *found;
}
template <class Which>
SceneObject* FindChild(const SceneObject& parent, Which which) {
    return FirstChosen(parent.Children(), which);
}
template <class Which>
SceneObject* FindChildRecursive(const SceneObject& parent, Which which) {
    return FirstChosen(GetChildrenRecursive(parent), which);
}
template <class Which>
std::vector<SceneObject*> FindChildren(const SceneObject& parent, Which which) {
    return Chosen(parent.Children(), which);
}
template <class Which>
std::vector<SceneObject*> FindChildrenRecursive(const SceneObject& parent, Which which) {
    return Chosen(GetChildrenRecursive(parent), which);
}

// Lines up the objects in steps of `width`: from `position` to the right, around it, or to the left of
// it, where the last one stands two widths away.
void SpreadLocalPosition(const std::vector<SceneObject*>& objects, Vector3 position, float width,
                         TextAlignment alignment);

// ---- lists -----------------------------------------------------------------------------------------

// From the last item to the first, so that the action may remove them. It may take the index first.
template <class List, class F>
void For(List&& list, F action) {
    for (size_t i = std::size(list); i-- > 0;) {
        if (i >= std::size(list)) continue;
        if constexpr (std::is_invocable_v<F&, int, decltype(list[i])>)
            action(int(i), list[i]);
        else
            action(list[i]);
    }
}

void ShuffleBy(int count, const std::function<void(int, int)>& swap);
template <class List>
void Shuffle(List& list) {
    ShuffleBy(int(std::size(list)), [&](int a, int b) { std::swap(list[size_t(a)], list[size_t(b)]); });
}

// Into a sorted list, after its equals. Answers where.
template <class T>
int AddSorted(std::vector<T>& list, std::type_identity_t<T> item) {
    int index = int(std::upper_bound(list.begin(), list.end(), item) - list.begin());
    list.insert(list.begin() + index, std::move(item));
    return index;
}

// `what` is an item or a condition.
template <class List, class What>
bool Contains(const List& list, What what) {
    if constexpr (std::is_invocable_v<What&, decltype(*std::begin(list))>)
        return std::ranges::any_of(list, what);
    else
        return std::ranges::find(list, what) != std::end(list);
}
// A copy of the first item that meets the condition, or a default one.
template <class List, class P>
auto Find(const List& list, P predicate) {
    auto found = std::ranges::find_if(list, predicate);
    return found == std::end(list) ? std::decay_t<decltype(*found)>() : *found;
}

// All of them, found while they are walked; see Query.
template <class List, class P>
auto FindAll(List&& list, P predicate) {
    return std::forward<List>(list) | Query::Where(std::move(predicate));
}

// ---- texts and curves ------------------------------------------------------------------------------

template <class T>
T ToEnum(std::string_view name) {
    if (auto number = EnumerationOf<T>().Parse(name)) return T(*number);
    throw std::invalid_argument("no value is called " + std::string(name));
}
inline bool IsEmpty(std::string_view text) { return text.empty(); }
std::string Replace(std::string src, int index, char character);  // std::out_of_range beyond the text
std::string ToLowerFirstCharacter(std::string_view src);
int64_t LineCount(std::string_view text);
// The same curve run through from its end to its beginning.
Curve Reversed(const Curve& curve);
