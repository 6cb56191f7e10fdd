#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Lets code ask whether a button is held, and gives everything on it the button's colours.
class ButtonExtension : public Component {
public:
    engine::Button* Button() const { return _button; }
    bool IsPressed() const { return _isPressed; }
    bool IsDown() const { return _isDown; }  // only in the frame of the press

    void OnWake() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    const Color& StateColor() const;
    void Show(const Color& color, float seconds);

    Ref<engine::Button> _button;
    std::vector<Ref<Graphic>> _targets;  // without the one that the button colours itself
    Color _wantedColor = White;
    bool _wasDown = false;
    bool _isPressed = false;
    bool _isDown = false;
};
