/*
 * A popup for one profile and one pending action, where the button and Submit both end in Confirm.
 */
#pragma once
#include "presentation/windows/DialogAction.h"
#include "presentation/windows/PopupBase.h"
#include "screens/social/friends/FriendEntry.h"

// Shows who is about to be asked for his friendship.
class PopupFriendSendRequestConfirmation : public PopupBase {
public:
    Ref<RichTextLabel> LabelMessage;
    Ref<FriendEntry> PlayerDisplay;

    // Not a parameter of Show: the caller fills it in first.
    Data::User::Public UserData;
    DialogAction ConfirmAction;

    using PopupBase::Show;
    void Show(std::string_view message, DialogAction confirmAction);
    void Confirm();
    void Submit() override { Confirm(); }

protected:
    void OnShow() override;
};
