/*
 * Declares a screen that merges friends and challengers into one list of rows. The rows belong to
 * _friendEntryList and are replaced as a whole whenever the data changes, so no pointer to a row
 * should be kept across DisplayFriends or Clean. Sort key and direction outlive such a rebuild,
 * while the delete mode does not.
 */
#pragma once
#include "presentation/windows/UIWindow.h"
#include "screens/social/friends/FriendRows.h"

class ActionButtonVisual;
class TranslatedText;

// The player's friends, and the strangers with whom he has a challenge. What waits for him stands first.
class UIFriends : public UIWindow {
public:
    // The values serve as indexes into the tables of ToggleSortType and SortFriends, so a new or
    // moved one has to be matched in both.
    enum class SortType { LastOnline, Added, Alphabetical };
    // Turns round the chosen key only, not the rank that challenges give.
    enum class SortDirection { Ascending, Descending };

    Ref<AnimationUnit> TitleAnimation;
    Ref<Rectangle> FriendList;
    Ref<FriendEntry> FriendEntryTemplate;
    Ref<ActionButtonVisual> ButtonFriends;  // in the menu's header
    Ref<SceneObject> NotificationFriends;   // on that button
    Ref<Button> AddFriendButton, RequestsReceivedButton;
    Ref<SceneObject> NotificationRequests;
    Ref<RichTextLabel> PlayerCode, ReceivedRequestButtonText, FriendCountText, ChallengesCountText;
    Ref<TranslatedText> SortButtonText;
    Ref<SceneObject> SortArrow;  // points up while the order ascends
    Ref<SceneObject> EmptyNote;

    void OpenSendRequest();
    void CloseSendRequest();
    void OpenReceivedRequest();
    void CloseReceivedRequest();
    void OpenEditName();
    void CloseEditName();
    void OpenShareCode();
    void ToggleSortType();
    void ToggleSortDirection();
    void ToggleManageFriends();

    void Back() override;
    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void InitializePlayerData();
    void DisplayFriends();
    void Clean() { _friendEntryList.Clear(); }
    void AddFriendToList(const Data::Shared<Data::Social::Friend>& person);
    void AddChallengerToList(const Data::User::Public& profile);
    FriendEntry& CreateFriendEntry(const Data::Shared<Data::Social::Friend>& person, const Data::User::Public& profile);
    void ChangeSort();
    void SortFriends();
    void AskToRemove(const Data::Social::Friend& person);
    void Remove(const std::string& playerID, const std::string& shownName);
    void ShowFriendCount();
    void ShowChallengesLeft();

    FriendRows _friendEntryList;
    SortType _sortType = SortType::LastOnline;
    SortDirection _sortDirection = SortDirection::Ascending;
    bool _deleteMode = false;
    // No list has -1 entries, so the first ShowFriendCount is sure to write its text.
    int _oldFriendCount = -1, _oldMaxFriendCount = -1;
    // Empty asks ShowChallengesLeft to write the text again.
    std::optional<int> _shownChallengesLeft;
};
