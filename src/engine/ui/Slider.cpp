/*
 * Turns presses and drags into a value from 0 to 1 and shows it through the anchors of fill and
 * handle. Pointer positions go through MoveTo into SetValue, which places the parts before it
 * tells the listeners, so these find the slider up to date.
 */
#include "engine/ui/Slider.h"

COMPONENT(engine::Slider, engine::Selectable, (_value, Key("Value")), (Value, Ignored), SetValue,
          (FillRect, OptionalReference), (HandleRect, OptionalReference), OnChanged)

namespace engine {

// ---- value -----------------------------------------------------------------------------------------------------

void Slider::SetValue(float value) {
    value = value > 0 ? std::min(value, 1.f) : 0;  // also what is no number
    // Also ends the circle when a listener sets the same value again.
    if (value == _value) return;
    _value = value;
    PlaceParts();
    OnChanged.Run(value);
    Changed(value);
}

// ---- look ------------------------------------------------------------------------------------------------------

void Slider::PlaceParts() {
    auto setAnchors = [](Rectangle& part, float low, float high) {
        part.SetAnchorMin({low, part.AnchorMin().y});
        part.SetAnchorMax({high, part.AnchorMax().y});
    };
    // At 0.3 the fill's anchors span the first 30 percent of its parent, and both anchors of the
    // handle lie at 0.3, so it keeps its width.
    if (FillRect) setAnchors(*FillRect, 0, _value);
    if (HandleRect) setAnchors(*HandleRect, _value, _value);
}

// ---- pushing ---------------------------------------------------------------------------------------------------

bool Slider::Handles(PointerEvent::Kind kind) const {
    using Kind = PointerEvent::Kind;
    // Claiming the drag kinds keeps them from going on to a scroll view further up.
    return kind == Kind::BeginDrag || kind == Kind::Drag || kind == Kind::EndDrag || Selectable::Handles(kind);
}

void Slider::OnPointerDown(const PointerEvent& event) {
    // Checked here too, since the base would refuse a second finger silently and the value would
    // still jump to it.
    if (_pressed || !IsInteractable()) return;
    Selectable::OnPointerDown(event);
    // Who takes hold of the handle keeps it where it is; a press elsewhere brings it there.
    _grip = {0, 0};
    if (HandleRect && event.Hit && event.Hit->IsBelow(&HandleRect->Node()))
        _grip = HandleRect->FromScreen(event.Position) - HandleRect->Local().Center();
    else
        MoveTo(event.Position);
}

void Slider::OnDrag(const PointerEvent& event) {
    if (_pressed && event.Pointer == _pointer && IsInteractable()) MoveTo(event.Position);
}

void Slider::MoveTo(Vector2 screenPoint) {
    const Ref<Rectangle>& part = HandleRect ? HandleRect : FillRect;
    SceneObject* track = part ? part->Node().Parent() : nullptr;
    if (!track || !track->Rectangle()) return;
    const Rect room = track->Rectangle()->Local();
    if (room.Width() <= 0) return;
    // On a track from -100 to 100, a point at 50 with a grip of 10 gives 140 / 200 = 0.7. Points
    // beyond the track are limited by SetValue.
    const float share = (track->Rectangle()->FromScreen(screenPoint) - _grip - room.Min).x / room.Width();
    SetValue(share);
}

}  // namespace engine
