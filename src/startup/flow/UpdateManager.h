#pragma once

// Whether there is a newer game, and where to get it.
namespace UpdateManager {
bool IsUpdateAvailable();
void OpenStore();  // the page of the setting "storePage"
}  // namespace UpdateManager
