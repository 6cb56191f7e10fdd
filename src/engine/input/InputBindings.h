/*
 * Holds, for each name of an axis or button, the keys and pad controls behind it, which Input
 * looks up when asked by name.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/input/InputEvent.h"

namespace engine {

// What the named axes and buttons stand for: content/input.json.
struct InputBindings {
    struct Axis {
        std::vector<KeyCode> Negative, Positive;
        std::vector<PadButton> PadNegative, PadPositive;
        std::vector<engine::PadAxis> Pad;
        bool Wheel = false;
        // An axis value must exceed this in size; exactly 0.2 or -0.2 gives nothing.
        float DeadZone = 0.2f;
    };
    struct Button {
        std::vector<KeyCode> Keys;
        std::vector<PadButton> Pad;
    };
    OrderedMap<std::string, Axis> Axes;
    OrderedMap<std::string, Button> Buttons;

    static const InputBindings& Get();
};

}  // namespace engine
