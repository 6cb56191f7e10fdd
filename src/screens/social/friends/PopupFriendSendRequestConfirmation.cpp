/*
 * Asks the player to confirm a friend request: Show stores the text and the action, OnShow draws
 * the profile from UserData, and Confirm runs the action and closes.
 */
#include "screens/social/friends/PopupFriendSendRequestConfirmation.h"

COMPONENT(PopupFriendSendRequestConfirmation, PopupBase, LabelMessage, PlayerDisplay, Confirm)

void PopupFriendSendRequestConfirmation::Show(std::string_view message, DialogAction confirmAction) {
    LabelMessage->SetText(message);
    ConfirmAction = std::move(confirmAction);
    Show();
}

void PopupFriendSendRequestConfirmation::OnShow() {
    PopupBase::OnShow();
    // The mode and profile come from UserData as it stands now, so it must be set before Show.
    PlayerDisplay->SetEntryMode(FriendEntry::Mode::AddFriendConfirm);
    PlayerDisplay->SetFriendPublicData(UserData);
    PlayerDisplay->HideStatus();
}

void PopupFriendSendRequestConfirmation::Confirm() {
    if (!IsVisible()) return;  // the button can still be hit while the popup closes
    RunOnce(ConfirmAction);
    Hide();
}
