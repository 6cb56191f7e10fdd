#pragma once
#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Toggle : public Selectable {
public:
    bool IsChecked() const { return _isChecked; }
    void SetChecked(bool checked);  // a change runs the listeners at once, also from code
    void SetCheckedSilently(bool checked);
    Ref<Graphic> CheckMark;  // shown while checked
    Binding OnChanged;
    Notice<bool> Changed;
    Binding OnClick;  // the click alone, after the change
    Notice<> Clicked;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnWake() override;

private:
    REFLECTS(Toggle);
    bool _isChecked = false;
};

}  // namespace engine
