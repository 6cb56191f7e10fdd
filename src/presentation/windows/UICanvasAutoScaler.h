#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// On a screen of 16:9 or narrower the canvas keeps its width, so that nothing falls off its sides.
class UICanvasAutoScaler : public Component {
public:
    Ref<Canvas> CanvasScaler;  // none: the canvas on this object

    void OnWake() override;
    void OnFrame() override;  // a window can be resized

private:
    float _wideMatch = 1;  // what the canvas was made with
};
