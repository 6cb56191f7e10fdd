#include "engine/ui/Slider.h"

ENUMERATION(engine::Slider::Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)
COMPONENT(engine::Slider, engine::Selectable, (_value, Key("Value")), (Value, Ignored), SetValue, MinValue, MaxValue,
          WholeNumbers, Along, (FillRect, OptionalReference), (HandleRect, OptionalReference), OnChanged)

namespace engine {

namespace {
int AxisOf(Slider::Direction direction) { return direction <= Slider::Direction::RightToLeft ? 0 : 1; }
bool IsReversed(Slider::Direction direction) {
    return direction == Slider::Direction::RightToLeft || direction == Slider::Direction::TopToBottom;
}
}  // namespace

// ---- value -----------------------------------------------------------------------------------------------------

float Slider::Allowed(float value) const {
    value = value > MinValue ? std::min(value, MaxValue) : MinValue;  // also what is no number
    return WholeNumbers ? std::nearbyint(value) : value;
}

void Slider::SetValue(float value) {
    value = Allowed(value);
    if (value == _value) return;
    _value = value;
    PlaceParts();
    OnChanged.Run(value);
    Changed(value);
}

float Slider::Share() const {
    return MaxValue > MinValue ? std::clamp((_value - MinValue) / (MaxValue - MinValue), 0.f, 1.f) : 0;
}

// ---- look ------------------------------------------------------------------------------------------------------

void Slider::OnWake() { OnLoaded(); }
void Slider::OnLoaded() {
    _value = Allowed(_value);
    PlaceParts();
}

// Range and direction may have been written.
void Slider::OnFrame() {
    Selectable::OnFrame();
    PlaceParts();
    SetValue(_value);
}

void Slider::PlaceParts() {
    const int axis = AxisOf(Along);
    const float place = IsReversed(Along) ? 1 - Share() : Share();
    auto setAnchors = [axis](Rectangle& part, float low, float high) {
        Vector2 min = part.AnchorMin(), max = part.AnchorMax();
        min[axis] = low;
        max[axis] = high;
        part.SetAnchorMin(min);
        part.SetAnchorMax(max);
    };
    if (FillRect) setAnchors(*FillRect, IsReversed(Along) ? place : 0, IsReversed(Along) ? 1 : place);
    if (HandleRect) setAnchors(*HandleRect, place, place);
}

// ---- pushing ---------------------------------------------------------------------------------------------------

bool Slider::Handles(PointerEvent::Kind kind) const {
    using Kind = PointerEvent::Kind;
    return kind == Kind::BeginDrag || kind == Kind::Drag || kind == Kind::EndDrag || Selectable::Handles(kind);
}

void Slider::OnPointerDown(const PointerEvent& event) {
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
    const int axis = AxisOf(Along);
    const Rect room = track->Rectangle()->Local();
    if (room.Size[axis] <= 0) return;
    float share = (track->Rectangle()->FromScreen(screenPoint) - _grip - room.Min)[axis] / room.Size[axis];
    if (IsReversed(Along)) share = 1 - share;
    SetValue(MinValue + (MaxValue - MinValue) * std::clamp(share, 0.f, 1.f));
}

}  // namespace engine
