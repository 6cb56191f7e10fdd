#pragma once
#include "foundation/Singleton.h"
#include "presentation/windows/UIWindow.h"

class UIInGame;

// Knows the windows of the game; so far those around a run.
class UIController : public Singleton<UIController> {
public:
    Ref<UIInGame> InGameMenu;
    Ref<UIWindow> PauseMenu;
    Ref<UIWindow> GameOverMenu;  // the results
};
