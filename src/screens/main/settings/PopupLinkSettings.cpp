/*
 * Links the player's account to a sign-in service and, when that identity belongs to another
 * player, offers to switch accounts. Link remembers the chosen service and sends the request, and
 * the reply ends in OnLinked or OnLinkFailed. A switch takes two questions: the first answer only
 * raises _recoverRequested, and OnFrame asks the second one later. _selectedService carries the
 * choice through all these steps, because the replies and answers don't name it.
 */
#include "screens/main/settings/PopupLinkSettings.h"

#include "backend/request/BackendClient.h"
#include "backend/request/Contract.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/profile/PopupLevelUp.h"
#include "startup/analytics/GameAnalytics.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(PopupLinkSettings, PopupBase, ButtonGooglePlay, ButtonGameCenter, ButtonFacebook, DescriptionText,
          TextButtonGooglePlay, TextButtonGameCenter, TextButtonFacebook, GooglePlayLink, GameCenterLink, FacebookLink)

void PopupLinkSettings::Show(bool isReminderOnLevelUp) {
    UserManager::Instance()->OnShowLinkReminder();
    Show();
    // After whatever it leads to.
    UIPopupContainer* popups = UIPopupContainer::Instance();
    if (isReminderOnLevelUp) popups->ShowInTurn([popups] { popups->PopupLevelUp->OnLevelUpsOver(); });
}

// Later updates change only its text and whether it can be pressed, so it stays hidden.
void PopupLinkSettings::OnWake() { ButtonGameCenter->Node().SetActive(false); }  // it is of other devices

void PopupLinkSettings::OnShow() {
    PopupBase::OnShow();
    CheckLinkedAccounts();
}

void PopupLinkSettings::OnHide() {
    PopupBase::OnHide();
    // Drops a first answer that has not led to the second question, so that it can't come up when
    // the popup is next opened.
    _recoverRequested = false;
}

// ---- what is linked ----

std::string PopupLinkSettings::GetServiceName(Services service) {
    return Meta::Translate("UILoading_Login" + NameOf(service));
}

void PopupLinkSettings::CheckLinkedAccounts() {
    CheckLinkedAccount(Services::GooglePlay, *ButtonGooglePlay, *TextButtonGooglePlay);
    CheckLinkedAccount(Services::GameCenter, *ButtonGameCenter, *TextButtonGameCenter);
    CheckLinkedAccount(Services::Facebook, *ButtonFacebook, *TextButtonFacebook);

    const TranslationSystem& texts = TranslationSystem::Instance();
    std::string description = texts.GetString("UISettings_LinkAccountDescription");
    // The reward is mentioned only while no service is linked, matching the condition under which
    // OnLinked grants it.
    if (!UserManager::Instance()->IsLinkedToExternalService())
        description +=
            "\n\n" + texts.FormatString("UISettings_LinkAccountIncentive", {Meta::Config().Player.LinkReward});
    DescriptionText->SetText(description);
}

void PopupLinkSettings::CheckLinkedAccount(Services service, Button& button, RichTextLabel& label) {
    const bool isLinked = std::ranges::count(UserManager::Instance()->LinkedServices, service) > 0;
    const std::string name = GetServiceName(service);
    label.SetText(isLinked ? name + " : " + Meta::Translate("UISettings_Linked") : name);
    // A linked service can't be pressed again, which keeps it from being linked and added twice.
    button.Interactable = !isLinked;
}

// ---- linking ----

void PopupLinkSettings::Link(Services service) {
    _selectedService = service;
    // Stays up until the reply, so both handlers begin by hiding it, whatever the outcome.
    UIController::Instance()->UIWaitForServer->Show();
    UserManager::Instance()
        ->Link(service)
        .Match(
            this, [this](const BackendReply&) { OnLinked(); },
            [this](const Failure& failure) { OnLinkFailed(failure); })
        .Run();
}

void PopupLinkSettings::OnLinked() {
    UserManager& users = *UserManager::Instance();
    // Must be read before the service is added below. Afterwards the account would count as linked
    // already, and the first link would bring no reward.
    const bool wasLinked = users.IsLinkedToExternalService();
    UIController::Instance()->UIWaitForServer->Hide();
    Log::Info("Link Success: {}", NameOf(_selectedService));
    users.LinkedServices.push_back(_selectedService);
    users.AddService(_selectedService);
    users.SaveLocal();
    GameAnalytics::AddLinkedServices(users.User->Services);
    // Comes after the list has grown, so that the button is disabled and the incentive disappears.
    CheckLinkedAccounts();

    std::string message =
        TranslationSystem::Instance().FormatString("UISettings_LinkSuccess", {GetServiceName(_selectedService)});
    // Only the first link pays: a second service gets the success message without the amount.
    if (!wasLinked) {
        users.ClaimLinkReward();
        message += "\n\n" + FontSprites::Amount(FontSprites::Rez, Meta::Config().Player.LinkReward);
    }
    UIPopupContainer::Instance()->PopupMessage->Show(message);
}

void PopupLinkSettings::OnLinkFailed(const Failure& failure) {
    UIController::Instance()->UIWaitForServer->Hide();
    Log::Warning("Link Failed details: {} - {}", NameOf(failure.Code), failure.Message);
    UIPopupContainer& popups = UIPopupContainer::MakeWay(this);
    // Only this text in the message means that the identity is taken and a switch makes sense. Any
    // other failure is just reported.
    if (failure.Message.find(Backend::IdentityOfAnotherPlayer) == std::string::npos) return Popup(failure);

    const std::string question =
        TranslationSystem::Instance().FormatString("UISettings_RecoverPrompt", {GetServiceName(_selectedService)});
    popups.PopupConfirmation->Show(question, Answer<>(this, [this] { Confirm(); }));
}

// ---- changing to the other account ----

void PopupLinkSettings::OnFrame() {
    // Both questions use the same confirmation popup, so the second waits for a frame in which
    // this popup is visible.
    if (_recoverRequested && IsVisible()) RequestConfirmation();
}

void PopupLinkSettings::RequestConfirmation() {
    // Lowered first, or the next frame would ask again.
    _recoverRequested = false;
    // Holds a copy of the service and not this popup, so the answer doesn't depend on what the
    // popup does meanwhile.
    auto recover = [service = _selectedService] {
        Log::Info("RECOVER");
        LoadingFlowManager::Instance()->SwitchAccount(service);
    };
    UIPopupContainer::MakeWay(this).PopupConfirmation->Show(Meta::Translate("UISettings_RecoverPromptConfirm"),
                                                            recover);
}
