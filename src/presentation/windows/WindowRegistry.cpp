/*
 * Keeps the shown windows in one list sorted from back to front and hands the back and return keys
 * to the front one. Windows enter through RegisterActiveWindow and leave through
 * UnregisterActiveWindow; the queries walk the list from its end. Each entry carries the time from
 * which it may take keys, which ManageBackButton moves on after a press and TakeKeysAgain can
 * bring forward.
 */
#include "presentation/windows/WindowRegistry.h"

#include "engine/input/Input.h"
#include "presentation/windows/UIWindowGroup.h"

COMPONENT(WindowRegistry, Component, CurrentWindow)

// What has stayed open through loading is in front of the new screens as well.
void WindowRegistry::OnWake() {
    Singleton::OnWake();
    for (UIWindow* window : Scenes::FindAll<UIWindow>())
        if (window->IsVisible()) RegisterActiveWindow(window);
}

void WindowRegistry::RegisterActiveWindow(UIWindow* window) {
    // Taking it out first keeps a window from being listed twice and lets one that is shown again
    // move to the front of its canvas.
    UnregisterActiveWindow(window);
    const Canvas* canvas = window->Node().GetInParents<Canvas>();
    const int order = canvas ? canvas->Order : 0;
    // The upper bound lies behind equal orders: with 0, 0, 5 in the list, a new 0 goes to index 2,
    // in front of the other zeros.
    _activeWindows.insert(std::ranges::upper_bound(_activeWindows, order, {}, &ActiveWindow::Order),
                          {window, order, Time::RealNow() + DoublePressTime});
    if (!window->UIWindowGroup) return;
    // A copy: a window that is hidden may show another.
    for (const ActiveWindow& other : std::vector(_activeWindows))
        if (other.Window && other.Window != window && other.Window->UIWindowGroup == window->UIWindowGroup)
            other.Window->Hide();
}

void WindowRegistry::UnregisterActiveWindow(UIWindow* window) {
    // Entries whose window is gone are swept out along the way.
    std::erase_if(_activeWindows,
                  [&](const ActiveWindow& active) { return !active.Window || active.Window == window; });
}

UIWindow* WindowRegistry::CurrentWindow() const {
    for (const auto& [window, order, keysFrom] : std::views::reverse(_activeWindows))
        if (window && window->IsVisibleOrAnimating()) return window;
    return nullptr;
}

bool WindowRegistry::IsCovered(const UIWindow* screen) const {
    for (const auto& [window, order, keysFrom] : std::views::reverse(_activeWindows))
        if (window && window->IsVisibleOrAnimating() && window->CoversOthers()) return window != screen;
    return false;
}

UIWindow* WindowRegistry::OpenWindowBehind(int limit) const {
    // The limit itself is excluded, and a window that is closing does not count.
    for (const auto& [window, order, keysFrom] : std::views::reverse(_activeWindows))
        if (order < limit && window && window->IsVisible()) return window;
    return nullptr;
}

bool WindowRegistry::IsCurrentWindow(const UIWindow* window) const {
    return window && window->IsVisible() && window == CurrentWindow();
}

bool WindowRegistry::TakesKeys(const UIWindow* window) const {
    // The search can't fail: a current window was itself found in this list.
    return IsCurrentWindow(window) &&
           std::ranges::find(_activeWindows, window, &ActiveWindow::Window)->KeysFrom <= Time::RealNow();
}

void WindowRegistry::TakeKeysAgain(const UIWindow* window) {
    if (Time::RealNow() > _lastPress + 2 * DoublePressTime) return;  // no press has brought it back
    const auto active = std::ranges::find(_activeWindows, window, &ActiveWindow::Window);
    // After a press at 10.0, a window registered at 10.2 would wait until 10.5; this lets it take
    // keys from 10.3.
    if (active != _activeWindows.end()) active->KeysFrom = _lastPress + DoublePressTime;
}

void WindowRegistry::ManageBackButton() {
    UIWindow* window = CurrentWindow();
    const bool isBack = Input::IsButtonDown("Back");
    if (!TakesKeys(window) || !(isBack || Input::IsButtonDown("Submit"))) return;
    // Set before the handler runs, because TakeKeysAgain measures from it if the handler brings a
    // window back.
    _lastPress = Time::RealNow();
    for (ActiveWindow& other : _activeWindows)  // it may uncover them
        if (other.Window != window) other.KeysFrom = _lastPress + DoublePressTime;
    // Back wins when both go down in the same frame.
    isBack ? window->Back() : window->Submit();
}
