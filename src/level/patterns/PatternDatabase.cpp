/*
 * Finds the loader for a client version: the current one for this client's own, the previous one
 * if its version matches and its list has entries.
 */
#include "level/patterns/PatternDatabase.h"

#include "backend/user/GameConfigurationManager.h"

COMPONENT(PatternDatabase, Component, CurrentVersion, PreviousVersion)

PatternLoader* PatternDatabase::FindVersion(int clientVersion) const {
    if (clientVersion == GameConfigurationManager::ClientVersion) return CurrentVersion;
    // Version also initialises that loader, which gives PatternData its size before the next line
    // tests it.
    bool isPrevious = PreviousVersion->Version() == clientVersion;
    return isPrevious && !PreviousVersion->PatternData.empty() ? PreviousVersion.Get() : nullptr;
}
