// Waking, switching on and off, and the end of scene objects.
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"
#include "engine/ui/Rectangle.h"

namespace engine {

namespace {

struct Count {
    size_t Objects = 0, Components = 0;
};
// Changed only by the constructors and destructors below, so a destroyed object counts until
// FreeDestroyed deletes it.
Count Living;

// Only the topmost object is listed; Free reaches the rest through the child lists, which Destroy
// leaves intact inside the tree.
std::vector<SceneObject*> DeadObjects;   // roots of destroyed trees
std::vector<Component*> DeadComponents;  // destroyed alone

// The objects with components that a change of activity reaches. All calls share one list, the nested
// ones at its end, so that switching pooled objects allocates nothing.
class Branch {
public:
    // Branches must end in reverse order of their start. If an outer one holds entries 0 to 2, one
    // made inside a hook starts at 3 and cuts the list back to 3 entries when it ends.
    Branch() : _first(Shared.size()), _end(_first) {}
    ~Branch() { Shared.resize(_first); }

    void Add(SceneObject& object) {
        Shared.push_back(&object);
        _end = Shared.size();
    }
    // Hooks add, destroy and switch meanwhile: everything is looked at anew before each call.
    template <class Test, class F>
    void ForEachComponent(Test goesOn, F call) {
        for (size_t o = _first; o < _end; ++o) {
            // A copy, not a reference: a nested branch may grow the shared list and move its
            // storage.
            Ref<SceneObject> object = Shared[o];
            for (size_t i = 0; object && goesOn(*object) && i < object->Components().size();) {
                Component* component = object->Components()[i];
                call(*component);
                // Steps on only if the same component still stands here. When A of A, B, C
                // destroys itself, B slides to index 0 and is next.
                if (object && i < object->Components().size() && object->Components()[i] == component) ++i;
            }
        }
    }

private:
    static inline std::vector<Ref<SceneObject>> Shared;
    size_t _first, _end;
};

}  // namespace

SceneObject::SceneObject() { ++Living.Objects; }
SceneObject::~SceneObject() { --Living.Objects; }
Component::Component() { ++Living.Components; }
Component::~Component() { --Living.Components; }
size_t SceneObjectAccess::LivingObjects() { return Living.Objects; }
size_t SceneObjectAccess::LivingComponents() { return Living.Components; }

void SceneObjectAccess::LogFailure(const Component& component) {
    // Called inside the catch block of Guarded, while the exception is still the current one.
    Log::CaughtException(fmt::format("{} of {}", component.Class().Name, component.Node().Name()));
}

// ---- activity --------------------------------------------------------------------------------------

void SceneObject::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    // Below an inactive parent only the flag changes: Wake checks the parent, and Sleep is skipped
    // because the object was not active.
    if (active)
        SceneObjectAccess::Wake(this);
    else if (_active)
        SceneObjectAccess::Sleep(*this);
}

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    // Before waking, only the flag is kept; Wake does the switching later.
    if (!_awake) return;
    if (enabled)
        SceneObjectAccess::SwitchOn(*this);
    else
        SceneObjectAccess::SwitchOff(*this);
}

void SceneObjectAccess::WakeUp(Component& component) {
    if (component._awake) return;
    // Set before the hook, so a call that comes back here from OnWake does not run it twice, and a
    // hook that throws is not repeated.
    component._awake = true;
    Guarded(component, [](Component& c) { c.OnWake(); });
}

void SceneObjectAccess::SwitchOn(Component& component) {
    // A dying component, or one on a dying object, stays off even when a hook enables it during
    // destruction.
    if (component._on || !component.IsOn() || component._isDying || component._node->_isDying) return;
    component._on = true;
    JoinPasses(component);
    Guarded(component, [](Component& c) { c.OnEnabled(); });
}

void SceneObjectAccess::SwitchOff(Component& component) {
    if (!component._on) return;
    // Cleared first, so that a hook disabling its own component finds nothing left to do.
    component._on = false;
    Guarded(component, [](Component& c) { c.OnDisabled(); });
}

void SceneObjectAccess::Wake(std::span<SceneObject* const> roots) {
    Branch branch;
    auto gather = [&](auto& self, SceneObject& object) -> void {
        // The whole branch is marked before this call's first hook runs, so a hook already sees
        // the objects below it as active.
        object._active = true;
        if (object._smoothing) JoinSmooth(object);
        if (!object._components.empty()) branch.Add(object);
        for (SceneObject* child : object._children)
            if (child->_activeSelf) self(self, *child);
    };
    // A root needs a scene and a child needs an active parent, so templates do not pass.
    for (SceneObject* root : roots)
        if (root->_activeSelf && !root->_isDying && (root->_parent ? root->_parent->_active : root->_scene != nullptr))
            gather(gather, *root);
    auto isActive = [](const SceneObject& object) { return object._active; };
    // Two rounds, so that the components of all given roots are awake before this call's first
    // OnEnabled.
    branch.ForEachComponent(isActive, [](Component& c) { WakeUp(c); });
    branch.ForEachComponent(isActive, [](Component& c) { SwitchOn(c); });
}

void SceneObjectAccess::Sleep(SceneObject& root) {
    Branch branch;
    auto gather = [&](auto& self, SceneObject& object) -> void {
        object._active = false;
        if (!object._components.empty()) branch.Add(object);
        for (SceneObject* child : object._children)
            if (child->_active) self(self, *child);
    };
    gather(gather, root);
    auto isAsleep = [](const SceneObject& object) { return !object._active; };  // a hook may wake it again
    // Tasks stop across the branch before this call's first OnDisabled.
    branch.ForEachComponent(isAsleep, [](Component& c) { TaskRunner::Stop(c); });
    branch.ForEachComponent(isAsleep, [](Component& c) { SwitchOff(c); });
}

// ---- destruction -----------------------------------------------------------------------------------

void Destroy(SceneObject* object) { SceneObjectAccess::Destroy(object); }
void Destroy(Component* component) { SceneObjectAccess::Destroy(component); }

void SceneObjectAccess::Bury(Component& component) {
    SwitchOff(component);
    // A component that never woke gets no OnDestroyed.
    if (!std::exchange(component._awake, false)) return;
    Guarded(component, [](Component& c) { c.OnDestroyed(); });
}

void SceneObjectAccess::Destroy(Component* component) {
    // On a dying object the component goes with the tree, so it must not also enter DeadComponents
    // and be deleted twice.
    if (!component || component->_isDying || component->IsDestroyed() || component->_node->_isDying) return;
    component->_isDying = true;
    Bury(*component);
    // Comes after the hooks, which may have started tasks.
    TaskRunner::Stop(*component);
    SceneObject& node = *component->_node;
    std::erase(node._components, component);
    if (node._rectangle == component) node._rectangle = nullptr;
    component->Forget();
    DeadComponents.push_back(component);
}

void SceneObjectAccess::Destroy(SceneObject* object) {
    if (!object || object->_isDying || object->IsDestroyed()) return;
    // Lists are read anew all the time: what the hooks add to the tree goes with it.
    auto forEach = [](auto& self, SceneObject& one, auto call) -> void {
        // Set again in each round, to reach what hooks have added since the last one.
        one._isDying = true;
        for (size_t i = 0; i < one._components.size(); ++i) call(*one._components[i]);
        for (size_t i = 0; i < one._children.size(); ++i) self(self, *one._children[i], call);
    };
    // The first round only marks, so that nothing marked can be switched on again. The OnDisabled
    // round then precedes the OnDestroyed round, and Bury switches off what came on in between.
    forEach(forEach, *object, [](Component&) {});
    forEach(forEach, *object, [](Component& c) { SwitchOff(c); });
    forEach(forEach, *object, [](Component& c) { Bury(c); });
    auto forget = [](auto& self, SceneObject& one) -> void {
        for (Component* component : one._components) {
            TaskRunner::Stop(*component);
            component->Forget();
        }
        one.Forget();
        one._active = false;
        for (SceneObject* child : one._children) self(self, *child);
    };
    // Waits until the hooks are through, so they can still look up the objects of the tree.
    forget(forget, *object);
    if (object->_parent)
        std::erase(object->_parent->_children, object);
    else
        PlaceInScene(*object, nullptr);
    DeadObjects.push_back(object);
}

void SceneObjectAccess::Free(SceneObject* object) {
    // Children and components go before the node, so a component's destructor still finds its own
    // node allocated.
    for (SceneObject* child : object->_children) Free(child);
    for (Component* component : object->_components) delete component;
    delete object;
}

void SceneObjectAccess::FreeDestroyed() {
    // Destructors may destroy others.
    for (size_t i = 0; i < DeadComponents.size(); ++i) delete DeadComponents[i];
    // Freed after the single components, whose nodes may lie in these trees. The loop goes by
    // index, since a destructor may append and move the list.
    for (size_t i = 0; i < DeadObjects.size(); ++i) Free(DeadObjects[i]);
    DeadComponents.clear();
    DeadObjects.clear();
}

}  // namespace engine
