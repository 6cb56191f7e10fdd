#include "engine/core/SceneObject.h"

#include <memory_resource>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"
#include "engine/ui/Rectangle.h"

namespace engine {

struct SceneObject::Smoothing {
    Vector2 Before{0, 0};  // world pose before the newest frame with steps
    float RotationBefore = 0;
    bool IsCut = true;     // draw the present pose
};

namespace {

constexpr float LongestBlend = 150;  // units; a longer way in one frame is a jump

// All that the passes walk. Entries are in creation order; destroyed ones are none until the end of
// the frame.
struct PassList {
    std::vector<Component*> Items;
    bool HasGaps = false;

    void Remove(Component* component) {
        auto place = std::lower_bound(Items.begin(), Items.end(), component, [](Component* a, Component* b) {
            return !a || a->Id() < b->Id();
        });
        // Gaps disturb the search, so look on from a safe place.
        if (place == Items.end() || *place != component) place = std::find(Items.begin(), Items.end(), component);
        if (place != Items.end()) *place = nullptr, HasGaps = true;
    }
    void Tidy() {
        if (!HasGaps) return;
        std::erase(Items, nullptr);
        HasGaps = false;
    }
};

struct World {
    PassList Steps, Frames;
    std::map<int, PassList> LateFrames;  // by late order
    PassList Paused, Focus;
    std::vector<Ref<Component>> Starting;
    std::vector<SceneObject*> DeadObjects;    // roots of destroyed trees
    std::vector<Component*> DeadComponents;   // destroyed alone
    std::vector<Ref<SceneObject>> Moved;
    std::vector<SceneObject*> Smooth;
    size_t Objects = 0, Components = 0;
};
World& All() {
    static World& world = *new World;  // outlives every static Ref holder
    return world;
}

template <class F> void Guarded(Component& component, F call) {
    try {
        call();
    } catch (...) {
        Log::CaughtException(fmt::format("{} of {}", component.Class().Name, component.Node().Name()));
    }
}

float Wrap360(float degrees) {
    float wrapped = std::fmod(degrees, 360.f);
    if (wrapped < 0) wrapped += 360;
    return wrapped >= 360 ? 0 : wrapped;
}

void JoinPasses(Component* component) {
    const ClassInfo& type = component->Class();
    World& all = All();
    if (type.Hooks & HookPhysicsStep) all.Steps.Items.push_back(component);
    if (type.Hooks & HookFrame) all.Frames.Items.push_back(component);
    if (type.Hooks & HookLateFrame) all.LateFrames[type.LateOrder].Items.push_back(component);
    if (type.Hooks & HookAppPaused) all.Paused.Items.push_back(component);
    if (type.Hooks & HookAppFocus) all.Focus.Items.push_back(component);
}

void LeavePasses(Component* component) {
    const ClassInfo& type = component->Class();
    World& all = All();
    if (type.Hooks & HookPhysicsStep) all.Steps.Remove(component);
    if (type.Hooks & HookFrame) all.Frames.Remove(component);
    if (type.Hooks & HookLateFrame) all.LateFrames[type.LateOrder].Remove(component);
    if (type.Hooks & HookAppPaused) all.Paused.Remove(component);
    if (type.Hooks & HookAppFocus) all.Focus.Remove(component);
}

}  // namespace

// ---- life ------------------------------------------------------------------------------------

SceneObject::SceneObject() { ++All().Objects; }

SceneObject::~SceneObject() {
    --All().Objects;
    if (_smoothing) std::erase(All().Smooth, this);
}

SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject* object = SceneObjectAccess::Make(std::move(name), true);
    if (parent) SceneObjectAccess::Adopt(*object, *parent);
    else SceneObjectAccess::PlaceInScene(*object, Scenes::Active());
    SceneObjectAccess::Wake(*object);
    return object;
}

SceneObject* SceneObjectAccess::Make(std::string name, bool active) {
    SceneObject* object = new SceneObject();
    object->_name = std::move(name);
    object->_activeSelf = active;
    return object;
}

SceneObject* SceneObjectAccess::MakeLike(const SceneObject& original) {
    SceneObject* object = Make(original._name, original._activeSelf);
    object->_layer = original._layer;
    object->_position = original._position;
    object->_rotation = original._rotation;
    object->_tilt = original._tilt;
    object->_scale = original._scale;
    object->SetSmooth(original.IsSmooth());
    return object;
}

void SceneObjectAccess::PlaceLike(SceneObject& object, const SceneObject& original) {
    PlaceInWorld(object, original.Position(), original.Depth(), original.Rotation(), original.Scale());
}

void SceneObjectAccess::TellLoaded(Component& component) {
    Guarded(component, [&] { component.OnLoaded(); });
}

void SceneObject::Attach(Component* component) {
    component->_node = this;
    _components.push_back(component);
    ++All().Components;
    if (component->Class().Type == typeid(engine::Rectangle)) _rectangle = static_cast<engine::Rectangle*>(component);
    if (!_isTemplate) JoinPasses(component);
}

Component* SceneObjectAccess::Attach(SceneObject& object, const ClassInfo& type) {
    if (!type.IsComponent || !type.Create) return nullptr;
    auto* component = dynamic_cast<Component*>(type.ToObject(type.Create()));
    object.Attach(component);
    return component;
}

Component* SceneObject::Add(const ClassInfo& type) {
    Component* component = SceneObjectAccess::Attach(*this, type);
    if (component) WakeAttached(component);
    return component;
}

void SceneObject::WakeAttached(Component* component) {
    if (_active) SceneObjectAccess::Wake(*this);
}

void SceneObjectAccess::MakeTemplate(SceneObject& root) {
    root._isTemplate = true;
    for (Component* component : root._components) LeavePasses(component);
    for (SceneObject* child : root._children) MakeTemplate(*child);
}

void SceneObjectAccess::PlaceInScene(SceneObject& root, Scene* scene) {
    if (root._scene) std::erase(root._scene->_roots, &root);
    root._scene = scene;
    if (scene) scene->_roots.push_back(&root);
}

void SceneObjectAccess::Adopt(SceneObject& child, SceneObject& parent) {
    PlaceInScene(child, nullptr);
    child._parent = &parent;
    parent._children.push_back(&child);
    if (parent._isTemplate && !child._isTemplate) MakeTemplate(child);
}

// ---- activity ----------------------------------------------------------------------------------

namespace {
// Pooled objects go on and off all the time, so these lists use the same memory again.
using Tree = std::pmr::vector<Ref<SceneObject>>;
std::pmr::memory_resource& TreeMemory() {
    static auto& memory = *new std::pmr::unsynchronized_pool_resource();
    return memory;
}

// Objects below, parents first, whose activity a change of the root's decides.
void Gather(SceneObject* object, Tree& all) {
    all.push_back(object);
    for (SceneObject* child : object->Children())
        if (child->IsActiveSelf()) Gather(child, all);
}
}  // namespace

void SceneObjectAccess::Wake(SceneObject& root) {
    SceneObject* one = &root;
    Wake({&one, 1});
}

void SceneObjectAccess::Wake(std::span<SceneObject* const> roots) {
    Tree tree(&TreeMemory());
    for (SceneObject* root : roots)
        if (root->_activeSelf && (root->_parent ? root->_parent->_active : root->_scene != nullptr)) Gather(root, tree);
    for (Ref<SceneObject>& object : tree) object->_active = true;

    auto forEachComponent = [&](auto call) {
        for (Ref<SceneObject>& object : tree) {
            // Hooks add, destroy and switch off: look anew each time.
            for (size_t i = 0; object && object->_active && i < object->_components.size(); ++i)
                call(*object->_components[i]);
        }
    };
    forEachComponent([](Component& component) {
        if (component._awake) return;
        component._awake = true;
        Guarded(component, [&] { component.OnWake(); });
    });
    forEachComponent([](Component& component) {
        if (component._on || !component._enabled) return;
        component._on = true;
        if (!component._started && (component.Class().Hooks & HookStart)) All().Starting.push_back(&component);
        Guarded(component, [&] { component.OnEnabled(); });
    });
}

void SceneObject::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    if (active) {
        SceneObjectAccess::Wake(*this);
        return;
    }
    if (_active) SceneObjectAccess::TurnOff(*this);
}

void SceneObjectAccess::TurnOff(SceneObject& root) {
    Tree tree(&TreeMemory());
    Gather(&root, tree);
    for (Ref<SceneObject>& object : tree) {
        object->_active = false;
        TaskRunner::StopAll(*object);
    }
    for (Ref<SceneObject>& object : tree)
        for (size_t i = 0; object && i < object->_components.size(); ++i)
            object->_components[i]->SetEnabled(object->_components[i]->IsEnabled());
}

// Tells the hooks when the effective state has changed.
void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    if (!_node || _on == (IsOn() && !IsDestroyed())) return;
    _on = !_on;
    if (_on) {
        if (!_started && (Class().Hooks & HookStart)) All().Starting.push_back(this);
        Guarded(*this, [&] { OnEnabled(); });
    } else Guarded(*this, [&] { OnDisabled(); });
}

// ---- destruction ---------------------------------------------------------------------------------

void Destroy(SceneObject* object) { SceneObjectAccess::Destroy(object); }
void Destroy(Component* component) { SceneObjectAccess::Destroy(component); }

void SceneObjectAccess::Destroy(Component* component) {
    if (!component || component->IsDestroyed() || component->_isDying) return;
    component->_isDying = true;
    SceneObject& node = *component->_node;
    Hush(*component);
    std::erase(node._components, component);
    if (node._rectangle == component) node._rectangle = nullptr;
    TaskRunner::Stop(*component);
    component->Forget();
    All().DeadComponents.push_back(component);
}

void SceneObjectAccess::Hush(Component& component) {
    if (component._on) {
        component._on = false;
        Guarded(component, [&] { component.OnDisabled(); });
    }
    if (!component._node->_isTemplate) LeavePasses(&component);
    Guarded(component, [&] { component.OnDestroyed(); });
}

void SceneObjectAccess::Destroy(SceneObject* object) {
    if (!object || object->IsDestroyed() || object->_isDying) return;
    std::vector<SceneObject*> tree;
    auto gather = [&](auto& self, SceneObject* one) -> void {
        if (one->_isDying) return;
        one->_isDying = true;
        tree.push_back(one);
        for (SceneObject* child : one->_children) self(self, child);
    };
    gather(gather, object);

    // Whoever the hooks add to the tree goes with it: lists are read anew.
    for (size_t o = 0; o < tree.size(); ++o)
        for (size_t i = 0; i < tree[o]->_components.size(); ++i) {
            Component& component = *tree[o]->_components[i];
            if (!component._on) continue;
            component._on = false;
            Guarded(component, [&] { component.OnDisabled(); });
        }
    for (size_t o = 0; o < tree.size(); ++o)
        for (size_t i = 0; i < tree[o]->_components.size(); ++i) {
            Component& component = *tree[o]->_components[i];
            if (component._isDying) continue;
            component._isDying = true;
            Guarded(component, [&] { component.OnDestroyed(); });
        }
    auto forget = [&](auto& self, SceneObject* one) -> void {
        one->_isDying = true;
        TaskRunner::StopAll(*one);
        for (Component* component : one->_components) {
            if (!one->_isTemplate) LeavePasses(component);
            component->Forget();
        }
        one->Forget();
        one->_active = false;
        for (SceneObject* child : one->_children) self(self, child);
    };
    forget(forget, object);
    if (object->_parent) std::erase(object->_parent->_children, object);
    else PlaceInScene(*object, nullptr);
    All().DeadObjects.push_back(object);
}

void SceneObjectAccess::Free(SceneObject* object) {
    for (SceneObject* child : object->_children) Free(child);
    for (Component* component : object->_components) Free(component);
    delete object;
}
void SceneObjectAccess::Free(Component* component) {
    --All().Components;
    delete component;
}

void SceneObjectAccess::FreeDestroyed() {
    World& all = All();
    all.Steps.Tidy(), all.Frames.Tidy(), all.Paused.Tidy(), all.Focus.Tidy();
    for (auto& [order, list] : all.LateFrames) list.Tidy();
    for (Component* component : std::exchange(all.DeadComponents, {})) Free(component);
    for (SceneObject* object : std::exchange(all.DeadObjects, {})) Free(object);
}

size_t SceneObjectAccess::LivingObjects() { return All().Objects; }
size_t SceneObjectAccess::LivingComponents() { return All().Components; }

// ---- passes ------------------------------------------------------------------------------------

namespace {
template <class F> void Walk(PassList& list, F call) {
    size_t count = list.Items.size();  // who comes meanwhile joins the next pass
    for (size_t i = 0; i < count; ++i)
        if (Component* component = list.Items[i]; component && component->IsOn())
            Guarded(*component, [&] { call(*component); });
}
}  // namespace

void SceneObjectAccess::RunStarts() {
    auto& waiting = All().Starting;
    if (waiting.empty()) return;
    std::vector<Ref<Component>> starting = std::exchange(waiting, {});
    std::erase_if(starting, [](const Ref<Component>& c) { return !c; });
    std::stable_sort(starting.begin(), starting.end(), [](const auto& a, const auto& b) { return a->Id() < b->Id(); });
    for (const Ref<Component>& component : starting) {
        // Switched off again: it is listed anew when it comes back.
        if (!component || component->_started || !component->IsOn()) continue;
        component->_started = true;
        Guarded(*component, [&] { component->OnStart(); });
    }
}

void SceneObjectAccess::Run(Pass pass) {
    RunStarts();
    World& all = All();
    switch (pass) {
        case Pass::PhysicsStep: Walk(all.Steps, [](Component& c) { c.OnPhysicsStep(); }); break;
        case Pass::Frame: Walk(all.Frames, [](Component& c) { c.OnFrame(); }); break;
        case Pass::LateFrame:
            for (auto& [order, list] : all.LateFrames) Walk(list, [](Component& c) { c.OnLateFrame(); });
            break;
    }
}

void SceneObjectAccess::TellPaused(bool paused) {
    size_t count = All().Paused.Items.size();
    for (size_t i = 0; i < count; ++i)
        if (Component* c = All().Paused.Items[i]; c && c->Node().IsActive()) Guarded(*c, [&] { c->OnAppPaused(paused); });
}
void SceneObjectAccess::TellFocus(bool focus) {
    size_t count = All().Focus.Items.size();
    for (size_t i = 0; i < count; ++i)
        if (Component* c = All().Focus.Items[i]; c && c->Node().IsActive()) Guarded(*c, [&] { c->OnAppFocus(focus); });
}

// ---- tree ----------------------------------------------------------------------------------------

SceneObject* SceneObject::Root() {
    SceneObject* object = this;
    while (object->_parent) object = object->_parent;
    return object;
}

Scene* SceneObject::InScene() const { return const_cast<SceneObject*>(this)->Root()->_scene; }

bool SceneObject::IsBelow(const SceneObject* ancestor) const {
    for (const SceneObject* object = this; object; object = object->_parent)
        if (object == ancestor) return true;
    return false;
}

void SceneObject::SetParent(SceneObject* parent, Placement placement) {
    if (parent == _parent || _isDying) return;
    if (parent && parent->IsBelow(this)) throw std::logic_error("an object cannot lie below itself");
    Vector2 position = Position(), scale = Scale();
    float depth = Depth(), rotation = Rotation();
    bool wasActive = _active;
    if (_rectangle) _rectangle->Reordered();  // tells those above that it goes

    if (_parent) std::erase(_parent->_children, this);
    else SceneObjectAccess::PlaceInScene(*this, nullptr);
    _parent = parent;
    if (parent) parent->_children.push_back(this);
    else SceneObjectAccess::PlaceInScene(*this, Scenes::Active());
    MarkMoved();

    if (placement == Placement::KeepWorld) SceneObjectAccess::PlaceInWorld(*this, position, depth, rotation, scale);
    if (_rectangle) _rectangle->ParentResized();

    bool isActive = _activeSelf && (!parent || parent->_active);
    if (isActive == wasActive) return;
    if (isActive) SceneObjectAccess::Wake(*this);
    else SceneObjectAccess::TurnOff(*this);
}

void SceneObjectAccess::PlaceInWorld(SceneObject& object, Vector2 position, float depth, float rotation, Vector2 scale) {
    Vector2 above = object._parent ? object._parent->Scale() : Vector2(1, 1);
    if (above.x != 0 && above.y != 0) object.SetLocalScale(Vector3(scale / above, object._scale.z));
    object.SetRotation(rotation);
    object.SetPosition(Vector3(position, depth));
    if (object._rectangle) object._rectangle->PoseWritten();  // its anchors are elsewhere now
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = _parent ? _parent->_children : _scene ? _scene->_roots : _children;
    auto place = std::find(siblings.begin(), siblings.end(), this);
    return place == siblings.end() ? 0 : int(place - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = _parent ? &_parent->_children : _scene ? &_scene->_roots : nullptr;
    if (!siblings) return;
    int from = SiblingIndex(), to = std::clamp(index, 0, int(siblings->size()) - 1);
    auto first = siblings->begin();
    if (from < to) std::rotate(first + from, first + from + 1, first + to + 1);
    else if (to < from) std::rotate(first + to, first + from, first + from + 1);
    if (_rectangle && from != to) _rectangle->Reordered();
}

void SceneObject::MoveToLast() { SetSiblingIndex(std::numeric_limits<int>::max()); }

SceneObject* SceneObject::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    for (SceneObject* child : _children) {
        if (child->_name != name) continue;
        if (slash == path.npos) return child;
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void SceneObject::SetLayer(int layer) {
    if (_layer == layer) return;
    if (layer < 0 || layer > 31) throw std::out_of_range("layers go from 0 to 31");
    _layer = layer;
    if (_watched) SceneObjectAccess::Moved().push_back(this);
}

// ---- pose ----------------------------------------------------------------------------------------

void SceneObject::MarkMoved() {
    if (_watched && !_isListed) {
        _isListed = true;
        All().Moved.push_back(this);
    }
    if (_worldIsOld) return;
    _worldIsOld = true;
    for (SceneObject* child : _children) child->MarkMoved();
}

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
    SetLocalPosition(_parent ? Vector3(glm::inverse(_parent->WorldMatrix()) * Vector4(position, 1)) : position);
}
void SceneObject::SetPosition(Vector2 position) {
    if (!_parent) return SetLocalPosition(position);
    SetLocalPosition(_parent->ToLocal(position));
}
void SceneObject::SetDepth(float depth) { SetPosition(Vector3(Position(), depth)); }

float SceneObject::Rotation() const {
    float rotation = _rotation;
    for (const SceneObject* above = _parent; above; above = above->_parent) {
        if (above->_scale.x * above->_scale.y < 0) rotation = -rotation;
        rotation += above->_rotation;
    }
    return Wrap360(rotation);
}
void SceneObject::SetLocalRotation(float degrees) {
    if (!std::isfinite(degrees)) return Log::WarningOnce("{}: a rotation that is not finite", _name);
    degrees = Wrap360(degrees);
    if (_rotation == degrees) return;
    _rotation = degrees;
    MarkMoved();
    if (_rectangle) _rectangle->Turned();
}
void SceneObject::SetRotation(float degrees) {
    float above = 0;
    bool mirrored = false;
    for (const SceneObject* object = _parent; object; object = object->_parent) {
        if (object->_scale.x * object->_scale.y < 0) above = -above, mirrored = !mirrored;
        above += object->_rotation;
    }
    SetLocalRotation(mirrored ? above - degrees : degrees - above);
}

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
Vector2 SceneObject::VectorToLocal(Vector2 v) const {
    const Matrix& m = WorldMatrix();
    float area = m[0].x * m[1].y - m[0].y * m[1].x;
    if (area == 0) return {0, 0};
    return {(v.x * m[1].y - v.y * m[1].x) / area, (v.y * m[0].x - v.x * m[0].y) / area};
}
Vector2 SceneObject::DirectionToWorld(Vector2 d) const { return Rotated(d, Rotation()); }
Vector2 SceneObject::DirectionToLocal(Vector2 d) const { return Rotated(d, -Rotation()); }
void SceneObject::Move(Vector2 alongOwnAxes) { SetPosition(Position() + DirectionToWorld(alongOwnAxes)); }
void SceneObject::TurnAround(Vector2 point, float degrees) {
    SetPosition(point + Rotated(Position() - point, degrees));
    SetRotation(Rotation() + degrees);
}

// ---- poses that follow the physics world ------------------------------------------------------------

void SceneObjectAccess::Watch(SceneObject& object, bool watch) {
    object._watched = watch;
    if (watch) object.WorldMatrix();
}
std::vector<Ref<SceneObject>>& SceneObjectAccess::Moved() { return All().Moved; }
void SceneObjectAccess::ClearMoved() {
    for (Ref<SceneObject>& object : All().Moved)
        if (object) object->_isListed = false, object->WorldMatrix();
    All().Moved.clear();
}

void SceneObjectAccess::WriteWorldPose(SceneObject& object, Vector2 position, float rotation) {
    bool watched = std::exchange(object._watched, false);
    object.SetPosition(position);
    object.SetRotation(rotation);
    object._watched = watched;
}

// ---- drawing between steps ---------------------------------------------------------------------------

void SceneObject::SetSmooth(bool smooth) {
    if (smooth == IsSmooth()) return;
    if (smooth) {
        _smoothing = std::make_unique<Smoothing>();
        All().Smooth.push_back(this);
    } else {
        _smoothing.reset();
        std::erase(All().Smooth, this);
    }
}

void SceneObjectAccess::CutSmoothing(SceneObject& object) {
    if (object._smoothing) object._smoothing->IsCut = true;
}

void SceneObjectAccess::RememberSmoothPoses() {
    for (SceneObject* object : All().Smooth) {
        object->_smoothing->Before = object->Position();
        object->_smoothing->RotationBefore = object->Rotation();
        object->_smoothing->IsCut = false;
    }
}

Matrix SceneObject::DrawnMatrix() const {
    const SceneObject* above = this;
    while (above && !above->_smoothing) above = above->_parent;
    if (!above) return WorldMatrix();

    const Smoothing& smoothing = *above->_smoothing;
    Vector2 way = above->Position() - smoothing.Before;
    if (smoothing.IsCut || glm::dot(way, way) > LongestBlend * LongestBlend) return WorldMatrix();
    // What lies below moves and turns with the smooth object.
    float back = Loop::DrawnShare() - 1;
    float turn = std::remainder(above->Rotation() - smoothing.RotationBefore, 360.f);
    Vector3 pivot(above->Position(), 0);
    Matrix drawn = glm::translate(Matrix(1), pivot + Vector3(way * back, 0));
    drawn = glm::rotate(drawn, turn * back * DegreesToRadians, Vector3(0, 0, 1));
    return glm::translate(drawn, -pivot) * WorldMatrix();
}

}  // namespace engine
