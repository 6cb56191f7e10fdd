#include "engine/ui/Button.h"
#include "presentation/windows/UIWindow.h"
#include "services/ServicePanel.h"

// Beside a ServicePanel that covers the screen: the keys are for it, and not for what lies beneath.
class ServiceWindow : public UIWindow {
public:
    Ref<Button> MainButton;  // or none: what pays only in the end is not closed in passing

    void OnWake() override { Show(); }
    void Back() override { Node().Get<ServicePanel>()->Close(); }
    void Submit() override {
        if (MainButton) MainButton->Click();
    }
};

COMPONENT(ServiceWindow, UIWindow, (MainButton, OptionalReference))
