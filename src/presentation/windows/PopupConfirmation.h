#pragma once
#include "presentation/windows/DialogAction.h"
#include "presentation/windows/PopupBase.h"

class TranslatedText;

// A question with two answers. The back key and the close button give neither.
class PopupConfirmation : public PopupBase {
public:
    Ref<RichTextLabel> LabelMessage;
    Ref<Rectangle> Subject;
    Ref<SceneObject> OkButton;
    Ref<SceneObject> NegativeOkButton;  // in its place, where yes destroys something
    Ref<TranslatedText> NegativeOkButtonText;
    DialogAction ConfirmAction, CancelAction;

    using PopupBase::Show;
    void Show(std::string_view message, DialogAction confirmAction, DialogAction cancelAction = nullptr,
              bool isNegative = false, std::string_view negativeOkTextId = "Common_OK");
    void SetMessage(std::string_view message) { LabelMessage->SetText(message); }
    Rectangle& ShowSubject();  // above the text, until the next question: for the caller to fill with what it is about

    void Confirm() { Answer(ConfirmAction); }
    void Cancel() { Answer(CancelAction); }
    void Submit() override {
        if (OkButton->IsActiveSelf()) Confirm();  // what destroys something takes a press on its button
    }

protected:
    void OnHide() override;

private:
    void Answer(DialogAction& action);
    void SetSubjectVisible(bool isVisible);

    int _questionCount = 0;
};
