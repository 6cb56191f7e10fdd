/*
 * Reads what the named axes and buttons stand for from input.json, at the first call of Get, and
 * keeps it. The content check calls Get too, so that a bad file is reported there.
 */
#include "engine/input/InputBindings.h"

#include "engine/core/ContentCheck.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

const InputBindings& InputBindings::Get() {
    static std::optional<InputBindings> bindings;
    static const InputBindings none;
    if (bindings) return *bindings;
    // A broken file leaves empty bindings in place and is not read again; after a missing one, the
    // next call tries anew.
    try {
        return bindings.emplace(
            Json::FromTree<InputBindings>(Json::Parse(Resources::ReadFile("input.json"), "input.json")));
    } catch (const std::exception& error) {
        ContentProblem::Report({"input.json", "", error.what()});
        // A missing file may still come with another content folder; a broken one stays broken.
        return Resources::FindFile("input.json").empty() ? none : bindings.emplace();
    }
}

static const bool isChecked = [] {
    ContentCheck::Add([] {
        if (!Resources::FindFile("input.json").empty()) InputBindings::Get();
    });
    return true;
}();

}  // namespace engine

using namespace engine;
RECORD(InputBindings::Axis, void, Negative, Positive, PadNegative, PadPositive, Pad, Wheel, DeadZone)
RECORD(InputBindings::Button, void, Keys, Pad)
RECORD(InputBindings, void, Axes, Buttons)
