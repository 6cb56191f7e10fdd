#pragma once
#include "devtools/inspector/CheatPages.h"
#include "devtools/inspector/HierarchyNavigatorController.h"

// The developers' menu, which is switched off. It is there only with --developer, and holds the inspector.
class UICheatsManager : public Singleton<UICheatsManager> {
public:
    Ref<HierarchyNavigatorController> HierarchyNavigator;
    Ref<::CheatsGame> CheatsGame;
    Ref<SceneObject> ButtonCheats;

    static bool IsOpened() { return false; }
    void CheckReports();

    void OnWake() override;
};
