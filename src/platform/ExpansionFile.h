#pragma once
#include <optional>
#include <string>

#include "platform/Service.h"

// The large part of the game's content that some platforms deliver apart from the program.
class ExpansionFile : public Service<ExpansionFile> {
public:
    virtual ~ExpansionFile() = default;
    virtual bool IsNeeded() const = 0;                                                 // on this platform
    virtual std::optional<std::string> Folder() const = 0;                             // none without external storage
    virtual std::string MainFile(const std::optional<std::string>& folder) const = 0;  // empty while it is missing
    virtual void StartDownload() = 0;
};
