/*
 * Hands out the physics settings of physics.json, which stay in memory once read; the defaults of
 * the struct serve until then.
 */
#include "engine/physics/PhysicsSettings.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

const PhysicsSettings& PhysicsSettings::Get() {
    static PhysicsSettings settings;
    if (settings.AreRead) return settings;
    try {
        settings = Json::Deserialize<PhysicsSettings>(Resources::ReadFile("physics.json"));
        // Raised after a successful read only, so a failure leads to another try at the next call.
        settings.AreRead = true;
    } catch (const std::exception& error) {
        Log::ErrorOnce("physics.json: {}", error.what());
    }
    return settings;
}

}  // namespace engine

using engine::PhysicsSettings;
RECORD(PhysicsSettings::Layer, void, Number, Meets)
RECORD(PhysicsSettings, void, Gravity, VelocityIterations, PositionIterations, Layers)
