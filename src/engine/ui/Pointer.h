#pragma once
#include "engine/core/Math.h"
#include "engine/core/Notice.h"
#include "engine/core/Ref.h"

namespace engine {

class SceneObject;

// A press, move or release on the screen. Places are pixels from the lower left.
struct PointerEvent {
    enum class Kind { Down, Up, Click, BeginDrag, Drag, EndDrag, Scroll };
    int Pointer = 0;  // below 0 for the mouse
    Vector2 Position{0, 0};
    Vector2 PressPosition{0, 0};
    Vector2 Delta{0, 0};   // since the last event; for Scroll the notches
    Ref<SceneObject> Hit;  // the element now below the pointer
    bool WasDragged = false;
};

// Mixed into components. Each kind of event goes to the nearest element, upwards from the hit one,
// that handles that kind.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual bool Handles(PointerEvent::Kind kind) const = 0;
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerClick(const PointerEvent&) {}
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
    virtual void OnScrollWheel(const PointerEvent&) {}
    // Whoever took the press, a drag from here would come to this handler.
    virtual void OnDragPossible(const PointerEvent&) {}
};

// What presses, moves and releases the elements: fingers and the mouse.
class Pointers {
public:
    static bool IsOverElement();       // any pointer
    static bool WasPrimaryReleased();  // in this frame: the mouse or the first finger
    static SceneObject* ElementAt(Vector2 screenPoint);
    static bool IsHolding(int pointer, const SceneObject& object);  // pressed it, and is still down

    static SceneObject* Hovered();           // what a press of the mouse would reach
    static SceneObject* Selected();          // what took the last press
    static Notice<SceneObject*>& Pressed();  // before each press is told: the element it hit, or none

    static constexpr int Mouse = -1;
    static constexpr float DragDistance = 10;  // pixels from the press, on a screen of 1,080 lines
};

}  // namespace engine
