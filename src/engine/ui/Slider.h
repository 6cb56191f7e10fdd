#pragma once
#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/Selectable.h"

namespace engine {

// From left to right.
class Slider : public Selectable {
public:
    float Value() const { return _value; }  // 0 to 1
    void SetValue(float value);             // clamped; a change runs the listeners at once, also from code
    Ref<Rectangle> FillRect;                // reaches from the low end of its parent to the value
    Ref<Rectangle> HandleRect;              // stands at the value, in its parent
    Binding OnChanged;
    Notice<float> Changed;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWake() override { PlaceParts(); }
    void OnLoaded() override { PlaceParts(); }

private:
    REFLECTS(Slider);
    void MoveTo(Vector2 screenPoint);
    void PlaceParts();
    float _value = 0;
    Vector2 _grip{0, 0};  // from the handle's middle to the finger
};

}  // namespace engine
