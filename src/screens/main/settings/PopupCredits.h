#pragma once
#include "presentation/windows/PopupBase.h"

// Whose work the game stands on. A tap on a link opens it.
class PopupCredits : public PopupBase, public PointerHandler {
public:
    Ref<RichTextLabel> LabelCredits;

    bool Handles(PointerEvent::Kind kind) const override { return kind == PointerEvent::Kind::Click; }
    void OnPointerClick(const PointerEvent& event) override;
};
