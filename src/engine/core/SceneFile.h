#pragma once
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/core/Steps.h"

// Scenes and templates from their JSON files.
namespace engine {

class SceneFile {
public:
    static bool HasScene(std::string_view name);
    // Makes the root objects of `content/scenes/NAME.json`, little by little; they do not wake. Gives
    // the share that is done. What cannot be resolved is logged with file, node and name; the rest is
    // built all the same.
    static Steps<float> BuildScene(std::string name, std::vector<SceneObject*>& roots);
    // The tree of `content/templates/NAME.json`, or of one node in a file of several; never wakes.
    static SceneObject* Template(std::string_view name);
    // Forgets all templates; for tests.
    static void Clear();
};

}  // namespace engine
