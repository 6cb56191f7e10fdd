/*
 * Simulates a file that has yet to arrive, from the settings and the clock alone.
 */
#include "services/LocalExpansionFile.h"

#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

bool LocalExpansionFile::IsNeeded() const { return StandIn::Of("ExpansionFile").Late > 0; }

std::optional<std::string> LocalExpansionFile::Folder() const {
    if (StandIn::Of("ExpansionFile").Fail) return {};
    return Files::DataFolder();
}

std::string LocalExpansionFile::MainFile(const std::optional<std::string>& folder) const {
    StandIn::Behaviour behaviour = StandIn::Of("ExpansionFile");
    // All three conditions must hold. With Late at 3, the path is empty until RealNow reaches 3.
    bool isThere = folder && !behaviour.Silent && Time::RealNow() >= behaviour.Late;
    return isThere ? *folder + "/main" : "";
}
