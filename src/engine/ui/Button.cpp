/*
 * Lets pointer clicks through to Click only while the button is interactable; a direct call of
 * Click skips that check.
 */
#include "engine/ui/Button.h"

COMPONENT(engine::Button, engine::Selectable, OnClick, Click)

namespace engine {

void Button::Click() {
    OnClick.Run();
    Clicked();
}

bool Button::Handles(PointerEvent::Kind kind) const {
    return kind == PointerEvent::Kind::Click || Selectable::Handles(kind);
}

void Button::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) Click();
}

}  // namespace engine
