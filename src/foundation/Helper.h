#pragma once
#include <fmt/format.h>

#include "engine/core/SceneObject.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Pointer.h"
#include "foundation/Engine.h"

namespace Helper {
// One option per item, with its text.
template <class List>
void InitDropdown(Dropdown& dropdown, const List& list) {
    dropdown.Options.clear();
    for (const auto& item : list) dropdown.Options.push_back(fmt::format("{}", item));
}
inline bool IsPointerOverUIObject() { return Pointers::IsOverElement(); }
}  // namespace Helper

namespace Utils {
inline SceneObject* CreateChildSceneObject(SceneObject* parent, std::string name) {
    return SceneObject::Create(std::move(name), parent);
}
}  // namespace Utils
