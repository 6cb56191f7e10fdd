#include "level/patterns/ObjectDatabaseController.h"

COMPONENT(ObjectDatabaseController, Component, Objects)

ObjectDatabaseController* ObjectDatabaseController::Instance() {
    static Ref<ObjectDatabaseController> instance;
    if (!instance) instance = Scenes::FindFirst<ObjectDatabaseController>();
    return instance;
}

LevelObject* ObjectDatabaseController::GetObjectTemplateById(std::string_view id) const {
    for (LevelObject* object : Objects)
        if (object && object->TemplateId == id) return object;
    return nullptr;
}
