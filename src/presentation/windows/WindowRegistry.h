#pragma once
#include "foundation/Singleton.h"
#include "presentation/windows/UIWindow.h"

// The visible windows in the order in which they were shown. The last one gets the back key.
class WindowRegistry : public Singleton<WindowRegistry> {
public:
    // For the windows themselves, when they are shown and hidden.
    void RegisterActiveWindow(UIWindow* window);  // hides the others of its group
    void UnregisterActiveWindow(UIWindow* window);

    UIWindow* CurrentWindow() const;  // or none
    bool IsCurrentWindow(const UIWindow* window) const { return window && window == CurrentWindow(); }
    void ManageBackButton();

    static bool DeviceHasVirtualHomeBar() { return false; }

    void OnFrame() override { ManageBackButton(); }

private:
    std::vector<Ref<UIWindow>> _activeWindows;
};
