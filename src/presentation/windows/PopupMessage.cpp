#include "presentation/windows/PopupMessage.h"

#include "presentation/localization/TranslationSystem.h"

COMPONENT(PopupMessage, PopupBase, LabelMessage, LabelOkButton, OkButton, OnOKPressed)

void PopupMessage::Show(std::string_view message, DialogAction confirmAction) {
    ++_messageCount;
    SetMessage(message);
    ConfirmAction = std::move(confirmAction);
    SetIsOkButtonEnabled(true);
    SetOkButtonText(TranslationSystem::Instance().GetString("Common_OK"));
    Show();
}

void PopupMessage::OnOKPressed() {
    if (!IsVisible()) return;  // the button can still be hit while the popup closes
    const int answered = _messageCount;
    RunOnce(ConfirmAction);
    if (_messageCount == answered) Hide();  // else the action has the next message to show
}

void PopupMessage::OnHide() {
    ShowRezCurrency = ShowRuvizazCurrency = ShowCloseButton = false;
    PopupBase::OnHide();
}
