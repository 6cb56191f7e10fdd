#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class UIToggleGroup;

// Shows the state of a toggle on other elements. In a group, the selected one is the one that is on.
class UIToggle : public Component {
public:
    struct TogglableElement {
        Ref<SceneObject> ObjectToShow;
        bool ShowOnToggledOn = true;  // else while it is off
        Ref<engine::Image> Image;
        std::vector<Ref<RichTextLabel>> Texts;
        std::shared_ptr<Sprite> OnSprite, OffSprite;
        Color OnColor = White, OffColor = White;  // of the image and the texts
    };
    std::vector<TogglableElement> TogglableElements;
    Binding OnToggled;      // with the new state
    std::string Parameter;  // for the screen that owns the toggle
    Ref<UIToggleGroup> Group;

    engine::Toggle* Toggle();
    bool IsToggled();
    void SetActiveToggle();  // selects it in its group
    void DisableToggle();
    virtual void UpdateVisuals();

    void OnWake() override { UpdateVisuals(); }

private:
    void OnToggle(bool isOn);

    Ref<engine::Toggle> _toggle;
};
