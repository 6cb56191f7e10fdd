#pragma once
#include "level/objects/LevelObject.h"

// The scene's templates, by the names that pattern files use.
class ObjectDatabaseController : public Component {
public:
    std::vector<Ref<LevelObject>> Objects;

    static ObjectDatabaseController* Instance();  // or none
    LevelObject* GetObjectTemplateById(std::string_view id) const;
};
