#pragma once
#include "presentation/widgets/UIToggle.h"

// Toggles of which one is selected.
class UIToggleGroup : public Component {
public:
    Ref<UIToggle> DefaultToggle;
    bool AlwaysOpenOnDefault = false;  // each time the group is switched on
    bool CanSelectNone = false;
    bool AutoFindToggles = true;  // all below that are active at the start

    Notice<UIToggle*> OnToggleChange;  // the selected one or none; also when it is selected again

    UIToggle* Selected() const { return _selected; }
    void OnToggleEvent(UIToggle* selected);
    void AddToggle(UIToggle* toggle);
    void RemoveToggle(UIToggle* toggle);

    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Select(UIToggle* toggle);

    std::vector<Ref<UIToggle>> _toggles;
    Ref<UIToggle> _selected;
};
