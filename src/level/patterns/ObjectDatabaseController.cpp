/*
 * Finds templates of level objects and backgrounds by id, first among those listed on the
 * component and then among the template files. A listed template thus goes before a file of the
 * same id. HasObjectTemplate looks at the files alone, while ObjectIds gathers both.
 */
#include "level/patterns/ObjectDatabaseController.h"

#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"
#include "level/background/Background.h"

COMPONENT(ObjectDatabaseController, Component, Objects, Backgrounds)

namespace {
constexpr std::string_view ObjectFolder = "objects", BackgroundFolder = "backgrounds";

bool HasTemplateFile(std::string_view folder, std::string_view name) {
    return Resources::Exists(typeid(TextAsset), fmt::format("templates/{}/{}", folder, name));
}

template <class T>
T* TemplateFromFile(std::string_view folder, std::string_view name) {
    // Asks for the file first, so an unknown name gives null without trying to load anything. The
    // component must sit on the template's first node.
    SceneObject* root = HasTemplateFile(folder, name) ? Scenes::Template(fmt::format("{}/{}", folder, name)) : nullptr;
    return root ? root->Get<T>() : nullptr;
}

std::vector<std::string> ObjectFiles() {
    std::vector<std::string> names = Resources::List(typeid(TextAsset), fmt::format("templates/{}", ObjectFolder));
    // Leaves what follows the last slash: "templates/objects/rock" becomes "rock". Without a
    // slash, rfind gives npos, and adding 1 wraps it to 0, so nothing is cut.
    for (std::string& name : names) name.erase(0, name.rfind('/') + 1);
    return names;
}

void CheckObjectFiles() {
    for (const std::string& id : ObjectFiles()) {
        const auto* object = TemplateFromFile<LevelObject>(ObjectFolder, id);
        // A file is found by its name, a listed object by its TemplateId; only if both agree does
        // an object's own id lead back to its file.
        if (object && object->TemplateId == id) continue;
        ContentProblem::Report({fmt::format("templates/{}/{}.json", ObjectFolder, id), "",
                                "its first node must be a level object with the file's name as its TemplateId"});
    }
}
// The constant exists for its initialiser, which registers the check while statics are set up.
const bool areObjectFilesChecked = (ContentCheck::Add(CheckObjectFiles), true);
}  // namespace

ObjectDatabaseController* ObjectDatabaseController::Instance() {
    static Ref<ObjectDatabaseController> instance;
    // Looks again whenever the reference is empty, so a controller that has gone is replaced by
    // the next one found.
    if (!instance) instance = Scenes::FindFirst<ObjectDatabaseController>();
    return instance;
}

LevelObject* ObjectDatabaseController::GetObjectTemplateById(std::string_view id) const {
    for (LevelObject* object : Objects)
        if (object && object->TemplateId == id) return object;
    return TemplateFromFile<LevelObject>(ObjectFolder, id);
}

Background* ObjectDatabaseController::GetBackgroundTemplateById(std::string_view id) const {
    // Backgrounds go by the name of their node, not by a TemplateId.
    for (Background* background : Backgrounds)
        if (background && background->Node().Name() == id) return background;
    return TemplateFromFile<Background>(BackgroundFolder, id);
}

bool ObjectDatabaseController::HasObjectTemplate(std::string_view id) { return HasTemplateFile(ObjectFolder, id); }

std::vector<std::string> ObjectDatabaseController::ObjectIds() const {
    // An id that is both a file and listed appears twice.
    std::vector<std::string> ids = ObjectFiles();
    for (const LevelObject* object : Objects)
        if (object) ids.push_back(object->TemplateId);
    return ids;
}
