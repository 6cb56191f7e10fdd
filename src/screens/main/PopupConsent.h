#pragma once
#include <optional>

#include "platform/Answer.h"
#include "presentation/windows/PopupBase.h"
#include "startup/consent/ConsentCheck.h"

// Asks for one consent. However it is closed, whoever asked learns what the boxes show.
class PopupConsent : public PopupBase {
public:
    Ref<::ConsentCheck> ConsentCheck;

    using PopupBase::Show;
    // With the keys of its two texts.
    void Show(const std::string& message, const std::string& question, Consent currentConsent,
              Answer<Consent> confirmAction);
    void Back() override {}
    void Submit() override {
        if (ConsentCheck->ButtonOk->Interactable) Hide();
    }

protected:
    void OnHide() override;

private:
    std::optional<Answer<Consent>> _onConsentSpecified;
};
