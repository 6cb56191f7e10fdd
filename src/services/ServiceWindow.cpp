#include "presentation/windows/UIWindow.h"
#include "services/ServicePanel.h"

// Beside a ServicePanel that covers the screen: the back key closes it, and not what lies beneath.
class ServiceWindow : public UIWindow {
public:
    void OnWake() override { Show(); }
    void Back() override { Node().Get<ServicePanel>()->Close(); }
};

COMPONENT(ServiceWindow, UIWindow)
