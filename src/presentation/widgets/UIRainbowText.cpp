/*
 * Recolours the four vertices of each visible letter every late frame while the label is on, and
 * reports only real changes.
 */
#include "presentation/widgets/UIRainbowText.h"

#include "foundation/ColorGradient.h"

COMPONENT(UIRainbowText, Component, Text, RainbowColor, ColorSpeed, ColorIncrease)

void UIRainbowText::OnLateFrame() {
    if (!Text->IsOn()) return;
    _lettersColor = glm::fract(_lettersColor + Time::RealDelta() * ColorSpeed);

    std::vector<Color>& colors = Text->VertexColors();
    float phase = _lettersColor;
    bool isChanged = false;
    for (const CharacterLayout& character : Text->Characters()) {
        if (!character.Visible) continue;
        const Color color = Text->GetColor() * (RainbowColor ? ColorGradient::GetRainbowColor(phase) : White);
        isChanged |= colors[size_t(character.FirstVertex)] != color;
        std::fill_n(colors.begin() + character.FirstVertex, 4, color);
        // The phase falls along the text while the first letter's rises with time, so colours
        // travel towards the end; fract turns -0.015 into 0.985.
        phase = glm::fract(phase - ColorIncrease);
    }
    if (isChanged) Text->ColorsChanged();
}
