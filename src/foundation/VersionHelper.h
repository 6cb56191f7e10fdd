/*
 * Gives the application's version with a leading "v", built at the first call and kept.
 */
#pragma once
#include <string>

#include "engine/core/Application.h"
#include "foundation/Engine.h"

namespace VersionHelper {
inline const std::string& VersionString() {
    static const std::string text = "v" + Application::Version();
    return text;
}
}  // namespace VersionHelper
