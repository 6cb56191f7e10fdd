/*
 * Fills in the consent form from a known answer, reads the answer back from the checkboxes and
 * enables the button to match.
 */
#include "startup/consent/ConsentCheck.h"

#include "presentation/localization/TranslatedText.h"

COMPONENT(ConsentCheck, Component, LabelMessage, LabelConsentQuestion, CheckboxAge, CheckboxYes, CheckboxNo, ButtonOk,
          ValidateCheckboxes)

void ConsentCheck::UpdateWidgets(const std::string& message, const std::string& question, Consent currentConsent) {
    LabelMessage->Text = message;
    LabelConsentQuestion->Text = question;
    // An earlier answer, even a refusal, implies that the age was confirmed.
    CheckboxAge->SetCheckedSilently(currentConsent != Consent::Unspecified);
    CheckboxYes->SetCheckedSilently(currentConsent == Consent::Accepted);
    CheckboxNo->SetCheckedSilently(currentConsent == Consent::Rejected);
    // The boxes were set silently, so the button has to be updated here.
    ValidateCheckboxes();
}

void ConsentCheck::ValidateCheckboxes() {
    ButtonOk->Interactable = CheckboxAge->IsChecked() && GetConsentState() != Consent::Unspecified;
}

Consent ConsentCheck::GetConsentState() const {
    // Yes wins if both boxes are ticked.
    if (CheckboxYes->IsChecked()) return Consent::Accepted;
    return CheckboxNo->IsChecked() ? Consent::Rejected : Consent::Unspecified;
}
