#pragma once
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

// Scenes and templates from their JSON files.
namespace engine {

class SceneFile {
public:
    // The root objects of `content/scenes/NAME.json`, built but not woken. What cannot be resolved is
    // logged with file, node and name; the rest is built all the same. False: no such scene.
    static bool BuildScene(std::string_view name, std::vector<SceneObject*>& roots);
    // The tree of `content/templates/NAME.json`, or of one node in a file of several; never wakes.
    static SceneObject* Template(std::string_view name);
    // Forgets all templates; for tests.
    static void Clear();
};

}  // namespace engine
