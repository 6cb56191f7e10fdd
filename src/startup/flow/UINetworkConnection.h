#pragma once
#include "presentation/windows/UIWindow.h"

// Covers the menus while the game is not signed in at the backend. A run is never disturbed.
class UINetworkConnection : public UIWindow {
public:
    Ref<SceneObject> LabelConnecting, PanelErrorMessage;
    Ref<SceneObject> UnableToConnect, Disconnected;  // the panel's words: no connection, or signed out
    float TryAgainInterval = 5;                      // seconds of "connecting" before the panel comes
    float MinimumDisplayTime = 1.5f;

    void UpdateConnectionStatus();
    void RetryConnection();
    void Submit() override;  // as its only button

    void OnStart() override;
    void OnFrame() override { UpdateConnectionStatus(); }
    void OnAppPaused(bool paused) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    double _lastTimeTryAgain = 0, _lastTimeShown = 0;  // real time
};
