/*
 * Resizes the panel late in the frame when the label's text differs from the one last fitted.
 */
#include "presentation/widgets/HeightFitter.h"

COMPONENT(HeightFitter, Component, Label, MinHeight, MaxHeight)

void HeightFitter::OnLateFrame() {
    if (Label->Text() == _fittedText) return;
    _fittedText = Label->Text();

    Rectangle& panel = Rectangle::Of(Node());
    const Vector2 room = Label->Rectangle().Size();
    // The space around the label is kept: a panel of 100 with a label of 80 and text 130 high
    // becomes 150.
    const float margin = panel.Height() - room.y;
    const float wanted = std::ceil(Label->TextSize(room.x).y) + margin;
    panel.SetSize({panel.Width(), std::clamp(wanted, MinHeight, MaxHeight)});
}
