#pragma once
#include <memory>

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace engine {

enum class ControlState { Normal, Highlighted, Pressed, Selected, Disabled };

// What all controls share: whether they may be used, and a look that follows their state.
class Selectable : public Component, public PointerHandler {
public:
    bool Interactable = true;
    bool IsInteractable() const;  // with every group above
    enum class Transition { None, Tint, Sprites } Look = Transition::Tint;
    Ref<Graphic> TargetGraphic;  // none: the one on this object
    struct Tints {
        Color Normal = White, Highlighted = White, Pressed{0.78f, 0.78f, 0.78f, 1}, Selected = White,
              Disabled{0.78f, 0.78f, 0.78f, 0.5f};
        float Multiplier = 1;
        float FadeTime = 0.1f;  // seconds
    } Colors;
    struct Pictures {  // none: the picture of the normal state
        std::shared_ptr<Sprite> Highlighted, Pressed, Selected, Disabled;
    } Sprites;
    Ref<Rectangle> SinkingPart;  // goes down with a press, such as the label on a thick button

    ControlState State() const;
    virtual bool IsSelected() const { return Pointers::Selected() == &Node(); }
    bool IsPressed() const { return _pressed && IsOn(); }  // while the pointer that pressed is held, also elsewhere

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    bool _pressed = false;
    int _pointer = 0;

private:
    void ShowState(bool atOnce);
    Color _shownTint = White;
};

}  // namespace engine
