#pragma once
#include "presentation/windows/UIWindow.h"

class ActionButton;
class InputWheel;
class UIActionButton;

// The screen that accompanies a run. So far it only names its controls.
class UIInGame : public UIWindow {
public:
    Ref<UIActionButton> ActionButtons;
    Ref<SceneObject> InGameMessage;  // holds the game while it is active
    Ref<ActionButton> LeftButton, RightButton;
    Ref<InputWheel> Wheel;
};
