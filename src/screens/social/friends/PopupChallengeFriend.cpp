/*
 * Lists the players who can be challenged and sends the challenge when a row's button is pressed.
 * Each opening empties the list, asks for a stranger if the configuration allows it, and lists the
 * friends once that reply is in, whether or not it found anybody. Friends are sorted once, and
 * OnFrame then adds their rows in small batches. Strangers and friends have separate rows in one
 * shared list, where the order of adding and moving decides who stands where. While the popup is
 * open, a change in the challenges redraws the rows made so far.
 */
#include "screens/social/friends/PopupChallengeFriend.h"

#include "backend/request/SocialRequests.h"
#include "backend/user/FailurePopup.h"
#include "metagame/social/ChallengeManager.h"
#include "metagame/social/FriendManager.h"
#include "screens/social/SocialScreens.h"

COMPONENT(PopupChallengeFriend, PopupBase, ChallengeList, FriendEntryTemplate, ChallengeRemainText, NoFriendsText,
          GuestsLabel, FriendsLabel, ShowChallenge)

using namespace SocialScreens;

namespace {
void ShowPresentChallenge(FriendEntry& row) {
    // Set even when nothing is found, because the null passed below keeps whatever the row holds.
    // Without this line a challenge that is over would stay on display.
    row.SetChallengeEntry(ChallengeManager::Instance()->FindChallengeFromUser(row.FriendPublicData.BackendPlayerID));
    row.SetEntryChallengeSend(nullptr);
}
}  // namespace

void PopupChallengeFriend::ShowChallenge() {
    ++_opening;
    _guests.Clear();
    _friends.Clear();
    _sortedFriends.clear();
    ScrollToTop(*ChallengeList);
    // Only one of the two is called here: GetRandomChallenge goes on to GetFriends by itself.
    Meta::Config().Challenges.IsGuestChallengeActive ? GetRandomChallenge() : GetFriends();
    RefreshRemaining();
    Show();
}

void PopupChallengeFriend::OnShow() {
    PopupBase::OnShow();
    ChallengeManager::Instance()->ChallengeUpdated.Add(this, &PopupChallengeFriend::ChallengeUpdated);
}

// Unsubscribes before OnClose runs, so that changes to challenges no longer reach the closed
// popup.
void PopupChallengeFriend::OnHide() {
    PopupBase::OnHide();
    ChallengeManager::Instance()->ChallengeUpdated.RemoveAll(this);
    OnClose();
}

// ---- the list --------------------------------------------------------------------------------------

void PopupChallengeFriend::GetRandomChallenge() {
    auto list = [this, opening = _opening](const FriendManager::Profile& guest) {
        // If the popup was opened again meanwhile, _opening is 2 while this reply carries 1.
        // Letting it through would append all friends to _sortedFriends a second time.
        if (opening != _opening) return;
        GuestsLabel->SetActive(guest != nullptr);
        GuestsLabel->MoveToFirst();
        if (guest) CreateFriendEntry(_guests, nullptr, *guest);
        GetFriends();
    };
    auto onFound = [list](const ChallengeManager::GetRandomPlayersResponse& reply) {
        list(reply.Players.empty() ? nullptr : reply.Players.front());
    };
    // A failure counts as nobody found, so the friends are still listed.
    ChallengeManager::Instance()->GetRandomPlayer({this, onFound}, {this, [list] { list(nullptr); }});
}

void PopupChallengeFriend::GetFriends() {
    const FriendManager& friends = *FriendManager::Instance();
    for (const auto& [id, person] : friends.Friends()) _sortedFriends.push_back(person);
    auto lastOnline = [&](const auto& person) { return friends.GetPublicData(person->BackendPlayerID)->LastOnline; };
    // Latest online first; friends with equal times keep their order.
    std::ranges::stable_sort(_sortedFriends, std::greater(), lastOnline);

    // The stranger's row was added at the end, so this label moves past it. Friends' rows are
    // added later and come below both.
    FriendsLabel->MoveToLast();
    NoFriendsText->SetActive(_sortedFriends.empty());
    NoFriendsText->MoveToLast();
    CreateMoreFriendEntries();
}

// The number of rows made is also the index of the next friend: after 12 rows comes
// _sortedFriends[12]. Rows must therefore be added to _friends in this order and nowhere else.
// Once all are made, the call does nothing.
void PopupChallengeFriend::CreateMoreFriendEntries() {
    for (int made = 0; made < RowsPerFrame && _friends.Count() < int(_sortedFriends.size()); ++made) {
        const auto& person = _sortedFriends[size_t(_friends.Count())];
        CreateFriendEntry(_friends, person, *FriendManager::Instance()->GetPublicData(person->BackendPlayerID));
    }
}

void PopupChallengeFriend::CreateFriendEntry(FriendRows& rows, const Data::Shared<Data::Social::Friend>& person,
                                             const Data::User::Public& profile) {
    FriendEntry& row = rows.Add(*FriendEntryTemplate, *ChallengeList);
    row.SetFriendData(person);
    row.SetFriendPublicData(profile);
    // The id is copied, as the action outlives the profile passed in. The row may be held by
    // reference because FriendRows reuses its rows and does not destroy them.
    row.SetChallengeFriendAction([this, &row, id = profile.BackendPlayerID] { RequestChallenge(row, id); });
    ShowPresentChallenge(row);
}

void PopupChallengeFriend::ChallengeUpdated() {
    for (FriendEntry* row : _friends) ShowPresentChallenge(*row);
    for (FriendEntry* row : _guests) ShowPresentChallenge(*row);
    RefreshRemaining();
}

void PopupChallengeFriend::RefreshRemaining() { ChallengeRemainText->SetText(ChallengesLeftToday(130)); }

// ---- sending ---------------------------------------------------------------------------------------

void PopupChallengeFriend::RequestChallenge(FriendEntry& row, const std::string& playerID) {
    if (row.RequestingChallenge) return;
    if (FriendManager::Instance()->ChallengesRemaining() < 1) return ShowMessage("UIChallenge_MaxChallenge");
    auto onSent = [this, &row] {
        WaitWindow().Hide();
        row.RequestingChallenge = false;
        ChallengeUpdated();
    };
    auto onFailed = [this, &row](const Failure& failure) {
        WaitWindow().Hide();
        row.RequestingChallenge = false;
        ExplainRefusal(failure);
    };
    row.RequestingChallenge = true;
    WaitWindow().Show();
    ChallengeManager::Instance()->ChallengePlayer(playerID, {&row, onSent}, {&row, onFailed});
}

void PopupChallengeFriend::ExplainRefusal(const Failure& failure) {
    // The popup is not put on the stack here: with today's challenges used up there is nothing
    // left to do in it.
    if (failure.Code == FailureCodes::Challenge_MaxTodayReached) return ShowMessage("UIChallenge_MaxChallenge");
    Popups().AddPopupToDisplayStack(this);  // somebody else may still be challenged
    if (failure.Code == FailureCodes::Challenge_FriendHasTooMany)
        return ShowMessage("UIChallenge_FriendHasMaxChallenge");
    Popup(failure);
}
