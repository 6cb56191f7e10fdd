/*
 * Asks a question and runs the chosen action. Show sets up text, actions and buttons, and Answer
 * runs the action while the popup is still visible, so that it can ask the next question through
 * the same popup.
 */
#include "presentation/windows/PopupConfirmation.h"

#include "presentation/localization/TranslatedText.h"

COMPONENT(PopupConfirmation, PopupBase, LabelMessage, (Subject, OptionalReference), OkButton, NegativeOkButton,
          NegativeOkButtonText, Confirm, Cancel)

void PopupConfirmation::Show(std::string_view message, DialogAction confirmAction, DialogAction cancelAction,
                             bool isNegative, std::string_view negativeOkTextId) {
    ++_questionCount;
    SetMessage(message);
    SetSubjectVisible(false);
    ConfirmAction = std::move(confirmAction);
    CancelAction = std::move(cancelAction);
    OkButton->SetActive(!isNegative);
    NegativeOkButton->SetActive(isNegative);
    NegativeOkButtonText->Text = negativeOkTextId;
    Show();
}

// Call it after Show, which hides the subject again; it needs Subject to be set.
Rectangle& PopupConfirmation::ShowSubject() {
    SetSubjectVisible(true);
    return *Subject;
}

void PopupConfirmation::SetSubjectVisible(bool isVisible) {
    if (!Subject || Subject->Node().IsActiveSelf() == isVisible) return;
    Subject->Node().SetActive(isVisible);
    Rectangle& text = Rectangle::Of(LabelMessage->Node());
    // A subject 100 high turns a text of 300 into 200 and moves it 50 down; with a pivot in the
    // middle its bottom edge stays in place.
    const float taken = isVisible ? Subject->Height() : -Subject->Height();
    text.SetSize({text.Width(), text.Height() - taken});
    text.SetAnchoredPosition(text.AnchoredPosition() - Vector2(0, taken / 2));
}

void PopupConfirmation::Answer(DialogAction& action) {
    if (!IsVisible()) return;  // the other button can still be hit while the popup closes
    const int answered = _questionCount;
    RunOnce(action);
    // If the action calls Show, the count goes from, say, 1 to 2 and the popup stays open.
    if (_questionCount == answered) Hide();  // else the action has the next question to ask
}

void PopupConfirmation::OnHide() {
    PopupBase::OnHide();
    ShowRezCurrency = ShowRuvizazCurrency = false;
}
