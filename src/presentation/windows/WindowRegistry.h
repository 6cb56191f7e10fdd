#pragma once
#include "foundation/Singleton.h"
#include "presentation/windows/UIWindow.h"

// The windows on the screen, and the one place that decides who gets a key: whatever is in front, and nothing else,
// also while it is on its way out. Canvases lie as they are drawn; within one, the window that was shown last is in
// front.
class WindowRegistry : public Singleton<WindowRegistry> {
public:
    static constexpr double DoublePressTime = 0.3;  // seconds, as for the pointer

    // For the windows themselves.
    void RegisterActiveWindow(UIWindow* window);    // hides the others of its group
    void UnregisterActiveWindow(UIWindow* window);  // once nothing of it is seen any more

    UIWindow* CurrentWindow() const;               // the one in front, or none; it may be closing
    UIWindow* OpenWindowBehind(int order) const;   // the front one of the canvases below this order
    bool IsCovered(const UIWindow* screen) const;  // by one that stands in front of it
    bool IsCurrentWindow(const UIWindow* window) const;
    // Whoever reads keys of his own asks this first. What has only just come up, or into view by a press, takes none:
    // a second press was meant for what was there before.
    virtual bool TakesKeys(const UIWindow* window) const;
    // For one that was there before: only a second press may be meant for what has covered it.
    void TakeKeysAgain(const UIWindow* window);

    static bool DeviceHasVirtualHomeBar() { return false; }

    void ManageBackButton();  // and the return key
    void OnWake() override;
    void OnFrame() override { ManageBackButton(); }

private:
    struct ActiveWindow {
        Ref<UIWindow> Window;
        int Order;            // of its canvas
        double KeysFrom = 0;  // real time
    };
    std::vector<ActiveWindow> _activeWindows;  // from back to front
    double _lastPress = 0;                     // that a window has taken; real time
};
