#include "engine/physics/PhysicsSettings.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

const PhysicsSettings& PhysicsSettings::Get() {
    static const PhysicsSettings settings = [] {
        try {
            return Json::Deserialize<PhysicsSettings>(Resources::ReadFile("physics.json"));
        } catch (const std::exception& error) {
            Log::Error("physics.json: {}", error.what());
            return PhysicsSettings();
        }
    }();
    return settings;
}

}  // namespace engine

using engine::PhysicsSettings;
RECORD(PhysicsSettings::Layer, void, Number, Meets)
RECORD(PhysicsSettings, void, Gravity, VelocityIterations, PositionIterations, Layers)
