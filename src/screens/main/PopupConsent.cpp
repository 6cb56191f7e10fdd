/*
 * Fills the consent widget, keeps the asker's callback and answers it with the state of the boxes
 * as the popup hides.
 */
#include "screens/main/PopupConsent.h"

COMPONENT(PopupConsent, PopupBase, ConsentCheck)

void PopupConsent::Show(const std::string& message, const std::string& question, Consent currentConsent,
                        Answer<Consent> confirmAction) {
    ConsentCheck->UpdateWidgets(message, question, currentConsent);
    _onConsentSpecified = std::move(confirmAction);
    Show();
}

void PopupConsent::OnHide() {
    PopupBase::OnHide();
    // Emptied before the call, so an asker that shows this popup again from its answer keeps its
    // new callback.
    if (auto tell = std::exchange(_onConsentSpecified, std::nullopt)) (*tell)(ConsentCheck->GetConsentState());
}
