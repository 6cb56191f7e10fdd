#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A screen of the game. So far it only knows whether it is shown.
class UIWindow : public Component {
public:
    bool IsVisible() const { return _isVisible; }
    virtual void Show() { _isVisible = true; }
    virtual void Hide() { _isVisible = false; }
    virtual void Back() {}  // what the back key does to it

private:
    bool _isVisible = false;
};
