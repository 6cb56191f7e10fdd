#pragma once
#include "backend/request/SocialServices.h"
#include "presentation/windows/PopupBase.h"

// Links the account to a sign-in service, or changes to the account that the service belongs to already. There are
// two: the one of the settings, and the reminder.
class PopupLinkSettings : public PopupBase {
public:
    using Services = SocialServices::Services;

    Ref<Button> ButtonGooglePlay, ButtonGameCenter, ButtonFacebook;
    Ref<RichTextLabel> DescriptionText;
    Ref<RichTextLabel> TextButtonGooglePlay, TextButtonGameCenter, TextButtonFacebook;

    using PopupBase::Show;
    void Show(bool isReminderOnLevelUp);  // and no reminder comes at the next start
    void GooglePlayLink() { Link(Services::GooglePlay); }
    void GameCenterLink() { Link(Services::GameCenter); }
    void FacebookLink() { Link(Services::Facebook); }
    void Confirm() { _recoverRequested = true; }  // the first of the two questions
    static std::string GetServiceName(Services service);

    void OnWake() override;
    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void CheckLinkedAccounts();
    static void CheckLinkedAccount(Services service, Button& button, RichTextLabel& label);

    void Link(Services service);
    void OnLinked();
    void OnLinkFailed(const Failure& failure);
    void RequestConfirmation();

    bool _recoverRequested = false;
    Services _selectedService = Services::Guest;
};
