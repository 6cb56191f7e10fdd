#include "support/CleanSlate.h"

#include "presentation/localization/TranslationSystem.h"
#include "support/GameContent.h"

// Texts that were first asked for without the game's content have stayed empty; a test may have laid others over them.
static const bool areTextsPutBack = AfterEachTest([] {
    TranslationSystem& texts = TranslationSystem::Instance();
    if (texts.HasString("Common_OK") && !texts.HasOverrides(texts.Language())) return;
    UseGameContent();
    texts.SetOverrides({});
    texts.SetLanguage(LanguageCode::nul);  // a language that does not exist reads English anew
});
