/*
 * Fills a list with the player's friends and his challengers, and keeps counters and badges
 * current. OnShow subscribes DisplayFriends to changes of friends, challenges and language; OnHide
 * ends the subscriptions and empties the list. DisplayFriends makes the rows anew from both
 * managers and leaves their order to SortFriends, which a change of key or direction calls alone.
 * OnFrame also runs its first half while the screen is hidden, for the badges and to prepare rows.
 * Removing a friend and sharing the code show the wait window until a callback hides it.
 */
#include "screens/social/friends/UIFriends.h"

#include "metagame/social/ChallengeManager.h"
#include "metagame/social/ChallengeSide.h"
#include "metagame/social/FriendManager.h"
#include "platform/Device.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "screens/main/menu/UILevels.h"
#include "screens/social/SocialScreens.h"
#include "startup/services/InviteLinksManager.h"
#include "tutorial/TutorialManager.h"

COMPONENT(UIFriends, UIWindow, TitleAnimation, FriendList, FriendEntryTemplate, (ButtonFriends, OptionalReference),
          (NotificationFriends, OptionalReference), AddFriendButton, RequestsReceivedButton, NotificationRequests,
          PlayerCode, ReceivedRequestButtonText, SortButtonText, SortArrow, FriendCountText, ChallengesCountText,
          EmptyNote, OpenSendRequest, CloseSendRequest, OpenReceivedRequest, CloseReceivedRequest, OpenEditName,
          CloseEditName, OpenShareCode, ToggleSortType, ToggleSortDirection, ToggleManageFriends)

using namespace SocialScreens;
using Data::Challenge::ChallengeState;

namespace {

constexpr int CountSizePercent = 120;

bool HasClaimableReward(const FriendEntry& row) {
    return row.ChallengeData && ChallengeSide::HoldsReward(*row.ChallengeData);
}
bool HasActiveChallenge(const FriendEntry& row) {
    return row.ChallengeData && row.ChallengeData->State != ChallengeState::Done;
}
// Done, with nothing left to claim. Such rows stand below the running challenges, but above rows
// without one.
bool IsChallengeCompletedAndClaimed(const FriendEntry& row) {
    return row.ChallengeData && !HasActiveChallenge(row) && !HasClaimableReward(row);
}
// HasActiveChallenge must be asked first, since it also makes sure that ChallengeData is not null.
bool HasReceivedChallenge(const FriendEntry& row) {
    return HasActiveChallenge(row) && !ChallengeSide::IsSender(*row.ChallengeData);
}

// Each comparison is below zero where a comes first. This one holds whatever the key and the direction are.
int SortChallengeEntries(const FriendEntry& a, const FriendEntry& b) {
    // The first test on which the two rows differ decides. If a has only a received challenge and
    // b a reward to claim, HasClaimableReward already gives 1 and b stands first. Received
    // challenges rank above sent ones because their test comes before HasActiveChallenge, which
    // holds for both. Rows that agree in all tests give 0 and are left to the chosen key.
    for (auto* comesFirst :
         {HasClaimableReward, HasReceivedChallenge, HasActiveChallenge, IsChallengeCompletedAndClaimed})
        if (comesFirst(a) != comesFirst(b)) return comesFirst(a) ? -1 : 1;
    return 0;
}

// Compares instead of subtracting, because the difference of two 64-bit times may not fit into an
// int. For 5 and 3 it gives 0 - 1 = -1, so the later time comes first.
int NewestFirst(int64_t a, int64_t b) { return (a < b) - (a > b); }
int SortByOnlineDate(const FriendEntry& a, const FriendEntry& b) {
    return NewestFirst(a.FriendPublicData.LastOnline, b.FriendPublicData.LastOnline);
}
int SortByDate(const FriendEntry& a, const FriendEntry& b) { return NewestFirst(a.FriendSince(), b.FriendSince()); }
int SortByName(const FriendEntry& a, const FriendEntry& b) {
    return CompareTexts(a.FriendPublicData.DisplayName, b.FriendPublicData.DisplayName);
}

// The backend keeps it as long as one of the two has not claimed his reward.
bool IsPast(const ChallengeSide::Entry& challenge) {
    // A challenge counts as expired from the very millisecond of its ExpireDate. Even then it
    // stays while it holds a reward, whereas a rejected one is past at once.
    const bool isExpired = challenge.ExpireDate <= Meta::ServerNow();
    return challenge.State == ChallengeState::Rejected || (isExpired && !ChallengeSide::HoldsReward(challenge));
}

// Needs the row's public data, because the challenge is looked up by the player's ID. A row with
// neither a challenge nor a friend behind it has nothing to show and is switched off.
void CheckChallenge(FriendEntry& row) {
    const auto challenge = ChallengeManager::Instance()->FindChallengeFromUser(row.FriendPublicData.BackendPlayerID);
    row.SetEntryChallengeReceive(challenge);
    if (!challenge && !row.FriendData) row.Node().SetActive(false);
}

}  // namespace

void UIFriends::OnFrame() {
    const FriendManager& friends = *FriendManager::Instance();
    const ChallengeManager& challenges = *ChallengeManager::Instance();
    const bool hasChallengeNews = challenges.HasPendingIncomingChallenge() || challenges.HasPendingReward();
    // The two header references are declared optional, so both are checked before use.
    if (ButtonFriends) ButtonFriends->OverrideIsPressedDown = IsVisible();
    // With a full friend list no request could be accepted, so requests raise no badge then.
    // ShowFriendCount disables the button for them under the same condition.
    const bool canAnswerRequests = friends.HasPendingRequests() && !friends.HasMaxFriend();
    if (NotificationFriends) NotificationFriends->SetActive(canAnswerRequests || hasChallengeNews);
    NotificationRequests->SetActive(canAnswerRequests);

    // A long list would take more than a frame to make.
    _friendEntryList.PrepareOne(*FriendEntryTemplate, *FriendList, friends.Friends().size());
    // The labels below matter only on the open screen; the badges and the prepared rows above are
    // also wanted while it is hidden.
    if (!IsVisible()) return;
    ShowFriendCount();
    ShowChallengesLeft();
}

void UIFriends::ShowFriendCount() {
    const FriendManager& friends = *FriendManager::Instance();
    // Stands before the early return, so that the buttons follow the limit in every visible frame,
    // even when no text has to be written.
    AddFriendButton->Interactable = RequestsReceivedButton->Interactable = !friends.HasMaxFriend();
    const int count = int(friends.Friends().size());  // the list also has challengers who are none
    if (count == _oldFriendCount && friends.MaxFriends() == _oldMaxFriendCount) return;
    _oldFriendCount = count;
    _oldMaxFriendCount = friends.MaxFriends();
    FriendCountText->SetText(CountOfMost(_oldFriendCount, _oldMaxFriendCount, CountSizePercent));
}

// It changes at midnight too.
void UIFriends::ShowChallengesLeft() {
    const int left = FriendManager::Instance()->ChallengesRemaining();
    // Stores the new number and compares the old one in a single step. After a reset the old one
    // is empty, which differs from any number, so an unchanged 3 is written again as well.
    if (std::exchange(_shownChallengesLeft, left) != left)
        ChallengesCountText->SetText(ChallengesLeftToday(CountSizePercent));
}

void UIFriends::OnShow() {
    TitleAnimation->Play(true);
    FriendManager::Instance()->FriendsUpdated.Add(this, &UIFriends::DisplayFriends);
    ChallengeManager::Instance()->ChallengeUpdated.Add(this, &UIFriends::DisplayFriends);
    // The settings open over this screen.
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &UIFriends::DisplayFriends);
    // Done here and not in DisplayFriends, which also runs on updates while the player may be
    // reading further down.
    ScrollToTop(*FriendList);
    DisplayFriends();
    TutorialManager::Instance()->StartOn(this, TutorialManager::Section::Friends);
}

void UIFriends::OnHide() {
    // Matches the three Add calls of OnShow. Without this, updates would go on filling the hidden
    // list, and the next opening would subscribe a second time.
    FriendManager::Instance()->FriendsUpdated.RemoveAll(this);
    ChallengeManager::Instance()->ChallengeUpdated.RemoveAll(this);
    TranslationSystem::Instance().OnLanguageChanged.RemoveAll(this);
    Clean();
}

void UIFriends::Back() { UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel(); }

// ---- the list --------------------------------------------------------------------------------------

void UIFriends::InitializePlayerData() {
    std::string code = Meta::Player().FriendCode;
    // Only for display: ABCD1234 becomes ABCD-1234. The code is a copy, so the player's data keeps
    // the form without a dash. Four characters or fewer stay as they are.
    if (code.size() > 4) code.insert(4, "-");
    PlayerCode->SetText(code);
    _shownChallengesLeft.reset();  // and written anew, perhaps in another language
}

void UIFriends::DisplayFriends() {
    InitializePlayerData();
    // The old rows must go first, as the loops below add a row for each person without looking for
    // an existing one.
    Clean();
    _deleteMode = false;  // new rows have their ordinary buttons
    const auto& friends = FriendManager::Instance()->Friends();
    for (const auto& [id, person] : friends) AddFriendToList(person);

    const ChallengeManager& challenges = *ChallengeManager::Instance();
    for (const auto& [id, challenge] : challenges.GetChallenges()) {
        const std::string& opponent = ChallengeSide::Opponent(*challenge);
        // A friend already has his row, and CreateFriendEntry has put the challenge into it. Only
        // opponents who are no friends get a row here.
        if (IsPast(*challenge) || friends.contains(opponent)) continue;
        // A guest whose public data is not there yet is passed over, until a later DisplayFriends
        // finds it.
        if (const auto* guest = challenges.GetGuestChallengerPublicData().Find(opponent)) AddChallengerToList(**guest);
    }
    SortFriends();
    EmptyNote->SetActive(_friendEntryList.IsEmpty());
}

void UIFriends::AddFriendToList(const Data::Shared<Data::Social::Friend>& person) {
    FriendEntry& row = CreateFriendEntry(person, *FriendManager::Instance()->GetPublicData(person->BackendPlayerID));
    // The action holds its own share of the friend's data, so it can still be used after the
    // manager's list has changed.
    row.SetDeleteFriendAction([this, person] { AskToRemove(*person); });
}

// Without friend data the row depends on its challenge alone, and it gets no action for deleting.
void UIFriends::AddChallengerToList(const Data::User::Public& profile) { CreateFriendEntry(nullptr, profile); }

FriendEntry& UIFriends::CreateFriendEntry(const Data::Shared<Data::Social::Friend>& person,
                                          const Data::User::Public& profile) {
    FriendEntry& row = _friendEntryList.Add(*FriendEntryTemplate, *FriendList);
    row.SetFriendData(person);
    row.SetFriendPublicData(profile);
    row.SetOnChallengeStart([this] { Clean(); });
    // Comes last, because it reads the friend and the public data that were set just above.
    CheckChallenge(row);
    return row;
}

// ---- its order -------------------------------------------------------------------------------------

void UIFriends::ToggleSortType() {
    static constexpr const char* Keys[] = {"UIFriends_SortLastOnline", "UIFriends_SortAdded", "UIFriends_SortAlpha"};
    // Goes round the three keys: after Alphabetical, (2 + 1) % 3 = 0 leads back to LastOnline.
    // Keys must have the same order as SortType.
    _sortType = SortType((size_t(_sortType) + 1) % std::size(Keys));
    SortButtonText->Text = Keys[size_t(_sortType)];
    ChangeSort();
}

void UIFriends::ToggleSortDirection() {
    const bool wasAscending = _sortDirection == SortDirection::Ascending;
    _sortDirection = wasAscending ? SortDirection::Descending : SortDirection::Ascending;
    SortArrow->SetLocalRotation(wasAscending ? 180 : 0);
    ChangeSort();
}

// Reorders the rows that exist and makes no new ones, so the delete mode stays as it is.
void UIFriends::ChangeSort() {
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Neutral);
    SortFriends();
}

void UIFriends::SortFriends() {
    static constexpr std::array Comparisons = {SortByOnlineDate, SortByDate, SortByName};  // by SortType
    // Challenges decide first, whatever the direction. Only then does the chosen key count, and
    // the direction just picks which sign comes first: ascending by LastOnline puts the latest
    // visitor on top, descending the one longest away. Equal rows give false both ways, as a sort
    // needs from its comparison.
    _friendEntryList.Sort([this](const FriendEntry& a, const FriendEntry& b) {
        if (const int order = SortChallengeEntries(a, b)) return order < 0;
        const int order = Comparisons[size_t(_sortType)](a, b);
        return _sortDirection == SortDirection::Ascending ? order < 0 : order > 0;
    });
}

// ---- removing friends ------------------------------------------------------------------------------

void UIFriends::ToggleManageFriends() {
    _deleteMode = !_deleteMode;
    for (FriendEntry* row : _friendEntryList)
        _deleteMode ? row->SetEntryMode(FriendEntry::Mode::Delete) : row->SetEntryChallengeReceive(nullptr);
}

void UIFriends::AskToRemove(const Data::Social::Friend& person) {
    // The name was chosen by somebody else, so it goes through NeutralizeForeignText before it
    // becomes part of a message. Remove receives this form for its own message too.
    const std::string name = NeutralizeForeignText(person.DisplayName);
    // Copies the ID and the name instead of holding on to person, because the list may be
    // refreshed while the question is open.
    auto remove = [this, id = person.BackendPlayerID, name] { Remove(id, name); };
    Popups().PopupConfirmation->Show(Format("UIFriends_RemoveConfirm", {name}), remove, nullptr, true,
                                     "UIFriends_Remove");
}

void UIFriends::Remove(const std::string& playerID, const std::string& shownName) {
    // The parameters are references, but this capture copies both strings, so they are still there
    // when the answer arrives.
    auto onRemoved = [=, this] {
        WaitWindow().Hide();
        DisplayFriends();
        ShowMessage("UIFriends_FriendRemoved", {shownName});
        // A challenge between the two goes on, in the row of a guest.
        ChallengeManager& challenges = *ChallengeManager::Instance();
        // DisplayFriends takes guests from the challengers' public data, where somebody who was a
        // friend until now may be absent. Hence the update for this one player.
        if (challenges.FindChallengeFromUser(playerID)) challenges.UpdateChallengerPublicData({playerID}, false);
    };
    auto onFailed = [] {
        WaitWindow().Hide();
        ShowMessage("UIFriends_ErrorRemoving");
    };
    // Shown before the request starts, so that even an immediate answer would find the window open
    // and hide it.
    WaitWindow().Show();
    FriendManager::Instance()->DeleteFriend(playerID, {this, onRemoved}, {this, onFailed});
}

// ---- finding more ----------------------------------------------------------------------------------

void UIFriends::OpenSendRequest() { Popups().PopupFriendSendRequest.Get()->Show(); }
void UIFriends::CloseSendRequest() { Popups().PopupFriendSendRequest.Get()->Hide(); }
void UIFriends::CloseReceivedRequest() { Popups().PopupFriendReceivedRequest.Get()->Hide(); }
void UIFriends::OpenEditName() { Popups().PopupChangeName.Get()->Show(); }
void UIFriends::CloseEditName() { Popups().PopupChangeName.Get()->Hide(); }

void UIFriends::OpenReceivedRequest() {
    if (!FriendManager::Instance()->HasPendingRequests()) return ShowMessage("UIFriends_NoRequests");
    Popups().PopupFriendReceivedRequest.Get()->Show();
}

void UIFriends::OpenShareCode() {
    const std::string code = Meta::Player().FriendCode;
    auto share = [](const std::string& text) {
        ::Device::Current().ShareText(Meta::Translate("UIFriends_ShareMessageTitle"), text);
        WaitWindow().Hide();
    };
    // Either outcome ends in share, which also hides the wait window: with a link if one could be
    // made, otherwise with the bare code.
    auto shareLink = [share](const std::string& link) { share(Format("UIFriends_ShareMessage", {link})); };
    auto shareCode = [share, code] { share(Format("UIFriends_ShareMessageCode", {code})); };
    WaitWindow().Show();
    InviteLinksManager::Instance()->CreateFriendCodeShortLink(code, {this, shareLink}, {this, shareCode});
}
