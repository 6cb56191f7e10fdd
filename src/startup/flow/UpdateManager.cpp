/*
 * Counts any difference between the configured client version and this client's own as an update,
 * whichever of the two is higher.
 */
#include "startup/flow/UpdateManager.h"

#include "backend/user/GameConfigurationManager.h"
#include "engine/data/Preferences.h"
#include "platform/Device.h"

bool UpdateManager::IsUpdateAvailable() {
    return GameConfigurationManager::Instance()->CurrentClientVersion != GameConfigurationManager::ClientVersion;
}

void UpdateManager::OpenStore() { ::Device::Current().OpenAddress(Preferences::Setting("storePage")); }
