#pragma once
#include "presentation/windows/DialogAction.h"
#include "presentation/windows/PopupBase.h"

// A text and an OK button.
class PopupMessage : public PopupBase {
public:
    Ref<RichTextLabel> LabelMessage;
    Ref<RichTextLabel> LabelOkButton;
    Ref<Button> OkButton;
    DialogAction ConfirmAction;  // by OK only, not by the back key

    using PopupBase::Show;
    void Show(std::string_view message, DialogAction confirmAction = nullptr);  // already translated
    void SetMessage(std::string_view message) { LabelMessage->SetText(message); }
    // After Show, which resets both.
    void SetIsOkButtonEnabled(bool enable) { OkButton->Interactable = enable; }
    void SetOkButtonText(std::string_view customText) { LabelOkButton->SetText(customText); }

    void OnOKPressed();
    void Submit() override {
        if (OkButton->Interactable) OnOKPressed();
    }

protected:
    void OnHide() override;

private:
    int _messageCount = 0;
};
