/*
 * Creates scene objects and links them into trees and scenes. An object stands in its parent's
 * child list or, as a root, in its scene's root list; the scene pointer is kept on roots alone, so
 * others find theirs by climbing. The SceneObjectAccess functions here build and link without
 * waking, while Create and SetParent finish the links first and then let Wake or Sleep run the
 * hooks. Sibling order is the order of those same lists.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/ui/Rectangle.h"

namespace engine {

SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject* object = SceneObjectAccess::Make(std::move(name), true);
    if (parent)
        SceneObjectAccess::Adopt(*object, *parent);
    else
        SceneObjectAccess::PlaceInScene(*object, Scenes::Active());
    // Comes after linking, because Wake passes over an object with neither an active parent nor a
    // scene.
    SceneObjectAccess::Wake(object);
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
    // Only the flag is taken over, since the optional also holds the original's remembered pose.
    object->SetSmooth(original.IsSmooth());
    return object;
}

void SceneObjectAccess::TellLoaded(Component& component) {
    Guarded(component, [](Component& c) { c.OnLoaded(); });
}

void SceneObject::SetLayer(int layer) {
    if (_layer == layer) return;
    if (layer < 0 || layer > 31) throw std::out_of_range("layers go from 0 to 31");
    _layer = layer;
    if (_watched) ListAsMoved();
}

// ---- components ------------------------------------------------------------------------------------

void SceneObject::Attach(Component* component, const ClassInfo& type) {
    component->_node = this;
    component->_class = &type;
    _components.push_back(component);
    // Only the exact class matches; a class derived from Rectangle would not be noted here.
    if (type.Type == typeid(engine::Rectangle)) _rectangle = static_cast<engine::Rectangle*>(component);
}

Component* SceneObjectAccess::Attach(SceneObject& object, const ClassInfo& type) {
    if (!type.IsComponent || !type.Create) return nullptr;
    // ToObject restores the typed pointer first, since the base class may lie at another address
    // than the raw one.
    auto* component = static_cast<Component*>(type.ToObject(type.Create()));
    object.Attach(component, type);
    return component;
}

void SceneObject::WakeAttached(Component* component) {
    // On an inactive object the component just waits in the list; the next Wake that reaches the
    // object wakes it.
    if (!_active) return;
    SceneObjectAccess::WakeUp(*component);
    SceneObjectAccess::SwitchOn(*component);
}

// ---- tree ----------------------------------------------------------------------------------------

void SceneObjectAccess::PlaceInScene(SceneObject& root, Scene* scene) {
    if (root._scene) std::erase(root._scene->_roots, &root);
    root._scene = scene;
    if (scene) scene->_roots.push_back(&root);
}

void SceneObjectAccess::Adopt(SceneObject& child, SceneObject& parent) {
    if (parent.IsDestroyed()) throw std::logic_error("the parent is destroyed");
    // Only a root's link is undone here, so the child must not have a parent yet.
    PlaceInScene(child, nullptr);
    child._parent = &parent;
    parent._children.push_back(&child);
}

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
    if (parent && parent->IsDestroyed()) throw std::logic_error("the parent is destroyed");
    // The world pose depends on the ancestors, so it is read before the links change.
    Vector2 position = Position(), scale = Scale();
    float depth = Depth(), rotation = Rotation();
    bool wasActive = _active;
    if (_rectangle) _rectangle->Reordered();  // tells those above that it goes

    if (_parent)
        std::erase(_parent->_children, this);
    else
        SceneObjectAccess::PlaceInScene(*this, nullptr);
    _parent = parent;
    if (parent)
        parent->_children.push_back(this);
    else
        SceneObjectAccess::PlaceInScene(*this, Scenes::Active());
    MarkMoved();

    if (placement == Placement::KeepWorld) SceneObjectAccess::PlaceInWorld(*this, position, depth, rotation, scale);
    if (_rectangle) _rectangle->ParentResized();

    // Hooks run only if the effective state changes: an active object that moves below an inactive
    // parent goes from true to false and sleeps.
    bool isActive = _activeSelf && (!parent || parent->_active);
    if (isActive == wasActive) return;
    if (isActive)
        SceneObjectAccess::Wake(this);
    else
        SceneObjectAccess::Sleep(*this);
}

void SceneObjectAccess::PlaceInWorld(SceneObject& object, Vector2 position, float depth, float rotation,
                                     Vector2 scale) {
    Vector2 above = object._parent ? object._parent->Scale() : Vector2(1, 1);
    // World scale 2 below a parent of scale 4 becomes local scale 0.5. With a zero on either axis
    // the local scale stays as it is, which avoids dividing by zero.
    if (above.x != 0 && above.y != 0) object.SetLocalScale(Vector3(scale / above, object._scale.z));
    object.SetRotation(rotation);
    object.SetPosition(Vector3(position, depth));
    if (object._rectangle) object._rectangle->PoseWritten();  // its anchors are elsewhere now
}

int SceneObject::SiblingIndex() const {
    // A root in no scene searches its own children, where it cannot be, and so gets 0.
    const auto& siblings = _parent ? _parent->_children : _scene ? _scene->_roots : _children;
    auto place = std::find(siblings.begin(), siblings.end(), this);
    return place == siblings.end() ? 0 : int(place - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = _parent ? &_parent->_children : _scene ? &_scene->_roots : nullptr;
    if (!siblings) return;
    int from = SiblingIndex(), to = std::clamp(index, 0, int(siblings->size()) - 1);
    auto first = siblings->begin();
    // Of A B C D, moving A to 2 rotates the first three into B C A D; moving D to 1 rotates the
    // last three into A D B C.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else if (to < from)
        std::rotate(first + to, first + from, first + from + 1);
    if (_rectangle && from != to) _rectangle->Reordered();
}

void SceneObject::MoveToLast() { SetSiblingIndex(std::numeric_limits<int>::max()); }

SceneObject* SceneObject::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    for (SceneObject* child : _children) {
        if (child->_name != name) continue;
        if (slash == path.npos) return child;
        // Siblings may share a name: for "Body/Mesh" a first Body without a Mesh is passed over
        // and the next Body is tried.
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

}  // namespace engine
