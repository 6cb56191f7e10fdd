/*
 * Collects the windows below this node that name it as their group, once and on first use, and
 * answers from that list which one is open or hides them all.
 */
#include "presentation/windows/UIWindowGroup.h"

COMPONENT(UIWindowGroup, Component, CloseAllWindows)

const std::vector<Ref<UIWindow>>& UIWindowGroup::WindowsInGroup() {
    if (_windowsInGroup) return *_windowsInGroup;
    _windowsInGroup.emplace();
    for (UIWindow* window : Node().GetAllInChildren<UIWindow>(Inactive::Include))
        if (window->UIWindowGroup == this) _windowsInGroup->push_back(window);
    return *_windowsInGroup;
}

UIWindow* UIWindowGroup::CurrentOpenedWindow() {
    // A window that is still animating out no longer counts.
    for (UIWindow* window : WindowsInGroup())
        if (window && window->IsVisible()) return window;
    return nullptr;
}

void UIWindowGroup::CloseAllWindows() {
    for (UIWindow* window : WindowsInGroup())
        if (window) window->Hide();
}
