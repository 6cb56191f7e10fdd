#pragma once
#include <string_view>

#include "engine/core/Registry.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Task.h"

namespace engine {

class Collider;
struct Contact;
struct ClassInfo;

// A piece of behaviour on a scene object. The engine calls its hooks; all of them are public.
class Component : public Object {
public:
    SceneObject& Node() const { return *_node; }
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    // Enabled, on an active object.
    bool IsOn() const { return _enabled && _node && _node->IsActive(); }
    const ClassInfo& Class() const { return *_class; }

    // ---- hooks ----
    // Once, inside the call that first makes the object active, also when the component is disabled.
    // All fields are set and the whole tree exists. Operations may be called before it.
    virtual void OnWake() {}
    virtual void OnEnabled() {}   // each time the component becomes on
    virtual void OnDisabled() {}  // each time it stops being on; destruction counts
    virtual void OnStart() {}     // once, before the first of the three passes below
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnTriggerEntered(Collider& other) {}
    virtual void OnTriggerStaying(Collider& other) {}
    virtual void OnTriggerExited(Collider& other) {}
    virtual void OnContactBegan(const Contact& contact) {}
    virtual void OnContactStaying(const Contact& contact) {}
    virtual void OnContactEnded(const Contact& contact) {}
    virtual void OnDestroyed() {}  // if it ever woke; fields and neighbours are still readable
    virtual void OnAppPaused(bool paused) {}
    virtual void OnAppFocus(bool focus) {}
    virtual void OnLoaded() {}  // after fields were read from a file or changed by the inspector

    // ---- tasks ----
    // The first stretch runs inside the call. Refused with a warning when the object is inactive.
    TaskHandle StartTask(Task task, std::string_view group = {});
    void StopTasks();
    void StopTasks(std::string_view group);

    // ---- shortcuts to the node ----
    template <class T>
    T* Get() const {
        return _node->Get<T>();
    }

protected:
    Component();
    ~Component() override;

private:
    friend class SceneObject;
    friend struct SceneObjectAccess;
    friend class TaskRunner;
    SceneObject* _node = nullptr;
    const ClassInfo* _class = nullptr;
    bool _enabled = true;
    bool _awake = false;
    bool _on = false;  // as last told by OnEnabled and OnDisabled
    bool _started = false;
    bool _isDying = false;
    bool _hasTasks = false;  // or had some
    uint8_t _passes = 0;     // those that list it
};

template <class T>
T* SceneObject::Cast(Component* component) {
    if constexpr (std::is_same_v<T, Component>)
        return component;
    else
        return dynamic_cast<T*>(component);
}

}  // namespace engine
