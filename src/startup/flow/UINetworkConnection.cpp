/*
 * Shows a window outside a run while the player is not authenticated, with either a connecting
 * label or an error panel in it. Two stamps of real time steer it: _lastTimeShown keeps the window
 * open for a minimum time, and _lastTimeTryAgain keeps the connecting label up for an interval. A
 * terminated session shows the error panel without that wait.
 */
#include "startup/flow/UINetworkConnection.h"

#include "backend/user/UserManager.h"
#include "level/run/LevelManager.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(UINetworkConnection, UIWindow, LabelConnecting, PanelErrorMessage, UnableToConnect, Disconnected,
          TryAgainInterval, MinimumDisplayTime, RetryConnection)

void UINetworkConnection::OnStart() {
    _lastTimeShown = Time::RealNow() - MinimumDisplayTime;
    // Lies in the future, so the first connecting phase lasts twice as long: with an interval of 5
    // seconds, the label stays for up to 10.
    _lastTimeTryAgain = Time::RealNow() + TryAgainInterval;
    UpdateConnectionStatus();
}

void UINetworkConnection::UpdateConnectionStatus() {
    double now = Time::RealNow();
    if (!IsVisible() || now - _lastTimeShown > MinimumDisplayTime)
        SetVisible(!UserManager::BackendIsAuthenticated() && !LevelManager::Instance()->InPlay);

    bool isSignedOut = UserManager::Instance()->SessionTerminated;
    Disconnected->SetActive(isSignedOut);
    UnableToConnect->SetActive(!isSignedOut);
    bool isConnecting = !isSignedOut && now - _lastTimeTryAgain < TryAgainInterval;
    LabelConnecting->SetActive(isConnecting);
    PanelErrorMessage->SetActive(!isConnecting);
}

// A lost connection comes back by itself; only signing in anew takes a restart.
void UINetworkConnection::RetryConnection() {
    _lastTimeTryAgain = Time::RealNow();
    if (UserManager::Instance()->SessionTerminated) LoadingFlowManager::Instance()->Restart();
}

void UINetworkConnection::Submit() {
    if (PanelErrorMessage->IsActive()) RetryConnection();
}

// Whatever the argument, the connecting phase begins anew, so time spent away does not bring up
// the error panel at once.
void UINetworkConnection::OnAppPaused(bool) { _lastTimeTryAgain = Time::RealNow(); }

void UINetworkConnection::OnShow() { _lastTimeShown = Time::RealNow(); }

// The window also hides when a run begins, so the record is loaded from the server only if the
// player is authenticated.
void UINetworkConnection::OnHide() {
    if (UserManager::BackendIsAuthenticated()) UserManager::Instance()->Load(UserManager::Providers::Server);
}
