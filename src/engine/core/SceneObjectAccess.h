// What the engine's own passes need beyond the public face of scene objects.
#pragma once
#include <span>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/FrameTimes.h"

namespace engine {

class Scene;

struct SceneObjectAccess {
    // ---- building without waking: files and clones ----
    static SceneObject* Make(std::string name, bool active);
    static SceneObject* MakeLike(const SceneObject& original);  // its own values, without components and children
    static Component* Attach(SceneObject& object, const ClassInfo& type);  // not woken; none when it cannot be made
    static void PlaceInScene(SceneObject& root, Scene* scene);             // none: in no scene, where it never wakes
    static void Adopt(SceneObject& child, SceneObject& parent);            // appended, local values kept, nothing wakes
    static void Wake(SceneObject* root) { Wake({&root, 1}); }
    static void Wake(std::span<SceneObject* const> roots);
    static void TellLoaded(Component& component);

    static void Destroy(SceneObject* object);
    static void Destroy(Component* component);

    // ---- passes ----
    enum class Pass { PhysicsStep, Frame, LateFrame };
    static void Run(Pass pass);
    static void TellPaused(bool paused);  // to every component of an active object
    static void TellFocus(bool focus);
    static void FreeDestroyed();
    static size_t LivingObjects();  // destroyed ones too, until they are freed
    static size_t LivingComponents();

    // For every call of a hook: what leaves it is logged, and the next component goes on.
    template <class F>
    static void Guarded(Component& component, F call) {
        FrameTimes::Share share(component.Class());
        try {
            call(component);
        } catch (...) {
            LogFailure(component);
        }
    }

    // ---- poses ----
    // A watched object is listed whenever its world pose or layer changed, until somebody reads its
    // pose and clears the list.
    static void Watch(SceneObject& object, bool watch);
    static std::vector<Ref<SceneObject>>& Moved();
    static void ClearMoved();
    // From the physics world: a new world pose that does not count as a move. Read the pose of every
    // watched object below afterwards.
    static void WriteWorldPose(SceneObject& object, Vector2 position, float rotation);
    // The next picture shows the present pose without blending.
    static void CutSmoothing(SceneObject& object);
    static void RememberSmoothPoses();

private:
    friend class Component;
    friend class SceneObject;
    static void PlaceInWorld(SceneObject& object, Vector2 position, float depth, float rotation, Vector2 scale);

    static void LogFailure(const Component& component);
    static void WakeUp(Component& component);
    static void SwitchOn(Component& component);
    static void SwitchOff(Component& component);
    static void Sleep(SceneObject& root);
    static void Bury(Component& component);
    static void JoinPasses(Component& component);
    static void RunStarts();

    static void JoinSmooth(SceneObject& object);
    static void Free(SceneObject* object);
};

}  // namespace engine
