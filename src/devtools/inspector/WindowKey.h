#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A named button of input.json that opens and closes a window.
class WindowKey : public Component {
public:
    std::string ButtonName;
    Ref<SceneObject> Window;
    Binding OnPressed;  // reports whether the window is to be shown

    void OnFrame() override;
};
