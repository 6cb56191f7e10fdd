#pragma once
#include "backend/request/SocialServices.h"
#include "engine/ui/Controls.h"
#include "engine/ui/RichTextLabel.h"
#include "foundation/Engine.h"

class ConsentCheck;

// The screen in front of the loading flow: its progress, or one panel at a time when the flow needs the player.
class UILoading : public Component {
public:
    Ref<RichTextLabel> LabelProgress, LabelVersion;
    Ref<Image> ProgressFill;
    float FillSpeed = 2;  // whole bars a second
    Ref<SceneObject> PanelLoading;
    Ref<SceneObject> PanelRecover;       // new game, or an account from elsewhere
    Ref<SceneObject> PanelLoginService;  // from where
    Ref<SceneObject> ButtonGooglePlay, ButtonGameCenter;
    Ref<ConsentCheck> PanelConsent;
    Ref<SceneObject> PanelError, PanelRecoverError, PanelVersionFail;
    Ref<RichTextLabel> PanelErrorText, RecoverErrorMessage;

    // ---- buttons ----
    void OnNewGameClicked();
    void OnRecoverClicked() { ShowOnly(*PanelLoginService); }
    void OnBackClicked() { ShowOnly(*PanelRecover); }
    void OnClickGooglePlay() { Recover(SocialServices::Services::GooglePlay); }
    void OnClickGameCenter() { Recover(SocialServices::Services::GameCenter); }
    void OnClickFacebook() { Recover(SocialServices::Services::Facebook); }
    void OnClickGuest() { Recover(SocialServices::Services::Guest); }
    void OnRecoveryErrorOkClicked();
    void OnConsentOkClicked();
    void RetryConnection();
    void OpenStore();

    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateLoadingStatus();
    void ManageKeys();
    void PressMainButton();
    void ChoosePanel();
    void HandleLoadingError(const Failure& error);
    void HandleRecoveryError(const Failure& error);
    void Recover(SocialServices::Services service);
    void ShowLoadingPanel() { ShowOnly(*PanelLoading); }
    void ShowOnly(const SceneObject& panel);

    float _lastProgress = -1;
    double _keysFrom = 0;  // real time: a second press was meant for the panel before
    bool _isRecoverShown = false;
    // As the flow stood in the frame before: each is shown when it begins.
    bool _hadLoadingError = false, _hadClientNeedUpdate = false;
};
