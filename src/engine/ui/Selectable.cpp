/*
 * Works out the state of a control and shows it by a tint, another sprite or a sunken part.
 * Pointer events merely record which pointer holds the control; OnFrame then asks for the state
 * anew, so a change of hover, selection or a group above needs no message. Enabling and disabling
 * show the state without a fade.
 */
#include "engine/ui/Selectable.h"

#include "engine/ui/Canvas.h"

ENUMERATION(engine::Selectable::Transition, None, Tint, Sprites)
RECORD(engine::Selectable::Tints, void, Normal, Highlighted, Pressed, Selected, Disabled, Multiplier, FadeTime)
RECORD(engine::Selectable::Pictures, void, Highlighted, Pressed, Selected, Disabled)
COMPONENT(engine::Selectable, engine::Component, Interactable, Look, (TargetGraphic, OptionalReference), Colors,
          Sprites, (SinkingPart, OptionalReference))

namespace engine {

bool Selectable::IsInteractable() const {
    if (!Interactable) return false;
    // The walk includes the control's own object. One group that is not interactable switches off
    // everything below it, whatever the groups between say.
    for (const SceneObject* object = &Node(); object; object = object->Parent())
        if (const Rectangle* rectangle = object->Rectangle())
            if (const CanvasGroup* group = rectangle->_parts.Group; group && !group->Interactable) return false;
    return true;
}

ControlState Selectable::State() const {
    // The order decides when several apply: a selected control that is held looks pressed, and a
    // selected one below the mouse does not look highlighted.
    if (!IsInteractable()) return ControlState::Disabled;
    if (IsPressed()) return ControlState::Pressed;
    if (IsSelected()) return ControlState::Selected;
    return Pointers::Hovered() == &Node() ? ControlState::Highlighted : ControlState::Normal;
}

// ---- look ----------------------------------------------------------------------------------------------------

void Selectable::ShowState(bool atOnce) {
    constexpr float SinkDepth = 4;
    const ControlState state = State();
    // Written every frame as an absolute place, so the part must be laid out to rest at an
    // anchored position of zero.
    if (SinkingPart) SinkingPart->SetAnchoredPosition({0, state == ControlState::Pressed ? -SinkDepth : 0});
    if (Look == Transition::None) return;
    Graphic* graphic = TargetGraphic ? TargetGraphic.Get() : Rectangle::Of(Node())._parts.Graphic;
    if (!graphic) return;

    if (Look == Transition::Sprites) {
        // Indexed by the number of the state, as are the tints below: both lists must keep the
        // order of ControlState.
        const std::shared_ptr<Sprite>* pictures[] = {nullptr, &Sprites.Highlighted, &Sprites.Pressed, &Sprites.Selected,
                                                     &Sprites.Disabled};
        auto* image = dynamic_cast<Image*>(graphic);
        if (image) image->ShowInstead(state == ControlState::Normal ? nullptr : *pictures[int(state)]);
        return;
    }
    const Color* tints[] = {&Colors.Normal, &Colors.Highlighted, &Colors.Pressed, &Colors.Selected, &Colors.Disabled};
    const Color& tint = *tints[int(state)];
    const float m = Colors.Multiplier;
    const Color wanted{tint.R * m, tint.G * m, tint.B * m, tint.A * m};
    // OnFrame comes here every frame, but a fade is started only when the wanted tint is a new
    // one.
    if (wanted == _shownTint && !atOnce) return;
    _shownTint = wanted;
    graphic->FadeTint(wanted, atOnce ? 0 : Colors.FadeTime);
}

void Selectable::OnEnabled() {
    // A press left standing would make OnPointerDown refuse all later ones.
    _pressed = _pressed && Pointers::IsHolding(_pointer, Node());  // it may have been let go meanwhile
    ShowState(true);
}
void Selectable::OnFrame() { ShowState(false); }
void Selectable::OnDisabled() { ShowState(true); }

// ---- pressing --------------------------------------------------------------------------------------------------

bool Selectable::Handles(PointerEvent::Kind kind) const {
    return kind == PointerEvent::Kind::Down || kind == PointerEvent::Kind::Up;
}

void Selectable::OnPointerDown(const PointerEvent& event) {
    // The first pointer keeps the control; others are ignored until it is released.
    if (_pressed || !IsInteractable()) return;
    _pressed = true;
    _pointer = event.Pointer;
}

void Selectable::OnPointerUp(const PointerEvent& event) {
    if (event.Pointer == _pointer) _pressed = false;
}

}  // namespace engine
