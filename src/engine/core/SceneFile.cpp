#include "engine/core/SceneFile.h"

namespace engine {
bool SceneFile::BuildScene(std::string_view, std::vector<SceneObject*>&) { return false; }
SceneObject* SceneFile::Template(std::string_view) { return nullptr; }
void SceneFile::Clear() {}
}  // namespace engine
