#pragma once
#include <string_view>

#include "foundation/Door.h"

class ActionButton;
class ButtonExtension;
class InputWheel;
class UIWindow;

// What a run asks of screens, tutorials and developer tools.
class RunUi : public Door<RunUi> {
public:
    // Each is none where the screen lacks it.
    struct TouchControls {
        InputWheel* Wheel = nullptr;
        ActionButton *Left = nullptr, *Right = nullptr;
        ButtonExtension *SweatPack = nullptr, *Kick = nullptr;
    };
    virtual TouchControls Controls() const { return {}; }
    virtual void PressPauseButton() {}  // the pad's: the way back of the window in front

    // ---- what covers the run ----
    virtual bool IsPauseMenuVisible() const { return false; }
    virtual bool AreResultsVisible() const { return false; }
    virtual bool IsInGameMessageVisible() const { return false; }
    virtual bool IsPopupVisible() const { return false; }
    virtual bool IsInspectorVisible() const { return false; }

    virtual void ShowResults() {}
    virtual void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) {}
    virtual void ReturnToPatternEditor() {}  // if a pattern is being tried out
};
