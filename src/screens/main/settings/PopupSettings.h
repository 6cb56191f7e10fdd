#pragma once
#include "presentation/windows/PopupBase.h"

// The way to all settings. It comes back when one of them closes, and saves language and volumes whenever it hides.
class PopupSettings : public PopupBase {
public:
    Ref<SceneObject> ButtonReplayTutorial;
    Ref<RichTextLabel> LabelVersion;

    void OpenAudioSettings();
    void OpenControls();
    void OpenLanguageSelectionPopup();
    void OpenAccountLink();
    void OpenAchievements();
    void OpenLeaderboards();
    void OpenPrivacy();
    void OpenSupport();
    void OpenCredits();
    void ReplayTutorial();

    void OnWake() override;

protected:
    void OnShow() override;
    void OnHide() override;
};
