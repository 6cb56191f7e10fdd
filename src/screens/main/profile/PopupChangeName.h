#pragma once
#include "backend/records/GameConfiguration.h"
#include "foundation/Failure.h"
#include "presentation/windows/DialogAction.h"
#include "presentation/windows/PopupBase.h"

// Lets the player choose his name. What is plainly no name is refused here, all else by the backend.
class PopupChangeName : public PopupBase {
public:
    Ref<InputField> InputName;
    Ref<RichTextLabel> ButtonApplyText, InvalidNameText;
    Ref<AnimationUnit> AnimationJump;  // of the error
    Ref<Button> ApplyButton;

    bool ForceNameChange = false;  // no way out but a name, which is free; until it hides
    DialogAction ConfirmAction;    // when it hides, with a new name or without

    static const Data::GameConfiguration::PlayerConfig& PlayerConfig();

    // Of a button, with what it costs on a line of its own; 0: nothing.
    static std::string TextWithPrice(std::string_view textKey, int price);

    using PopupBase::Show;
    void Show(DialogAction confirmAction);
    void ValidateName();
    void Back() override;
    void Submit() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    int Price() const;                                           // in Rez
    static std::string_view FindFault(const std::string& name);  // the key of a text; empty for a good name
    void ShowError(std::string_view textKey);
    void SendChangeNameRequest();
    void OnNameChanged(int rezBalance);
    void OnNameRefused(const Failure& failure);

    std::string _playerName;  // on its way to the backend
};
