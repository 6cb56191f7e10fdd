/*
 * Takes a name change from input to reply. ValidateName checks the trimmed text, keeps it in
 * _playerName and sends it. OnNameChanged then writes it to the player and closes the popup, while
 * OnNameRefused leaves the popup open with an error. ForceNameChange shapes the whole visit, so it
 * has to be set before OnShow reads it, and OnHide clears it.
 */
#include "screens/main/profile/PopupChangeName.h"

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/social/NameHelper.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"

COMPONENT(PopupChangeName, PopupBase, InputName, ButtonApplyText, InvalidNameText, AnimationJump, ApplyButton,
          ForceNameChange, ValidateName)

const Data::GameConfiguration::PlayerConfig& PopupChangeName::PlayerConfig() { return Meta::Config().Player; }

std::string PopupChangeName::TextWithPrice(std::string_view textKey, int price) {
    const std::string text = Meta::Translate(textKey);
    // The no-break space keeps number and sprite on one line. A price of 50 adds a second line
    // with "50" and the sprite; a price of 0 leaves the bare text.
    return price > 0 ? fmt::format("{}\n{}\u00A0{}", text, price, FontSprites::Rez) : text;
}

void PopupChangeName::Show(DialogAction confirmAction) {
    ConfirmAction = std::move(confirmAction);
    Show();
}

void PopupChangeName::OnShow() {
    PopupBase::OnShow();
    ButtonApplyText->SetText(TextWithPrice("UIChangeName_Apply", Price()));
    // A balance equal to the price is enough, and a forced change costs 0, so it passes even
    // without Rez.
    ApplyButton->Interactable = Currencies::Rez() >= Price();
    ShowRezCurrency = Price() > 0;
    if (CloseButton()) CloseButton()->Node().SetActive(!ForceNameChange);
    if (ForceNameChange) InputName->SetText(Meta::Player().DisplayName);  // who has no keyboard keeps it
}

void PopupChangeName::Back() {
    if (!ForceNameChange) Hide();
}

// As the button. Nobody asks before Rez are paid, so that takes a press on the button itself.
void PopupChangeName::Submit() {
    // With a price the key only ends the typing; the request is left to the button.
    if (Price() > 0) return InputName->Unfocus();
    if (ApplyButton->Interactable && WindowRegistry::Instance()->TakesKeys(this)) ValidateName();
}

int PopupChangeName::Price() const { return ForceNameChange ? 0 : PlayerConfig().NameChangeRezPrice; }

void PopupChangeName::OnHide() {
    PopupBase::OnHide();
    // Cleared here, so the next ordinary Show() has its price and its way out again.
    ForceNameChange = false;
    InputName->SetText("");
    InvalidNameText->Node().SetActive(false);
    if (ConfirmAction) ConfirmAction();  // again, when he comes back from getting more Rez
}

// ---- checking ----

void PopupChangeName::ValidateName() {
    if (!IsVisible()) return;                         // the button can still be hit while the popup closes
    const std::string name(Trim(InputName->Text()));  // nobody sees blanks around it
    const std::string_view fault = FindFault(name);
    if (!fault.empty()) return ShowError(fault);
    // An unchanged name closes the popup without a request, so it costs nothing.
    if (name == Meta::Player().DisplayName) return Hide();

    // Submit checks this flag too, so neither button nor key can send a second request while one
    // is under way. OnNameRefused or the next OnShow sets it again.
    ApplyButton->Interactable = false;
    InvalidNameText->Node().SetActive(false);
    _playerName = name;
    SendChangeNameRequest();
}

// Of several faults the gravest.
std::string_view PopupChangeName::FindFault(const std::string& name) {
    if (NameHelper::ContainsBadWordsAllLanguage(name)) return "UIChangeName_InvalidName";
    if (!NameHelper::IsAlphaNumeric(name)) return "BackendError_307";
    const int length = int(Utf16Length(name));
    // Both limits are allowed lengths: with 3 and 12, names of 3 and of 12 UTF-16 units pass.
    if (length < PlayerConfig().MinNameChar || length > PlayerConfig().MaxNameChar)
        return "UIChangeName_CharCountError";
    return {};
}

void PopupChangeName::ShowError(std::string_view textKey) {
    const auto& limits = PlayerConfig();
    InvalidNameText->SetText(
        TranslationSystem::Instance().FormatString(textKey, {limits.MinNameChar, limits.MaxNameChar}));
    InvalidNameText->Node().SetActive(true);
    AnimationJump->Play(true);
}

// ---- asking the backend ----

void PopupChangeName::SendChangeNameRequest() {
    using Backend::Request::User::ChangeNameResponse;
    if (!ForceNameChange) UIController::Instance()->UIWaitForServer->Show();
    Backend::Request::User::ChangeName(_playerName, PlayerConfig().NameChangeRezPrice)
        .Match(
            this, [this](const ChangeNameResponse& response) { OnNameChanged(response.RezBalance); },
            [this](const Failure& failure) { OnNameRefused(failure); })
        .Run();
}

void PopupChangeName::OnNameChanged(int rezBalance) {
    Meta::Player().DisplayName = _playerName;
    // ForceNameChange has to be read before Hide(), because OnHide resets it. The balance comes
    // from the reply and is not computed here.
    if (!ForceNameChange) Currencies::UpdateCurrency(CurrencyType::Rez, rezBalance, CurrencyUpdateReason::ChangeName);
    UIController::Instance()->UIWaitForServer->Hide();
    Hide();
}

void PopupChangeName::OnNameRefused(const Failure& failure) {
    UIController::Instance()->UIWaitForServer->Hide();
    // The popup stays open after a refusal, so he can try another name.
    ApplyButton->Interactable = true;
    switch (failure.Code) {
        case FailureCodes::Server_InvalidName: return ShowError("UIChangeName_InvalidName");
        case FailureCodes::Server_NameTaken: return ShowError("BackendError_305");
        default: return ShowError("UIChangeName_Error");
    }
}
