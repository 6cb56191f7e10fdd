/*
 * Sets the canvas's Match from the screen's shape, on waking and every frame.
 */
#include "presentation/windows/UICanvasAutoScaler.h"

#include "engine/input/Input.h"

COMPONENT(UICanvasAutoScaler, Component, (CanvasScaler, OptionalReference))

void UICanvasAutoScaler::OnWake() {
    if (!CanvasScaler) CanvasScaler = Get<Canvas>();
    // Read before OnFrame, which may overwrite it with 0.
    if (CanvasScaler) _wideMatch = CanvasScaler->Match;
    OnFrame();
}

void UICanvasAutoScaler::OnFrame() {
    constexpr float WideFrom = 1.7877778f;  // a hair above 16:9
    const Vector2 screen = Input::ScreenSize();
    // 1920 by 1080 is about 1.778 and gives 0; 2400 by 1080 is about 2.222 and gives _wideMatch.
    if (CanvasScaler) CanvasScaler->Match = screen.x / screen.y < WideFrom ? 0 : _wideMatch;
}
