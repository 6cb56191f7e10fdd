#pragma once
#include <string>

#include "backend/records/User.h"
#include "engine/ui/Controls.h"
#include "foundation/Engine.h"

class TranslatedText;

// The form of a consent question. It can be sent once the age is confirmed and one answer is ticked.
class ConsentCheck : public Component {
public:
    Ref<TranslatedText> LabelMessage, LabelConsentQuestion;
    Ref<Toggle> CheckboxAge, CheckboxYes, CheckboxNo;
    Ref<Button> ButtonOk;

    // With the keys of its two texts.
    void UpdateWidgets(const std::string& message, const std::string& question, Consent currentConsent);
    void ValidateCheckboxes();
    Consent GetConsentState() const;

    void OnWake() override { ValidateCheckboxes(); }
};
