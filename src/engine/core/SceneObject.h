#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

class Component;
class Rectangle;
class Scene;
struct ClassInfo;
template <class T>
const ClassInfo& ClassOf();  // in Registry.h

enum class Inactive { Skip, Include };
enum class Placement { KeepWorld, KeepLocal };

// A node of the scene tree: name, layer, activity, pose, children and components.
// Writing an equal value is free and raises nothing.
class SceneObject final : public Object {
public:
    // Made active, in the active scene or below the parent.
    static SceneObject* Create(std::string name, SceneObject* parent = nullptr);

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    int Layer() const { return _layer; }  // 0 to 31, not inherited
    void SetLayer(int layer);

    bool IsActiveSelf() const { return _activeSelf; }
    bool IsActive() const { return _active; }  // together with all ancestors
    void SetActive(bool active);
    bool IsTemplate() const { return !InScene(); }  // lies in no scene: never wakes, can be read and cloned

    // ---- pose: places in units, angles in degrees counter-clockwise ----
    Vector2 Position() const;            // in the world
    float Depth() const;                 // z in the world; smaller is nearer to the viewer
    void SetPosition(Vector2 position);  // keeps the depth
    void SetPosition(Vector3 position);
    void SetDepth(float depth);
    Vector2 LocalPosition() const { return {_position.x, _position.y}; }
    float LocalDepth() const { return _position.z; }
    void SetLocalPosition(Vector2 position);
    void SetLocalPosition(Vector3 position);
    void SetLocalDepth(float depth) { SetLocalPosition(Vector3(_position.x, _position.y, depth)); }

    float Rotation() const;  // in [0, 360)
    void SetRotation(float degrees);
    float LocalRotation() const { return _rotation; }
    void SetLocalRotation(float degrees);
    Vector2 Tilt() const { return _tilt; }  // about x and y, for the picture only
    void SetTilt(Vector2 degrees);

    Vector3 LocalScale() const { return _scale; }  // a negative x mirrors
    void SetLocalScale(Vector3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vector3(scale, scale, scale)); }
    Vector2 Scale() const;  // in the world

    Vector2 Up() const;
    Vector2 Right() const;
    void SetUp(Vector2 direction);
    Vector2 ToWorld(Vector2 localPoint) const;
    Vector2 ToLocal(Vector2 worldPoint) const;
    Vector2 DirectionToWorld(Vector2 localDirection) const;  // turned, not scaled
    Vector2 VectorToWorld(Vector2 localVector) const;        // turned and scaled
    Vector2 VectorToLocal(Vector2 worldVector) const;
    const Matrix& WorldMatrix() const;
    void Move(Vector2 alongOwnAxes);
    void MoveInWorld(Vector2 by) { SetPosition(Position() + by); }
    void Turn(float degrees) { SetLocalRotation(_rotation + degrees); }
    void TurnAround(Vector2 worldPoint, float degrees);

    // Drawn between the poses of the last physics steps instead of at its present one.
    bool IsSmooth() const { return _smoothing.has_value(); }
    void SetSmooth(bool smooth);
    // The pose for this frame's picture, ancestors' smoothing included.
    Matrix DrawnMatrix() const;

    // ---- tree ----
    SceneObject* Parent() const { return _parent; }
    SceneObject* Root();
    // Setting the present parent again does nothing.
    void SetParent(SceneObject* parent, Placement placement = Placement::KeepWorld);
    // In drawing order. Copy the list to walk it when the walk may reorder or destroy.
    const std::vector<SceneObject*>& Children() const { return _children; }
    int ChildCount() const { return int(_children.size()); }
    SceneObject* Child(int index) const { return _children.at(size_t(index)); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFirst() { SetSiblingIndex(0); }
    void MoveToLast();
    bool IsBelow(const SceneObject* ancestor) const;  // or the ancestor itself
    SceneObject* Find(std::string_view path) const;   // "Body/Mesh", inactive ones too
    Scene* InScene() const;

    // Its properties, as files and the inspector know them.
    static const ClassInfo& Class();

    // ---- components, in the order of the file ----
    const std::vector<Component*>& Components() const { return _components; }
    // Wakes inside the call when the object is active. `prepare` sets fields before that.
    template <class T>
    T* Add() {
        return Add<T>([](T&) {});
    }
    template <class T, class F>
    T* Add(F prepare) {
        T* component = new T();
        Attach(component, ClassOf<T>());
        prepare(*component);
        WakeAttached(component);
        return component;
    }

    // The first one of this type or interface.
    template <class T>
    T* Get() const {
        for (Component* component : _components)
            if (T* found = Cast<T>(component)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        for (Component* component : _components)
            if (T* found = Cast<T>(component)) all.push_back(found);
        return all;
    }
    // Self first, then upwards.
    template <class T>
    T* GetInParents() const {
        for (const SceneObject* object = this; object; object = object->_parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    // Self first, then depth first.
    template <class T>
    T* GetInChildren(Inactive inactive = Inactive::Skip) const {
        if (inactive == Inactive::Skip && !IsActive()) return nullptr;
        if (T* found = Get<T>()) return found;
        for (SceneObject* child : _children)
            if (T* found = child->GetInChildren<T>(inactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllInChildren(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> all;
        Collect(inactive, all);
        return all;
    }

    // The element's rectangle, for objects below a canvas.
    engine::Rectangle* Rectangle() const { return _rectangle; }

private:
    friend class Component;
    friend class Scene;
    friend class Scenes;
    friend class Rectangle;
    friend struct SceneObjectAccess;  // the engine's own passes; see SceneObject.cpp

    SceneObject();
    ~SceneObject() override;
    void Attach(Component* component, const ClassInfo& type);
    void WakeAttached(Component* component);

    template <class T>
    static T* Cast(Component* component);
    template <class T>
    void Collect(Inactive inactive, std::vector<T*>& all) const {
        if (inactive == Inactive::Skip && !IsActive()) return;
        for (Component* component : _components)
            if (T* found = Cast<T>(component)) all.push_back(found);
        for (SceneObject* child : _children) child->Collect(inactive, all);
    }

    void MarkMoved();
    void ListAsMoved();

    std::string _name;
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr;  // of roots only
    std::vector<SceneObject*> _children;
    std::vector<Component*> _components;
    engine::Rectangle* _rectangle = nullptr;

    Vector3 _position{0, 0, 0};
    Vector3 _scale{1, 1, 1};
    Vector2 _tilt{0, 0};
    float _rotation = 0;
    mutable Matrix _world{1};
    mutable bool _worldIsOld = true;  // then the descendants' are old too

    int _layer = 0;
    bool _activeSelf = true;
    bool _active = false;
    bool _watched = false;  // listed when its pose changes
    bool _isListed = false;
    bool _isDying = false;
    struct Smoothing {
        Vector2 Before{0, 0};  // world pose before the newest frame with steps
        float RotationBefore = 0;
        bool IsCut = true;  // draw the present pose
        bool IsListed = false;
    };
    std::optional<Smoothing> _smoothing;  // of smooth objects only
};

// Hides the object and its tree from every look-up and Ref at once; the memory stays readable until
// the end of the frame. Destroying it again does nothing.
void Destroy(SceneObject* object);
void Destroy(Component* component);  // this one alone

// Copies a template, a living object or a part inside one, with its tree. An active copy wakes
// inside the call. A component gives its copy.
SceneObject* Clone(const SceneObject* original, SceneObject* parent = nullptr);
Component* CloneComponent(const Component* original, SceneObject* parent);
template <class T>
T* Clone(const T* original, SceneObject* parent = nullptr) {
    return dynamic_cast<T*>(CloneComponent(original, parent));
}
template <class T>
T* Clone(const Ref<T>& original, SceneObject* parent = nullptr) {
    return Clone(static_cast<const T*>(original.Get()), parent);
}

}  // namespace engine

#include "engine/core/Component.h"
