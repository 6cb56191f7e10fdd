/*
 * Loads the templates and pictures of a world in small steps, and shrinks the kept pictures again
 * afterwards. The step form lets the caller decide how much is done in one frame.
 */
#include "level/patterns/WorldContent.h"

#include "engine/core/Loop.h"
#include "engine/render/ArtMemory.h"
#include "level/patterns/ObjectDatabaseController.h"

Steps<> WorldContent::Load(ThemeManager::ThemeType theme, PatternList patterns) {
    const ObjectDatabaseController& database = *ObjectDatabaseController::Instance();
    // The result is dropped; the call is made for the reading that it causes.
    ThemeManager::Instance()->GetBackground(theme);
    co_yield Empty;
    for (const auto& pattern : patterns) {
        if (!pattern) continue;
        for (const auto& record : pattern->Objects) {
            // Difficulty 0 asks for no difficulty bits, so the theme bit alone decides: for Vape
            // the tag must contain 512.
            if (!PatternObjectData::VerifyTags(0, theme, record->Tag)) continue;
            database.GetObjectTemplateById(record->TemplateId);
            co_yield Empty;
        }
    }

    // The large pictures of single hazards follow when they are first seen.
    std::vector<std::string> folders{"pages/world", "pages/hazards", "hud", "pages/ui", "pages/icons"};
    // The fill's folder is its name up to the last slash: "a/b/c" gives "a/b".
    if (std::shared_ptr<Texture> fill = ThemeManager::Instance()->GetFill(theme))
        folders.push_back(fill->Name().substr(0, fill->Name().rfind('/')));
    co_yield ArtMemory::KeepOnly(std::move(folders));
}

Task WorldContent::LoadWhileFramesGoOn(ThemeManager::ThemeType theme, PatternList patterns) {
    // Steps run on until the frame's time is spent. The wait below then covers pictures that are
    // still being read after the last step.
    for (Steps<> content = Load(theme, std::move(patterns)); content.Next();)
        if (!Loop::HasTimeLeft()) co_await NextFrame();
    while (ArtMemory::IsReading()) co_await NextFrame();
}

void WorldContent::Unload() { ArtMemory::KeepOnly({"pages/ui", "pages/icons"}).Drain(); }
