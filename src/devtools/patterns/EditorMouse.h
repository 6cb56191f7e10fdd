#pragma once
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "foundation/Engine.h"

// The mouse as the tools for patterns see it.
namespace EditorMouse {
constexpr int Left = 0, Right = 1, Middle = 2;

inline Vector2 MouseWorldPosition() { return Camera::Main()->ToWorld(Input::MousePosition()); }
}  // namespace EditorMouse
