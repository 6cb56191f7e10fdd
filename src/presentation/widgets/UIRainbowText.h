#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Lets a rainbow wander through the letters of a label, also while the game stands still.
class UIRainbowText : public Component {
public:
    Ref<RichTextLabel> Text;
    bool RainbowColor = true;      // else the letters have the label's own colour
    float ColorSpeed = 0.35f;      // cycles per second
    float ColorIncrease = 0.025f;  // of a cycle, from letter to letter

    void OnLateFrame() override;

private:
    float _lettersColor = 0;  // the phase of the first letter
};
