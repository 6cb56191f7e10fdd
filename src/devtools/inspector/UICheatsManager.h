#pragma once

// The window that lists the scene's objects while the game runs.
class HierarchyNavigatorController {
public:
    bool IsVisible() const { return false; }
};

// The developers' menu.
class UICheatsManager {
public:
    static UICheatsManager* Instance() { return nullptr; }

    HierarchyNavigatorController* HierarchyNavigator = nullptr;
};
