#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A button that runs up while it is held, for steering left and right.
class ActionButton : public Button {
public:
    bool IsPressedDown() const { return IsPressed(); }
    bool JustPressedUp() const { return _pressedUp == 1; }
    float Value() const { return _value; }  // 0 to 1
    int LastTouchId() const { return _touchId; }
    Vector2 DownPosition() const { return _downPosition; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnFrame() override;

private:
    float _value = 0;
    int _touchId = 0;
    Vector2 _downPosition{0, 0};
    int _pressedUp = 0;  // frames since the release
};
