/*
 * Places an element at the first character of a label, late in the frame, either in each one or
 * when the text has changed.
 */
#include "presentation/widgets/UIPlaceAroundLabel.h"

#include "presentation/widgets/RichTextLabelExtensions.h"

COMPONENT(UIPlaceAroundLabel, Component, UIToPlace, Label, Alignment, Offset, RealignOnTextChange, AlwaysAlign)

void UIPlaceAroundLabel::OnLateFrame() {
    if (AlwaysAlign || (RealignOnTextChange && Label->Text() != _oldText)) Place();
}

void UIPlaceAroundLabel::Place() {
    _oldText = Label->Text();
    // Without a character the search would return zero and send the element to the world's origin,
    // so it stays where it is.
    if (Label->CharacterCount() == 0) return;
    const Vector2 anchor = RichTextLabelExtensions::FindCharacterPosition(*Label, 0, TextAlignment::Left);
    const Vector2 share = RichTextLabelExtensions::ShareOf(Alignment);
    // Moves the element by half its size: one of 40 by 20 set to TopLeft goes 20 right and 10 up.
    const Vector2 side = UIToPlace->SizeDelta() * Vector2(0.5f - share.x, share.y - 0.5f);
    // In the element's own units: a canvas is not of the world's scale on every screen.
    UIToPlace->Node().SetPosition(anchor + UIToPlace->Node().VectorToWorld(side + Offset));
}
