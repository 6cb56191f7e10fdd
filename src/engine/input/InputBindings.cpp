#include "engine/input/InputBindings.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

const InputBindings& InputBindings::Get() {
    static const InputBindings bindings = [] {
        try {
            return Json::Deserialize<InputBindings>(Resources::ReadFile("input.json"));
        } catch (const std::exception& error) {
            Log::Error("input.json: {}", error.what());
            return InputBindings();
        }
    }();
    return bindings;
}

}  // namespace engine

using namespace engine;
RECORD(InputBindings::Axis, void, Negative, Positive, PadNegative, PadPositive, Pad, Wheel, DeadZone, YieldsToFinger)
RECORD(InputBindings::Button, void, Keys, Pad)
RECORD(InputBindings, void, Axes, Buttons, PadKeys)
