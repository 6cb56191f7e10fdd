/*
 * Turns touches, the mouse and its wheel into pointer events for the components of scene objects.
 * Once per input phase Update drops the finished fingers, then presses, moves or releases one
 * finger for each touch, and last sees to hovering and scrolling. Who receives the events of a
 * finger is settled at its press and holds until its release. The list of fingers also answers the
 * queries of Pointers, and the last click is remembered to tell a double click from a press on
 * something new.
 */
#include "engine/ui/Pointer.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

namespace {

using Kind = PointerEvent::Kind;

// The nearest object, upwards from the element, with a component that handles this kind.
SceneObject* Taker(SceneObject* element, Kind kind) {
    // Each kind is looked up by itself, so one press can have several takers: if a button takes
    // clicks and the list around it takes drags, a press on the button finds both.
    for (; element; element = element->Parent())
        for (Component* component : element->Components())
            if (auto* handler = dynamic_cast<PointerHandler*>(component); handler && component->IsOn())
                if (handler->Handles(kind)) return element;
    return nullptr;
}

void Call(PointerHandler& handler, Kind kind, const PointerEvent& event) {
    switch (kind) {
        case Kind::Down: return handler.OnPointerDown(event);
        case Kind::Up: return handler.OnPointerUp(event);
        case Kind::Click: return handler.OnPointerClick(event);
        case Kind::BeginDrag: return handler.OnBeginDrag(event);
        case Kind::Drag: return handler.OnDrag(event);
        case Kind::EndDrag: return handler.OnEndDrag(event);
        case Kind::Scroll: return handler.OnScrollWheel(event);
    }
}

template <class F>
void ForEachHandler(SceneObject* taker, Kind kind, F call) {
    // Handlers destroy and add: look anew each time.
    for (size_t i = 0; taker && !taker->IsDestroyed() && i < taker->Components().size(); ++i) {
        Component* component = taker->Components()[i];
        auto* handler = dynamic_cast<PointerHandler*>(component);
        if (!handler || !component->IsOn() || !handler->Handles(kind)) continue;
        // An exception ends only this handler's call; the remaining handlers still get the event.
        try {
            call(*handler);
        } catch (...) {
            Log::CaughtException("a press on " + taker->Name());
        }
    }
}
void Send(Kind kind, SceneObject* taker, const PointerEvent& event) {
    ForEachHandler(taker, kind, [&](PointerHandler& handler) { Call(handler, kind, event); });
}

struct Finger {
    PointerEvent Event;
    // The kind is the index, so there must be a place for each kind.
    std::array<Ref<SceneObject>, 7> Takers;  // by kind, as found at the press
    bool IsReleased = false;                 // kept for the rest of the frame

    SceneObject* TakerOf(Kind kind) const { return Takers[size_t(kind)]; }
};
// In here from the end of Press until the first Update after the release.
std::vector<Finger> Fingers;
Ref<SceneObject> HoveredObject, SelectedObject;

Finger* Find(int pointer) {
    for (Finger& finger : Fingers)
        if (finger.Event.Pointer == pointer && !finger.IsReleased) return &finger;
    return nullptr;
}

struct {
    Ref<SceneObject> Taker;
    Vector2 Place{0, 0};
    double Time = 0;  // real
} LastClick;

// The second press of a double click is not meant for what the first has brought under the pointer.
bool HitsNewcomer(const SceneObject* clicked, Vector2 place) {
    constexpr double DoubleClickTime = 0.3;  // seconds
    // Pressing the same taker twice is a plain double click and goes through. If A was clicked at
    // 10.0 s, a press on B at the same place is held back at 10.2 s but not at 10.4 s.
    if (!LastClick.Taker || LastClick.Taker == clicked) return false;
    return Time::RealNow() - LastClick.Time < DoubleClickTime &&
           glm::distance(place, LastClick.Place) < Pointers::DragDistance;
}

Finger Press(int pointer, Vector2 position) {
    Finger finger;
    finger.Event.Pointer = pointer;
    finger.Event.Position = finger.Event.PressPosition = position;
    SceneObject* element = Pointers::ElementAt(position);
    finger.Event.Hit = element;
    // All takers are found before anything is sent, so what the handlers change in the scene does
    // not alter them.
    for (size_t kind = 0; kind < finger.Takers.size(); ++kind) finger.Takers[kind] = Taker(element, Kind(kind));
    SelectedObject = finger.TakerOf(Kind::Down);
    // The element is null for a press beside everything, and listeners are told of that too.
    if (!HitsNewcomer(finger.TakerOf(Kind::Click), position)) Pointers::Pressed()(element);
    // Whoever may get a drag hears of it before the Down event, long before it is known whether
    // the finger will move.
    ForEachHandler(finger.TakerOf(Kind::BeginDrag), Kind::BeginDrag,
                   [&](PointerHandler& handler) { handler.OnDragPossible(finger.Event); });
    Send(Kind::Down, finger.TakerOf(Kind::Down), finger.Event);
    return finger;
}

void Move(Finger& finger, Vector2 position) {
    PointerEvent& event = finger.Event;
    event.Delta = position - event.Position;
    // A resting finger sends no Drag.
    if (event.Delta == Vector2(0, 0)) return;
    event.Position = position;
    event.Hit = Pointers::ElementAt(position);
    if (!event.WasDragged) {
        // The distance is meant for a screen 1080 pixels high and grows with it: at 2160 it
        // doubles.
        float start = Pointers::DragDistance * Input::ScreenSize().y / 1080;
        // Measured from the press, not from the last position, so slow movement adds up. With no
        // taker for Drag, WasDragged stays false and the release can still be a click.
        if (!finger.TakerOf(Kind::Drag) || glm::distance(position, event.PressPosition) < start) return;
        event.WasDragged = true;
        Send(Kind::BeginDrag, finger.TakerOf(Kind::BeginDrag), event);
    }
    Send(Kind::Drag, finger.TakerOf(Kind::Drag), event);
}

void Release(Finger& finger, bool canClick) {
    // Set before anything is sent: to the handlers below, IsHolding already says no for this
    // finger.
    finger.IsReleased = true;
    PointerEvent& event = finger.Event;
    event.Hit = Pointers::ElementAt(event.Position);  // a popup may have come over a resting finger
    SceneObject* clicked = finger.TakerOf(Kind::Click);
    // Takers are compared, not elements: the finger may end on another part of the same button. A
    // drag or a cancelled touch makes no click.
    canClick = canClick && clicked && !event.WasDragged && Taker(event.Hit, Kind::Click) == clicked &&
               !HitsNewcomer(clicked, event.Position);
    // Only after the test above, which needs the click before this one.
    if (canClick) LastClick = {clicked, event.Position, Time::RealNow()};
    // Up goes to the taker of Down, and also after a cancelled touch, so that whoever saw the
    // press hears of its end. Click and EndDrag follow it.
    Send(Kind::Up, finger.TakerOf(Kind::Down), event);
    if (canClick) Send(Kind::Click, finger.TakerOf(Kind::Click), event);
    if (event.WasDragged) Send(Kind::EndDrag, finger.TakerOf(Kind::EndDrag), event);
}

int PointerOf(const Touch& touch) { return touch.Slot == Touch::Mouse ? Pointers::Mouse : touch.Slot; }

// Also when the input was cleared under it, so that it never heard of its end.
bool IsGone(const Finger& finger) {
    auto isItsTouch = [&](const Touch& touch) { return PointerOf(touch) == finger.Event.Pointer; };
    return finger.IsReleased || std::ranges::none_of(Input::Touches(), isItsTouch);
}

void Follow(const Touch& touch) {
    int pointer = PointerOf(touch);
    Finger* finger = Find(pointer);
    if (!finger) {
        if (touch.Phase == TouchPhase::Cancelled) return;
        // The finger joins the list only after Press returns, so during its Down event IsHolding
        // does not know it yet.
        Fingers.push_back(Press(pointer, touch.Position));
        finger = &Fingers.back();
    }
    // A touch that begins and ends within one frame passes through press, move and release in this
    // one call.
    Move(*finger, touch.Position);
    if (touch.Phase == TouchPhase::Ended) Release(*finger, true);
    if (touch.Phase == TouchPhase::Cancelled) Release(*finger, false);
}

void Update() {
    // At the start and not after the release, so that WasPrimaryReleased can be asked for the rest
    // of the frame.
    std::erase_if(Fingers, IsGone);
    for (const Touch& touch : Input::Touches())
        if (touch.Slot != Touch::VirtualFinger) Follow(touch);

    const Vector2 mouse = Input::MousePosition();
    SceneObject* below = Pointers::ElementAt(mouse);
    // Hovering goes by who would take a press, not by the topmost element; null if nobody would.
    HoveredObject = Taker(below, Kind::Down);
    if (Input::MouseWheel() == 0) return;
    PointerEvent event;
    event.Pointer = Pointers::Mouse;
    event.Position = event.PressPosition = mouse;
    event.Delta = {0, Input::MouseWheel()};
    event.Hit = below;
    // The wheel has no press behind it, so its taker is looked up each time; the amount travels in
    // Delta.y.
    Send(Kind::Scroll, Taker(below, Kind::Scroll), event);
}

// Initializing this constant is what registers Update with the loop; no other call is needed.
const bool hasPointerJoined = [] {
    constexpr int AfterTheDevices = 100;
    Loop::Join(Loop::Phase::Input, AfterTheDevices, Update);
    return true;
}();

}  // namespace

SceneObject* Pointers::ElementAt(Vector2 screenPoint) {
    // The first canvas with an element at this point wins, so the order of InFront decides what
    // covers what.
    for (Canvas* canvas : Canvas::InFront())
        if (Graphic* element = canvas->ElementAt(screenPoint)) return &element->Node();
    return nullptr;
}

bool Pointers::IsOverElement() {
    // Fingers released in this frame still count, at their last position.
    return ElementAt(Input::MousePosition()) ||
           std::any_of(Fingers.begin(), Fingers.end(), [](const Finger& f) { return ElementAt(f.Event.Position); });
}

bool Pointers::WasPrimaryReleased() {
    return std::any_of(Fingers.begin(), Fingers.end(),
                       [](const Finger& f) { return f.IsReleased && f.Event.Pointer <= 0; });
}

bool Pointers::IsHolding(int pointer, const SceneObject& object) {
    const Finger* finger = Find(pointer);
    // The object must itself be the taker of Down; a child of it that was hit does not count.
    return finger && finger->TakerOf(Kind::Down) == &object;
}

SceneObject* Pointers::Hovered() { return HoveredObject; }
SceneObject* Pointers::Selected() { return SelectedObject; }

Notice<SceneObject*>& Pointers::Pressed() {
    // Created at the first call, so it can be used even while other statics are being initialized.
    static Notice<SceneObject*> pressed;
    return pressed;
}

}  // namespace engine
