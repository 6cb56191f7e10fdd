// Poses of scene objects: for the game, for the physics world, and for the picture between two steps.
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/ui/Rectangle.h"

namespace engine {

namespace {

constexpr float LongestBlend = 150;  // units; a longer way in one frame is a jump

std::vector<Ref<SceneObject>> MovedObjects;
std::vector<Ref<SceneObject>> SmoothObjects;  // the active ones, and some that have just been switched off

// Brings an angle into the range from 0 up to but not including 360, so -90 becomes 270. A tiny
// negative angle plus 360 can round to exactly 360, which the last line turns into 0.
float Wrap360(float degrees) {
    float wrapped = std::fmod(degrees, 360.f);
    if (wrapped < 0) wrapped += 360;
    return wrapped >= 360 ? 0 : wrapped;
}

}  // namespace

// The flag keeps an object from being listed twice until ClearMoved resets it.
void SceneObject::ListAsMoved() {
    if (std::exchange(_isListed, true)) return;
    MovedObjects.push_back(this);
}

// The walk ends at an object whose matrix is already old. This relies on everything below it being
// old too, which holds because WorldMatrix refreshes the ancestors before the object itself.
// Listing comes before that check, so that a watched object with an old matrix is still listed.
void SceneObject::MarkMoved() {
    if (_watched) ListAsMoved();
    if (_worldIsOld) return;
    _worldIsOld = true;
    for (SceneObject* child : _children) child->MarkMoved();
}

// Computed on demand and kept until MarkMoved. The columns are the scaled, then rotated axes and
// the position; the tilt is left out, as only DrawnMatrix applies it.
const Matrix& SceneObject::WorldMatrix() const {
    if (!_worldIsOld) return _world;
    float c = std::cos(_rotation * DegreesToRadians), s = std::sin(_rotation * DegreesToRadians);
    Matrix local(1);
    local[0] = Vector4(c * _scale.x, s * _scale.x, 0, 0);
    local[1] = Vector4(-s * _scale.y, c * _scale.y, 0, 0);
    local[2] = Vector4(0, 0, _scale.z, 0);
    local[3] = Vector4(_position, 1);
    _world = _parent ? _parent->WorldMatrix() * local : local;
    _worldIsOld = false;
    return _world;
}

Vector2 SceneObject::Position() const { return Vector2(WorldMatrix()[3]); }
float SceneObject::Depth() const { return WorldMatrix()[3].z; }

void SceneObject::SetLocalPosition(Vector3 position) {
    if (_position == position) return;
    _position = position;
    MarkMoved();
    if (_rectangle) _rectangle->PoseWritten();
}
void SceneObject::SetLocalPosition(Vector2 position) { SetLocalPosition(Vector3(position, _position.z)); }
void SceneObject::SetPosition(Vector3 position) {
    if (!_parent) return SetLocalPosition(position);
    const Matrix& above = _parent->WorldMatrix();
    // Undoes the parent's depth and depth scale: 16 under a parent at depth 10 with scale 2 gives
    // 3. A depth scale of zero has no inverse, so 0 is taken.
    float depth = above[2].z == 0 ? 0 : (position.z - above[3].z) / above[2].z;
    SetLocalPosition(Vector3(_parent->ToLocal(Vector2(position)), depth));
}
void SceneObject::SetPosition(Vector2 position) {
    if (!_parent) return SetLocalPosition(position);
    SetLocalPosition(_parent->ToLocal(position));
}
void SceneObject::SetDepth(float depth) { SetPosition(Vector3(Position(), depth)); }

// An ancestor mirrored on one axis reverses the turning sense of what is below it. An own rotation
// of 30 under a mirrored parent at 10 gives -30 + 10, so 340.
float SceneObject::Rotation() const {
    float rotation = _rotation;
    for (const SceneObject* above = _parent; above; above = above->_parent) {
        if (above->_scale.x * above->_scale.y < 0) rotation = -rotation;
        rotation += above->_rotation;
    }
    return Wrap360(rotation);
}
void SceneObject::SetLocalRotation(float degrees) {
    // Checked before wrapping: a NaN would differ from itself in the comparison below and spread
    // into the matrices of all children.
    if (!std::isfinite(degrees)) return Log::WarningOnce("{}: a rotation that is not finite", _name);
    degrees = Wrap360(degrees);
    if (_rotation == degrees) return;
    _rotation = degrees;
    MarkMoved();
    if (_rectangle) _rectangle->Turned();
}
// Solves the sum in Rotation for the local angle. For 340 under a mirrored parent at 10 it sets 10
// - 340 = -330, which wraps to 30.
void SceneObject::SetRotation(float degrees) {
    float above = 0;
    bool mirrored = false;
    for (const SceneObject* object = _parent; object; object = object->_parent) {
        if (object->_scale.x * object->_scale.y < 0) above = -above, mirrored = !mirrored;
        above += object->_rotation;
    }
    SetLocalRotation(mirrored ? above - degrees : degrees - above);
}

// No MarkMoved here, because the world matrix does not contain the tilt.
void SceneObject::SetTilt(Vector2 degrees) {
    if (_tilt == degrees) return;
    _tilt = degrees;
    if (_rectangle) _rectangle->Turned();
}

void SceneObject::SetLocalScale(Vector3 scale) {
    if (_scale == scale) return;
    _scale = scale;
    MarkMoved();
    if (_rectangle) _rectangle->Turned();
}
// The lengths of the world axes. The matrix cannot tell which axis was mirrored, so the sign goes
// to x: a scale of (1, -1) is read back as (-1, 1).
Vector2 SceneObject::Scale() const {
    const Matrix& world = WorldMatrix();
    float mirror = world[0].x * world[1].y - world[0].y * world[1].x < 0 ? -1.f : 1.f;
    return {glm::length(Vector2(world[0])) * mirror, glm::length(Vector2(world[1]))};
}

Vector2 SceneObject::Up() const { return Rotated({0, 1}, Rotation()); }
Vector2 SceneObject::Right() const { return Rotated({1, 0}, Rotation()); }
void SceneObject::SetUp(Vector2 direction) {
    if (direction != Vector2(0, 0)) SetRotation(SignedAngle({0, 1}, direction));
}
Vector2 SceneObject::ToWorld(Vector2 point) const { return Vector2(WorldMatrix() * Vector4(point, 0, 1)); }
Vector2 SceneObject::ToLocal(Vector2 point) const {
    const Matrix& m = WorldMatrix();
    return VectorToLocal(point - Vector2(m[3]));
}
Vector2 SceneObject::VectorToWorld(Vector2 v) const { return Vector2(WorldMatrix() * Vector4(v, 0, 0)); }
// Inverts the flat part of the matrix. With axes (2, 0) and (0, 4) the area is 8, and (6, 8)
// becomes (3, 2). An object scaled to nothing has no inverse and yields zero.
Vector2 SceneObject::VectorToLocal(Vector2 v) const {
    const Matrix& m = WorldMatrix();
    float area = m[0].x * m[1].y - m[0].y * m[1].x;
    if (area == 0) return {0, 0};
    return {(v.x * m[1].y - v.y * m[1].x) / area, (v.y * m[0].x - v.x * m[0].y) / area};
}
// Only turns, so the length stays, whereas VectorToWorld also applies the scale. Move therefore
// covers a distance in world units.
Vector2 SceneObject::DirectionToWorld(Vector2 d) const { return Rotated(d, Rotation()); }
void SceneObject::Move(Vector2 alongOwnAxes) { SetPosition(Position() + DirectionToWorld(alongOwnAxes)); }
void SceneObject::TurnAround(Vector2 point, float degrees) {
    SetPosition(point + Rotated(Position() - point, degrees));
    SetRotation(Rotation() + degrees);
}

// ---- poses that follow the physics world ------------------------------------------------------------

void SceneObjectAccess::Watch(SceneObject& object, bool watch) {
    // MarkMoved does not go below an old matrix, so a newly watched object needs a fresh one, or
    // the next move of an ancestor might not reach it.
    object._watched = watch;
    if (watch) object.WorldMatrix();
}
std::vector<Ref<SceneObject>>& SceneObjectAccess::Moved() { return MovedObjects; }
// Refreshes the matrices as well as the flags, for the same reason as in Watch: the next move must
// find its way down to these objects.
void SceneObjectAccess::ClearMoved() {
    for (Ref<SceneObject>& object : MovedObjects)
        if (object) object->_isListed = false, object->WorldMatrix();
    MovedObjects.clear();
}

// The flag is off during the writes, so that a pose coming from the physics world does not list
// the object as moved. Watched children keep their own flags and can still be listed.
void SceneObjectAccess::WriteWorldPose(SceneObject& object, Vector2 position, float rotation) {
    bool watched = std::exchange(object._watched, false);
    object.SetPosition(position);
    object.SetRotation(rotation);
    object._watched = watched;
}

// ---- drawing between steps ---------------------------------------------------------------------------

void SceneObject::SetSmooth(bool smooth) {
    if (smooth == IsSmooth()) return;
    _smoothing = smooth ? std::optional(Smoothing()) : std::nullopt;
    if (!smooth)
        std::erase(SmoothObjects, this);
    else if (_active)
        SceneObjectAccess::JoinSmooth(*this);
}

// Needs an object with smoothing. The cut makes DrawnMatrix show the current pose until a first
// one has been remembered. An object switched off and on again may still be in the list, hence the
// check.
void SceneObjectAccess::JoinSmooth(SceneObject& object) {
    object._smoothing->IsCut = true;
    if (!std::exchange(object._smoothing->IsListed, true)) SmoothObjects.push_back(&object);
}

void SceneObjectAccess::CutSmoothing(SceneObject& object) {
    if (object._smoothing) object._smoothing->IsCut = true;
}

// Stores the poses that DrawnMatrix blends from and ends any cut, so it has to run before the
// objects are moved on. Entries that are gone or no longer smooth drop out here.
void SceneObjectAccess::RememberSmoothPoses() {
    std::erase_if(SmoothObjects, [](const Ref<SceneObject>& listed) {
        SceneObject* object = listed;
        if (!object || !object->_smoothing) return true;
        // With the flag cleared, JoinSmooth can list the object again later.
        if (!object->_active) return object->_smoothing->IsListed = false, true;
        *object->_smoothing = {object->Position(), object->Rotation(), false, true};
        return false;
    });
}

namespace {
// The world matrix with the tilts of the object and of all above.
Matrix Tilted(const SceneObject& object) {
    // Built from the topmost ancestor down on each call, without a cache. A point is scaled first,
    // then tilted about x and y, then turned and moved.
    Matrix frame = object.Parent() ? Tilted(*object.Parent()) : Matrix(1);
    frame = glm::translate(frame, Vector3(object.LocalPosition(), object.LocalDepth()));
    frame = glm::rotate(frame, object.LocalRotation() * DegreesToRadians, Vector3(0, 0, 1));
    frame = glm::rotate(frame, object.Tilt().y * DegreesToRadians, Vector3(0, 1, 0));
    frame = glm::rotate(frame, object.Tilt().x * DegreesToRadians, Vector3(1, 0, 0));
    return glm::scale(frame, object.LocalScale());
}
}  // namespace

Matrix SceneObject::DrawnMatrix() const {
    const SceneObject* smooth = nullptr;  // the nearest
    bool isTilted = false;
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (!smooth && object->_smoothing) smooth = object;
        isTilted |= object->_tilt != Vector2(0, 0);
    }
    Matrix drawn = isTilted ? Tilted(*this) : WorldMatrix();
    if (!smooth) return drawn;

    const Smoothing& smoothing = *smooth->_smoothing;
    Vector2 pivot = smooth->Position(), way = pivot - smoothing.Before;
    // Both sides are squared, which saves the root.
    if (smoothing.IsCut || glm::dot(way, way) > LongestBlend * LongestBlend) return drawn;
    // What lies below moves and turns with the smooth object.
    float back = Loop::DrawnShare() - 1;
    // The remainder takes the short way round: from 350 to 10 is 20, not -340. With a drawn share
    // of 0.25, back is -0.75 and the turn is -15, so the object is drawn at 355.
    float turn = std::remainder(smooth->Rotation() - smoothing.RotationBefore, 360.f) * back;
    for (int axis : {0, 1, 2}) drawn[axis] = Vector4(Rotated(Vector2(drawn[axis]), turn), drawn[axis].z, 0);
    // The pivot goes back along its way, and the offset from it is turned. After a way of 8 and
    // with a share of 0.25, the pivot is drawn 6 back, 2 beyond the old place.
    Vector2 place = pivot + way * back + Rotated(Vector2(drawn[3]) - pivot, turn);
    drawn[3] = Vector4(place, drawn[3].z, 1);
    return drawn;
}

}  // namespace engine
