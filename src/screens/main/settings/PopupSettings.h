#pragma once
#include "presentation/windows/PopupBase.h"

// The way to all settings. It comes back when one of them closes.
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

    static void Save();  // language and volumes; whenever a window that changes them hides, or the game may end

    void OnWake() override;
    void OnAppPaused(bool paused) override;

protected:
    void OnShow() override;
    void OnHide() override;
};
