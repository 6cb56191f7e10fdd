/*
 * Draws the state of the loading flow and passes the player's choices back to it. In a frame the
 * keys are read first, then the bar moves, then at most one panel is chosen; two flags saved at
 * the end let an error or a needed update open its panel once, as it begins. Panel changes go
 * through ShowOnly, which also holds back the keys for a moment. Handlers that steer the flow tell
 * it first and change the panel afterwards.
 */
#include "screens/main/UILoading.h"

#include "backend/request/Contract.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/text/Font.h"
#include "foundation/VersionHelper.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/windows/WindowRegistry.h"
#include "screens/main/settings/PopupLinkSettings.h"
#include "startup/consent/ConsentCheck.h"
#include "startup/consent/ConsentManager.h"
#include "startup/flow/LoadingFlowManager.h"
#include "startup/flow/UpdateManager.h"

COMPONENT(UILoading, Component, LabelProgress, LabelVersion, ProgressFill, FillSpeed, PanelLoading, PanelRecover,
          PanelLoginService, ButtonGooglePlay, ButtonGameCenter, PanelConsent, PanelError, PanelRecoverError,
          PanelVersionFail, PanelErrorText, RecoverErrorMessage, OnNewGameClicked, OnRecoverClicked, OnBackClicked,
          OnClickGooglePlay, OnClickGameCenter, OnClickFacebook, OnClickGuest, OnRecoveryErrorOkClicked,
          OnConsentOkClicked, RetryConnection, OpenStore)

namespace {

LoadingFlowManager& LoadingFlow() { return *LoadingFlowManager::Instance(); }

// Picks the text by code: trouble with a login service names that service and adds the error code,
// a missing connection gets a plain sentence, and the rest is decided below.
std::string RecoveryErrorText(const Failure& error) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    const std::string service = PopupLinkSettings::GetServiceName(LoadingFlow().CurrentLoginService());
    switch (error.Code) {
        case FailureCodes::Social_GooglePlay_FailedToConnect:
        case FailureCodes::Social_GooglePlay_FailedToGetToken:
        case FailureCodes::Social_GooglePlay_FailedToGetAuthCode:
        case FailureCodes::Social_Facebook_FailedToInitialize:
        case FailureCodes::Social_Facebook_FailedToGetToken:
        case FailureCodes::Social_GameCenter_FailedToInitialize:
        case FailureCodes::Social_GameCenter_FailedToGetSignature:
            return texts.FormatString("UILoading_RecoverErrorSocial", {service}) + GetErrorCodeString(error);
        case FailureCodes::NoInternetConnection:
        case FailureCodes::NoInternetConnectionOnLoad: return texts.GetString("UILoading_NoInternet");
        default: break;
    }
    // The SDK's code covers more than one failure, so the message must also hold this marker
    // before the player is told that there is no game. Without it the error's own text is shown.
    bool hasNoGame = error.Code == FailureCodes::BackendSdk_Error &&
                     error.Message.find(Backend::IdentityOfNobody) != std::string::npos;
    if (!hasNoGame) return ToString(error);
    return texts.FormatString("UILoading_RecoverNoGamePrompt", {service}) + GetErrorCodeString(error);
}

}  // namespace

void UILoading::OnStart() {
    MusicManager::Instance()->PlayMusic("Main");
    LabelVersion->SetText(VersionHelper::VersionString());
    ButtonGameCenter->SetActive(false);
    // Finding the system's font for such letters takes about a frame, which the list of languages cannot spare.
    Font::Default()->For(U'文');
}

void UILoading::OnFrame() {
    // Keys come before the choice of panel, so a press answers the panel that stood on the screen
    // when the frame began.
    ManageKeys();
    UpdateLoadingStatus();
    ChoosePanel();
    // Saved last, because ChoosePanel compares with the frame before. An error that lasts ten
    // frames counts as new in the first only.
    _hadLoadingError = LoadingFlow().HasError();
    _hadClientNeedUpdate = LoadingFlow().ClientUpdateNeeded();
}

void UILoading::UpdateLoadingStatus() {
    float progress = LoadingFlow().LoadingProgress();
    // The bar rises by at most FillSpeed times the real frame time, but falls at once when
    // progress does. At speed 2 and a frame of 0.02 s it gains no more than 0.04.
    ProgressFill->SetFillAmount(std::min(progress, ProgressFill->FillAmount() + FillSpeed * Time::RealDelta()));
    // The text is made only when progress has changed. The field starts at -1, so a first progress
    // of 0 is drawn too.
    if (progress == std::exchange(_lastProgress, progress)) return;
    // Rounded up and capped: 0.301 gives 31, and 0.991 already gives 100.
    int percent = std::min(int(std::ceil(progress * 100)), 100);
    LabelProgress->SetText(TranslationSystem::Instance().FormatString("UILoading_Progress", {percent}));
}

// ---- panels ----

void UILoading::ChoosePanel() {
    const LoadingFlowManager& flow = LoadingFlow();
    // He stays new until the program ends, also when the game starts over in between.
    bool hasToChoose = UserManager::Instance()->IsNewUser && flow.IsWaitingForChoice();
    // True only in the frame in which an error begins. RetryConnection clears the flag, so that a
    // failure right after a retry counts as new.
    bool hasNewError = flow.HasError() && !_hadLoadingError;

    // The first match wins. The flag is touched only when a choice is due, so this branch opens
    // the recover panel once in the life of the component. Consent comes last and only replaces
    // the loading panel, so it never takes the place of a panel that still waits for the player.
    if (hasToChoose && !std::exchange(_isRecoverShown, true))
        ShowOnly(*PanelRecover);
    else if (flow.ClientUpdateNeeded() && !_hadClientNeedUpdate)
        ShowOnly(*PanelVersionFail);
    else if (hasNewError && flow.HasRecoveryError())
        HandleRecoveryError(*flow.Error());
    else if (hasNewError)
        HandleLoadingError(*flow.Error());
    else if (ConsentManager::Instance()->ShouldRequestAnalyticsConsent && PanelLoading->IsActive())
        ShowOnly(PanelConsent->Node());
}

void UILoading::HandleLoadingError(const Failure& error) {
    bool isOffline = error.Code == FailureCodes::NoInternetConnectionOnLoad;
    const char* key = isOffline ? "UILoading_NoInternet" : "UINetworkConnection_NoConnection";
    PanelErrorText->SetText(TranslationSystem::Instance().GetString(key));
    ShowOnly(*PanelError);
}

void UILoading::HandleRecoveryError(const Failure& error) {
    RecoverErrorMessage->SetText(RecoveryErrorText(error));
    ShowOnly(*PanelRecoverError);
}

void UILoading::ShowOnly(const SceneObject& panel) {
    // Panels are compared by address, so the argument has to be one of these seven nodes. With
    // another one they would all be switched off.
    for (SceneObject* one : {PanelLoading.Get(), PanelRecover.Get(), PanelLoginService.Get(), &PanelConsent->Node(),
                             PanelError.Get(), PanelRecoverError.Get(), PanelVersionFail.Get()})
        one->SetActive(one == &panel);
    // Only ManageKeys looks at this time; the button handlers themselves do not wait for it.
    _keysFrom = Time::RealNow() + WindowRegistry::DoublePressTime;
}

// ---- buttons ----

void UILoading::ManageKeys() {
    if (Time::RealNow() < _keysFrom) return;
    if (Input::IsButtonDown("Submit")) PressMainButton();
    if (Input::IsButtonDown("Back") && PanelLoginService->IsActive()) OnBackClicked();
}

// One panel is active at a time, so the order hardly matters. The choice of login service is not
// listed: it has no main button, and Submit does nothing there.
void UILoading::PressMainButton() {
    if (PanelRecover->IsActive()) return OnNewGameClicked();
    // While the OK button is locked, Submit runs through the remaining tests and has no effect.
    if (PanelConsent->Node().IsActive() && PanelConsent->ButtonOk->Interactable) return OnConsentOkClicked();
    if (PanelError->IsActive()) return RetryConnection();
    if (PanelRecoverError->IsActive()) return OnRecoveryErrorOkClicked();
    if (PanelVersionFail->IsActive()) OpenStore();
}

void UILoading::OnNewGameClicked() {
    LoadingFlow().StartNewGameFlow();
    ShowLoadingPanel();
}

void UILoading::Recover(SocialServices::Services service) {
    LoadingFlow().StartRecoverFlow(service);
    ShowLoadingPanel();
}

void UILoading::OnRecoveryErrorOkClicked() {
    LoadingFlow().RestartRecovery();
    // Asked after the restart, so that the panel fits the state the flow has now. ChoosePanel will
    // not open the recover panel a second time, so it must be done here.
    ShowOnly(LoadingFlow().IsWaitingForChoice() ? *PanelRecover : *PanelLoading);
}

void UILoading::OnConsentOkClicked() {
    // Saved before the loading panel returns: as long as a request for consent stands, ChoosePanel
    // would replace that panel with this one again.
    ConsentManager::Instance()->SaveConsentAnalytics(PanelConsent->GetConsentState());
    ShowLoadingPanel();
}

void UILoading::RetryConnection() {
    LoadingFlow().RestartLoading();
    _hadLoadingError = false;  // the next one may come within this frame
    ShowLoadingPanel();
}

void UILoading::OpenStore() { UpdateManager::OpenStore(); }
