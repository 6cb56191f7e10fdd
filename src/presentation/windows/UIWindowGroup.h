#pragma once
#include <optional>

#include "presentation/windows/UIWindow.h"

// Stands above windows of which only one shows at a time; each of them names it.
class UIWindowGroup : public Component {
public:
    const std::vector<Ref<UIWindow>>& WindowsInGroup();  // those that were there at the first call
    UIWindow* CurrentOpenedWindow();                     // or none
    void CloseAllWindows();

private:
    std::optional<std::vector<Ref<UIWindow>>> _windowsInGroup;
};
