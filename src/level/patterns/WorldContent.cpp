#include "level/patterns/WorldContent.h"

#include "engine/render/ArtMemory.h"
#include "level/patterns/ObjectDatabaseController.h"

void WorldContent::Load(ThemeManager::ThemeType theme, const PatternList& patterns) {
    // The large pictures of single hazards follow when they are first seen.
    std::vector<std::string> folders{"pages/world", "pages/hazards", "hud", "pages/ui", "pages/icons"};
    if (std::shared_ptr<Texture> fill = ThemeManager::Instance()->GetFill(theme))
        folders.push_back(fill->Name().substr(0, fill->Name().rfind('/')));
    ArtMemory::KeepOnly(std::move(folders));

    const ObjectDatabaseController& database = *ObjectDatabaseController::Instance();
    for (const auto& pattern : patterns) {
        if (!pattern) continue;
        for (const auto& record : pattern->Objects)
            if (PatternObjectData::VerifyTags(0, theme, record->Tag))
                database.GetObjectTemplateById(record->TemplateId);
    }
}

void WorldContent::Unload() { ArtMemory::KeepOnly({"pages/ui", "pages/icons"}); }
