/*
 * Checks the numbers of a physics material and registers the loader that makes one from a JSON
 * file.
 */
#include "engine/physics/PhysicsMaterial.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {

void Set(float& member, float value) {
    // NaN and infinity fail the first test; a refused value leaves the old one in place.
    if (std::isfinite(value) && value >= 0)
        member = value;
    else
        Log::WarningOnce("refused {} for a physics material", value);
}

// Initialising this constant runs the registration at program start, without a call from
// elsewhere.
const bool isRegistered = [] {
    Resources::Register(
        typeid(PhysicsMaterial),
        {"physics", {".json"}, [](const std::string& file, std::string_view path) {
             JsonTree values = Json::Parse(Resources::ReadFile("physics/" + std::string(path) + ".json"), file);
             // Supplies the fallback values, so the defaults are written only in the class.
             PhysicsMaterial plain;
             return std::make_shared<PhysicsMaterial>(float(Json::Number(values, "Friction", plain.Friction())),
                                                      float(Json::Number(values, "Bounciness", plain.Bounciness())));
         }});
    return true;
}();

}  // namespace

void PhysicsMaterial::SetFriction(float friction) { Set(_friction, friction); }
void PhysicsMaterial::SetBounciness(float bounciness) { Set(_bounciness, bounciness); }

}  // namespace engine
