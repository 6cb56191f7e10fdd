#pragma once
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

// What a content file ties to an event: an ordered list of calls by name.
//   "OnClick": ["ShopWindow.Open", {"call": "Row.Select", "with": 3}, {"call": "Volume.SetValue", "with": "event"}]
class Binding {
public:
    using Argument = std::variant<std::monostate, bool, int, float, Vector2, Vector3, std::string, Ref<Object>>;

    struct Call {
        Ref<Object> Target;      // a component, or a scene object: then every component that has the operation
        std::string Operation;   // or "SetX" of a property
        bool PassEvent = false;  // hand on the event's own value
        Argument With;
    };
    std::vector<Call> Calls;

    // The value is converted to what the operation takes. A call that cannot be made is logged.
    void Run(const Argument& event = {}) const;
    bool IsEmpty() const { return Calls.empty(); }
};

// Calls an operation (or sets a property) by name. False when the target has none of that name.
bool CallByName(Object& target, std::string_view operation, const Binding::Argument& argument = {});

}  // namespace engine
