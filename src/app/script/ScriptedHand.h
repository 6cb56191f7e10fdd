#pragma once
#include <string_view>

#include "engine/core/Math.h"
#include "engine/core/Steps.h"
#include "foundation/Engine.h"

// Works one of the player's devices, through the same events as the real one. Places are pixels; a step is a frame.
class ScriptedHand {
public:
    enum class Tool { Touch, Mouse, Keys, Pad };  // the last two move the mouse's pointer
    Tool Uses = Tool::Touch;

    Steps<> Press(Vector2 place);
    Steps<> MoveTo(Vector2 place);
    Steps<> Release();
    Steps<> PressBack() const;

private:
    bool SteersPointer() const { return Uses == Tool::Keys || Uses == Tool::Pad; }
    Steps<> SteerPointer(int axis, float to) const;
    void Push(int axis, float direction) const;
    void SetPressed(bool isDown) const;

    Vector2 _place{0, 0};
};
