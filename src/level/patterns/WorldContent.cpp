#include "level/patterns/WorldContent.h"

#include "engine/render/ArtSets.h"
#include "level/patterns/ObjectDatabaseController.h"

void WorldContent::Load(ThemeManager::ThemeType theme, const PatternList& patterns) {
    std::shared_ptr<Texture> fill = ThemeManager::Instance()->GetFill(theme);
    ArtSets::KeepOnly(fill ? ArtSets::SetOf(fill->Name()) : "");

    const ObjectDatabaseController& database = *ObjectDatabaseController::Instance();
    for (const auto& pattern : patterns) {
        if (!pattern) continue;
        for (const auto& record : pattern->Objects)
            if (PatternObjectData::VerifyTags(0, theme, record->Tag))
                database.GetObjectTemplateById(record->TemplateId);
    }
}
