#pragma once
#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/Selectable.h"

namespace engine {

// A click is press and release on the same button without a drag between.
class Button : public Selectable {
public:
    Binding OnClick;   // of the file; run first
    Notice<> Clicked;  // run-time listeners
    virtual void Click();

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace engine
