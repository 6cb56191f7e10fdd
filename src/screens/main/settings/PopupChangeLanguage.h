#pragma once
#include "presentation/windows/PopupBase.h"

// A button for each language, in its own words.
class PopupChangeLanguage : public PopupBase {
public:
    Ref<SceneObject> ButtonLanguageModel;  // hidden; its child "Current" marks the language that is spoken

    void OnChangeLanguageButtonPressed(SceneObject* button);

protected:
    void OnShow() override;

private:
    void CreateButtons();

    std::vector<Ref<SceneObject>> _buttons;  // in the order of the languages
};
