#pragma once
#include "presentation/windows/PopupBase.h"
#include "screens/social/friends/FriendRows.h"

// Those who have asked to be the player's friends, to be answered one by one or all at once.
class PopupFriendReceivedRequest : public PopupBase {
public:
    Ref<Rectangle> RequestList;
    Ref<FriendEntry> FriendEntryTemplate;
    Ref<Button> AcceptAll, RejectAll;
    Ref<SceneObject> EmptyNote;

    void AcceptAllRequest() { AskToAnswerAll(true); }
    void RejectAllRequest() { AskToAnswerAll(false); }

    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void RequestsUpdated();
    void AddFriendToList(const Data::Social::FriendRequest& request);
    FriendEntry* RowOf(const std::string& playerID) const;
    void Accept(const std::string& playerID);
    void Reject(const std::string& playerID);
    void AskToAnswerAll(bool accept);
    void AnswerAll(bool accept);
    void ExplainAndReturn(std::string_view textKey);

    FriendRows _requests;
    bool _acceptingRejectingRequest = false;  // an answer is on its way to the backend
};
