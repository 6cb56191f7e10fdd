#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/data/OrderedMap.h"

namespace engine {

// What `content/physics.json` says.
struct PhysicsSettings {
    struct Layer {
        int Number = 0;
        std::vector<std::string> Meets;  // named by one of two layers is enough
    };

    Vector2 Gravity{0, -300};                            // units per second²
    int VelocityIterations = 8, PositionIterations = 3;  // of the solver
    OrderedMap<std::string, Layer> Layers{{"Default", {0, {"Default"}}}};
    bool AreRead = false;  // not while the file is missing

    static const PhysicsSettings& Get();
};

}  // namespace engine
