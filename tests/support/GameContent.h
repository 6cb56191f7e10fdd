#pragma once
#include <filesystem>

#include "engine/data/Resources.h"
#include "presentation/localization/TranslationSystem.h"

// The game's own content, whatever other tests have looked into.
inline void UseGameContent() {
    auto program = std::filesystem::canonical("/proc/self/exe").parent_path();
    engine::Resources::SetRoots({program / "content", program.parent_path() / "content"});

    // Texts that were first asked for without it have stayed empty. A language that does not exist reads English anew.
    TranslationSystem& texts = TranslationSystem::Instance();
    if (!texts.HasString("Common_OK")) texts.SetLanguage(LanguageCode::nul);
}
