/*
 * Each frame picks one of two looks from the button's pressed state or the override, switches the
 * sprites at once, and eases the offset and the label's alpha toward that look. A text colour
 * switches at once too, but keeps the alpha that is being faded.
 */
#include "presentation/widgets/ActionButtonVisual.h"

RECORD(ButtonVisual, void, SpritePanel, SpriteIcon, PositionOffset, TextAlpha, TextColor)
COMPONENT(ActionButtonVisual, Component, (ImagePanel, OptionalReference), (ImageIcon, OptionalReference),
          (LabelText, OptionalReference), (PositionOffsetTarget, OptionalReference), MenuClosedVisual, MenuOpenedVisual,
          MoveSpeed, TextFadeSpeed, OverrideIsPressedDown)

void ActionButtonVisual::OnFrame() {
    if (!_button) _button = Get<Button>();
    const bool isOpen = OverrideIsPressedDown || (_button && _button->IsPressed());
    const ButtonVisual& look = isOpen ? MenuOpenedVisual : MenuClosedVisual;
    if (ImagePanel) ImagePanel->SetSprite(look.SpritePanel);
    if (ImageIcon) ImageIcon->SetSprite(look.SpriteIcon);
    if (PositionOffsetTarget) {
        const Vector2 place = PositionOffsetTarget->LocalPosition();
        // The first place seen is the origin for both looks. Measured from the current place, the
        // offset would add up frame by frame.
        if (!_home) _home = place;
        // Capped at 1, so that a long frame ends on the goal and not past it: at speed 10, 0.02
        // seconds cover 0.2 of the way left, and 0.5 seconds all of it.
        const float share = std::min(Time::Delta() * MoveSpeed, 1.f);
        PositionOffsetTarget->SetLocalPosition(place + (*_home + look.PositionOffset - place) * share);
    }
    if (LabelText) {
        if (look.TextColor) LabelText->SetColor(look.TextColor->WithAlpha(LabelText->Alpha()));
        const float share = std::min(Time::Delta() * TextFadeSpeed, 1.f);
        LabelText->SetAlpha(LabelText->Alpha() + (look.TextAlpha - LabelText->Alpha()) * share);
    }
}
