#pragma once
#include "level/objects/LevelObject.h"

class Background;

// The templates that levels are made of, by the names that pattern files use. There is no list to keep: the
// object X is `templates/objects/X.json`, a background `templates/backgrounds/NAME.json`. Each is read when it
// is first asked for.
class ObjectDatabaseController : public Component {
public:
    // These go before the files.
    std::vector<Ref<LevelObject>> Objects;
    std::vector<Ref<Background>> Backgrounds;

    static ObjectDatabaseController* Instance();  // or none

    LevelObject* GetObjectTemplateById(std::string_view id) const;     // or none
    Background* GetBackgroundTemplateById(std::string_view id) const;  // or none

    // These read no template.
    static bool HasObjectTemplate(std::string_view id);
    std::vector<std::string> ObjectIds() const;
};
