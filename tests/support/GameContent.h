#pragma once
#include <filesystem>

#include "engine/data/Resources.h"

// The game's own content, whatever other tests have looked into.
inline void UseGameContent() {
    auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
    engine::Resources::SetRoots({program / "content", program.parent_path() / "content"});
}
