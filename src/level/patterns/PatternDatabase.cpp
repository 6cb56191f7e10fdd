#include "level/patterns/PatternDatabase.h"

#include "backend/user/GameConfigurationManager.h"

COMPONENT(PatternDatabase, Component, CurrentVersion, PreviousVersion)

PatternLoader* PatternDatabase::FindVersion(int clientVersion) const {
    if (clientVersion == GameConfigurationManager::ClientVersion) return CurrentVersion;
    return PreviousVersion->Version() == clientVersion ? PreviousVersion.Get() : nullptr;
}
