/*
 * Shows the friend requests that have come in and sends the player's answers. While open it
 * listens to the friend manager: one notice makes it ask for the requests again, the other makes
 * it rebuild all rows from those the manager holds. Single and joint answers share one busy flag,
 * so only one is on its way at a time. Since rows can be rebuilt before a reply comes, replies
 * find theirs by the player's id.
 */
#include "screens/social/friends/PopupFriendReceivedRequest.h"

#include "backend/user/FailurePopup.h"
#include "metagame/social/FriendManager.h"
#include "screens/social/SocialScreens.h"

COMPONENT(PopupFriendReceivedRequest, PopupBase, RequestList, FriendEntryTemplate, AcceptAll, RejectAll, EmptyNote,
          AcceptAllRequest, RejectAllRequest)

using namespace SocialScreens;

// Subscribes before it asks for the requests, so that the notice which fills the list cannot be
// missed.
void PopupFriendReceivedRequest::OnShow() {
    PopupBase::OnShow();
    FriendManager& friends = *FriendManager::Instance();
    friends.RequestsUpdated.Add(this, &PopupFriendReceivedRequest::RequestsUpdated);
    friends.RequestsReceived.Add(this, [&friends] { friends.RefreshRequests(); });
    friends.RefreshRequests();
}

// Unsubscribes before the refresh below, which would otherwise fill the list of a hidden popup.
// Replies that are still due find no row in the emptied list, which RowOf reports as null.
void PopupFriendReceivedRequest::OnHide() {
    PopupBase::OnHide();
    FriendManager& friends = *FriendManager::Instance();
    friends.RequestsUpdated.RemoveAll(this);
    friends.RequestsReceived.RemoveAll(this);
    _requests.Clear();
    friends.UpdateFriendsFromServer();
    friends.RefreshRequests();
}

// Read anew in each frame, so buttons and note follow the manager without a notice. The buttons
// stay enabled during an answer; it is the busy flag that drops the press.
void PopupFriendReceivedRequest::OnFrame() {
    const bool isAnyLeft = FriendManager::Instance()->HasPendingRequests();
    AcceptAll->Interactable = RejectAll->Interactable = isAnyLeft;
    EmptyNote->SetActive(!isAnyLeft);
}

// ---- the list --------------------------------------------------------------------------------------

void PopupFriendReceivedRequest::RequestsUpdated() {
    _requests.Clear();
    for (const auto& request : FriendManager::Instance()->IncomingRequests()) AddFriendToList(*request);
}

void PopupFriendReceivedRequest::AddFriendToList(const Data::Social::FriendRequest& request) {
    FriendEntry& row = _requests.Add(*FriendEntryTemplate, *RequestList);
    row.SetEntryMode(FriendEntry::Mode::Request);
    row.SetFriendPublicData(request.FriendPublicData);
    // The id is copied because the request belongs to the manager's list, which a refresh may
    // replace while the row still stands.
    row.SetAcceptFriendAction([this, id = request.FriendID] { Accept(id); });
    row.SetRejectFriendAction([this, id = request.FriendID] { Reject(id); });
}

// Looked up when the reply comes: the list may have been rebuilt since the press.
FriendEntry* PopupFriendReceivedRequest::RowOf(const std::string& playerID) const {
    for (FriendEntry* row : _requests)
        if (row->FriendPublicData.BackendPlayerID == playerID) return row;
    // The player has no row any more; callers must check for this.
    return nullptr;
}

// ---- one by one ------------------------------------------------------------------------------------

void PopupFriendReceivedRequest::Accept(const std::string& playerID) {
    // Sets the flag and tests its old value in one step: the first press gets false and goes on, a
    // second gets true and leaves.
    if (std::exchange(_acceptingRejectingRequest, true)) return;
    auto onAccepted = [this, playerID] {
        WaitWindow().Hide();
        _acceptingRejectingRequest = false;
        if (FriendEntry* row = RowOf(playerID)) row->RequestAccepted();
        const FriendManager& friends = *FriendManager::Instance();
        // The new friend is added to the count by hand. With a limit of 50 and 49 listed, 49 + 1
        // reaches it, and the popup closes since nobody else could be accepted.
        if (int(friends.Friends().size()) + 1 >= friends.MaxFriends()) Hide();  // he is not listed yet
    };
    auto onFailed = [this, playerID](const Failure& failure) {
        WaitWindow().Hide();
        _acceptingRejectingRequest = false;
        // If the two are friends already, the aim is reached, so the row goes as after a success.
        // Any other code is explained, and the row stays.
        if (failure.Code != FailureCodes::Friend_AlreadyHasFriend) return ExplainAndReturn("UIFriends_ErrorAccepting");
        if (FriendEntry* row = RowOf(playerID)) row->RequestAccepted();
    };
    WaitWindow().Show();
    FriendManager::Instance()->AcceptFriendRequest(playerID, {this, onAccepted}, {this, onFailed});
}

// Works like Accept but without the wait window, so other rows can still be pressed. The flag
// alone holds those presses back.
void PopupFriendReceivedRequest::Reject(const std::string& playerID) {
    if (std::exchange(_acceptingRejectingRequest, true)) return;
    auto onRejected = [this, playerID] {
        _acceptingRejectingRequest = false;
        if (FriendEntry* row = RowOf(playerID)) row->RequestRejected();
    };
    auto onFailed = [this] {
        _acceptingRejectingRequest = false;
        ExplainAndReturn("UIFriends_ErrorRejecting");
    };
    FriendManager::Instance()->RejectFriendRequest(playerID, {this, onRejected}, {this, onFailed});
}

// The message replaces this popup, which is put on the stack first so that it comes back
// afterwards.
void PopupFriendReceivedRequest::ExplainAndReturn(std::string_view textKey) {
    Popups().AddPopupToDisplayStack(this);
    ShowMessage(textKey);
}

// ---- all at once -----------------------------------------------------------------------------------

// The popup is busy only from the yes on: the question may close without any answer.
void PopupFriendReceivedRequest::AskToAnswerAll(bool accept) {
    if (_acceptingRejectingRequest) return;
    const std::string question =
        Meta::Translate(accept ? "UIFriends_AcceptAllRequests" : "UIFriends_RejectAllRequests");
    Popups().PopupConfirmation->Show(question, [this, accept] { AnswerAll(accept); });
}

// Runs after the yes, when the question has already taken this popup's place. Success empties the
// rows at once, so that answered requests do not stand there until the reload; a failure brings
// the popup back after the message.
void PopupFriendReceivedRequest::AnswerAll(bool accept) {
    auto onAnswered = [this] {
        _acceptingRejectingRequest = false;
        _requests.Clear();
        // What was loaded when the question replaced this popup is from before the answer.
        FriendManager::Instance()->UpdateFriendsFromServer();
        FriendManager::Instance()->RefreshRequests();
    };
    auto onFailed = [this](const Failure& failure) {
        _acceptingRejectingRequest = false;
        Popups().AddPopupToDisplayStack(this);
        Popup(failure);
    };
    _acceptingRejectingRequest = true;
    if (accept)
        FriendManager::Instance()->AcceptAllFriendRequest({this, onAnswered}, {this, onFailed});
    else
        FriendManager::Instance()->RejectAllFriendRequest({this, onAnswered}, {this, onFailed});
}
