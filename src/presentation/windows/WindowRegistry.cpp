#include "presentation/windows/WindowRegistry.h"

#include "engine/input/Input.h"
#include "engine/input/KeyCodes.h"
#include "presentation/windows/UIWindowGroup.h"

COMPONENT(WindowRegistry, Component, CurrentWindow)

void WindowRegistry::RegisterActiveWindow(UIWindow* window) {
    if (std::ranges::find(_activeWindows, Ref(window)) == _activeWindows.end()) _activeWindows.push_back(window);
    if (!window->UIWindowGroup) return;
    // A copy: hiding a window changes the list.
    for (UIWindow* other : std::vector(_activeWindows))
        if (other && other != window && other->UIWindowGroup == window->UIWindowGroup) other->Hide();
}

void WindowRegistry::UnregisterActiveWindow(UIWindow* window) {
    std::erase_if(_activeWindows, [&](const Ref<UIWindow>& active) { return !active || active == window; });
}

UIWindow* WindowRegistry::CurrentWindow() const {
    // One that went with its scene has never said goodbye.
    for (size_t i = _activeWindows.size(); i-- > 0;)
        if (_activeWindows[i]) return _activeWindows[i];
    return nullptr;
}

void WindowRegistry::ManageBackButton() {
    if (!Input::IsKeyDown(KeyCode::Escape)) return;
    if (UIWindow* window = CurrentWindow()) window->Back();
}
