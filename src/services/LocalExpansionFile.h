#pragma once
#include "platform/ExpansionFile.h"

// This computer has everything from the start. With "ExpansionFile": {"late": n} among the services of
// the settings, the file is missing for n seconds, as on a phone that still has to fetch it.
class LocalExpansionFile final : public ExpansionFile {
public:
    bool IsNeeded() const override;
    std::optional<std::string> Folder() const override;
    std::string MainFile(const std::optional<std::string>& folder) const override;
    void StartDownload() override {}
};
