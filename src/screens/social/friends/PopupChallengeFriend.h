#pragma once
#include "engine/core/Notice.h"
#include "presentation/windows/PopupBase.h"
#include "screens/social/friends/FriendRows.h"

struct Failure;

// Sends the run that has just ended to a friend, or to a stranger whom the backend suggests.
class PopupChallengeFriend : public PopupBase {
public:
    Ref<Rectangle> ChallengeList;
    Ref<FriendEntry> FriendEntryTemplate;
    Ref<RichTextLabel> ChallengeRemainText;
    Ref<SceneObject> NoFriendsText, GuestsLabel, FriendsLabel;  // in the list

    Notice<> OnClose;

    void ShowChallenge();

    void OnFrame() override { CreateMoreFriendEntries(); }

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void GetRandomChallenge();
    void GetFriends();
    void CreateMoreFriendEntries();
    void CreateFriendEntry(FriendRows& rows, const Data::Shared<Data::Social::Friend>& person,
                           const Data::User::Public& profile);
    void RequestChallenge(FriendEntry& row, const std::string& playerID);
    void ExplainRefusal(const Failure& failure);
    void ChallengeUpdated();
    void RefreshRemaining();

    FriendRows _guests, _friends;
    std::vector<Data::Shared<Data::Social::Friend>> _sortedFriends;  // their rows are made a few in each frame
    int _opening = 0;  // counts them, so that a reply to an earlier one is known
};
