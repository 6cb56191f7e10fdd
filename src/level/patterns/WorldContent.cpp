#include "level/patterns/WorldContent.h"

#include "level/patterns/ObjectDatabaseController.h"

void WorldContent::Load(ThemeManager::ThemeType theme, const PatternList& patterns) {
    const ObjectDatabaseController& database = *ObjectDatabaseController::Instance();
    for (const auto& pattern : patterns) {
        if (!pattern) continue;
        for (const auto& record : pattern->Objects)
            if (PatternObjectData::VerifyTags(0, theme, record->Tag))
                database.GetObjectTemplateById(record->TemplateId);
    }
}
