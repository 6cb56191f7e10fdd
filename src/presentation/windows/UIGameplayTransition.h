#pragma once
#include "presentation/windows/DialogAction.h"
#include "presentation/windows/UIWindow.h"

// Covers the screen while the game changes between menus and a level. It swallows the back key.
class UIGameplayTransition : public UIWindow {
public:
    float TransitionActionDelay = 0.5f;  // real seconds until all is covered
    DialogAction TransitionAction;

    using UIWindow::Show;
    // Runs the action behind the cover and hides itself. Without one it stays until it is hidden.
    void Show(DialogAction transitionAction);

    void OnFrame() override;

private:
    bool _transitionedIn = true;
    double _timeShown = 0;
    int _showCount = 0;
};
