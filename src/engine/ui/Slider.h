#pragma once
#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Slider : public Selectable {
public:
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    float Value() const { return _value; }
    void SetValue(float value);  // clamped; a change runs the listeners at once, also from code
    float Share() const;         // 0 to 1
    float MinValue = 0, MaxValue = 1;
    bool WholeNumbers = false;
    Direction Along = Direction::LeftToRight;
    Ref<Rectangle> FillRect;    // reaches from the low end of its parent to the value
    Ref<Rectangle> HandleRect;  // stands at the value, in its parent
    Binding OnChanged;
    Notice<float> Changed;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWake() override;
    void OnLoaded() override;
    void OnFrame() override;

private:
    REFLECTS(Slider);
    float Allowed(float value) const;
    void MoveTo(Vector2 screenPoint);
    void PlaceParts();
    float _value = 0;
    Vector2 _grip{0, 0};  // from the handle's middle to the finger
};

}  // namespace engine
