/*
 * Finds players by name, by code, among Facebook friends or at random, and sends a friend request
 * to the one chosen. The current mode governs the display: the toggles set it, and OnFrame derives
 * panels, buttons and the empty-list label from it. Players found by name, through Facebook and at
 * random each have their own rows, which are kept when the popup closes. All four ways lead to
 * ConfirmAddFriend, rows through their own button and a code straight from the lookup. Only the
 * yes to its question calls Send, which makes the request.
 */
#include "screens/social/friends/PopupFriendSendRequest.h"

#include "backend/request/SocialRequests.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/social/FriendManager.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/friends/PopupFriendSendRequestConfirmation.h"

COMPONENT(PopupFriendSendRequest, PopupBase, ButtonPlayerName, ButtonFriendCode, ButtonFacebook, ButtonRandom,
          PlayerNamePanel, FriendCodePanel, FriendListPanel, FriendEntryTemplate, FriendList, Subtitle, InputPlayerName,
          ButtonFind, PlayerNameList, LabelNoResult, NoResultText, InputFriendCode, ButtonSendText, ButtonSend,
          TogglePlayerNameMode, ToggleFriendCodeMode, ToggleFacebookMode, ToggleRandomMode, FindFriend,
          ValidateFriendCode, SendFriendRequest, Refresh, CleanPlayerNames, CleanFacebook, CleanEntries)

using namespace SocialScreens;

namespace {
void ShowPlayer(FriendEntry& row, const Data::User::Public& player) {
    row.SetFriendPublicData(player);
    row.SetEntryMode(FriendEntry::Mode::AddFriend);
}

bool IsFacebookLinked() {
    const auto& linked = UserManager::Instance()->LinkedServices;
    return std::ranges::find(linked, SocialServices::Services::Facebook) != linked.end();
}
}  // namespace

// Draws the kept rows again and returns to the tab that was last open. It goes through the
// toggles, which set the subtitle and fetch a list that is still empty.
void PopupFriendSendRequest::OnShow() {
    using enum FriendRequestMode;
    PopupBase::OnShow();
    ButtonFacebook->Node().SetActive(IsFacebookLinked());
    // Hours may have passed since they were listed, or the language has changed.
    for (const FriendRows* rows : {&_playerNameList, &_facebookList, &_entryList})
        for (FriendEntry* row : *rows) ShowPlayer(*row, row->FriendPublicData);
    // If Facebook was the last tab but is no longer linked, none of these lines applies and the
    // name tab opens.
    if (_mode == Facebook && IsFacebookLinked()) return ToggleFacebookMode();
    if (_mode == FriendCode) return ToggleFriendCodeMode();
    if (_mode == Random) return ToggleRandomMode();
    TogglePlayerNameMode();
}

// Only the code is wiped; the typed name and the lists are there at the next opening.
void PopupFriendSendRequest::OnHide() {
    PopupBase::OnHide();
    InputFriendCode->SetText("");
}

// Leans on OnFrame, which enables ButtonFind only on the name tab with a name that is not blank.
// On the Facebook and random tabs this does nothing.
void PopupFriendSendRequest::Submit() {
    if (_mode == FriendRequestMode::FriendCode) return ValidateFriendCode();
    if (ButtonFind->Interactable) FindFriend();
}

void PopupFriendSendRequest::OnFrame() {
    using enum FriendRequestMode;
    FriendCodePanel->SetActive(_mode == FriendCode);
    PlayerNamePanel->SetActive(_mode == PlayerName);
    FriendListPanel->SetActive(_mode == Facebook || _mode == Random);
    // Repeated in each frame because Add switches new rows on. A Facebook reply that arrives after
    // a change to the random tab would otherwise show its rows among the others.
    _facebookList.SetActive(_mode == Facebook);  // the two share one list
    _entryList.SetActive(_mode == Random);

    ButtonPlayerName->OverrideIsPressedDown = _mode == PlayerName;
    ButtonFriendCode->OverrideIsPressedDown = _mode == FriendCode;
    ButtonFacebook->OverrideIsPressedDown = _mode == Facebook;
    ButtonRandom->OverrideIsPressedDown = _mode == Random;
    ButtonFind->Interactable = _mode == PlayerName && !Trim(InputPlayerName->Text()).empty();

    const FriendRows& shown = _mode == Random ? _entryList : _mode == Facebook ? _facebookList : _playerNameList;
    // The code tab has no list. Its mode falls through to the name rows above and has to be left
    // out here.
    LabelNoResult->SetActive(_mode != FriendCode && shown.IsEmpty());
}

// ---- the four ways ---------------------------------------------------------------------------------

void PopupFriendSendRequest::SetMode(FriendRequestMode mode, std::string_view subtitleKey) {
    // Opening the popup again sets the same mode, and then the player keeps his place in the list.
    if (mode != _mode) ScrollToTop(*FriendList);
    _mode = mode;
    Subtitle->Text = subtitleKey;
    NoResultText->Text = "UIFriendRequest_NoResult";
}

// The message takes this popup's place. The next time it would fail at once again, and no other tab could be reached.
FailureAnswer PopupFriendSendRequest::ExplainAndLeaveTab() {
    auto explain = [this](const Failure& failure) {
        // The code tab asks the backend for nothing when it opens, so it cannot fail in the same
        // way. The mode is set directly; the subtitle follows when OnShow calls the toggle.
        _mode = FriendRequestMode::FriendCode;
        Popup(failure);
    };
    return {this, explain};
}

void PopupFriendSendRequest::TogglePlayerNameMode() {
    SetMode(FriendRequestMode::PlayerName, "UIFriendRequest_ByName");
}
void PopupFriendSendRequest::ToggleFriendCodeMode() { SetMode(FriendRequestMode::FriendCode, "UIFriends_FriendCode"); }

// Here and below a reply replaces its list: two quick presses bring two.
void PopupFriendSendRequest::ToggleFacebookMode() {
    SetMode(FriendRequestMode::Facebook, "UIFriends_Facebook");
    // A filled list is kept and not fetched again. An empty one is asked for at each visit to the
    // tab.
    if (!_facebookList.IsEmpty()) return;
    auto list = [this](const FriendManager::FacebookFriends& players) {
        CleanFacebook();
        // Leaves out accounts without a public profile and those who are friends already.
        for (const auto& [id, player] : players)
            if (player.PublicData && !FriendManager::Instance()->Friends().contains(id))
                AddToList(_facebookList, *FriendList, *player.PublicData);
    };
    FriendManager::Instance()->GetFacebookFriendPlayers({this, list}, ExplainAndLeaveTab());
}

void PopupFriendSendRequest::ToggleRandomMode() {
    SetMode(FriendRequestMode::Random, "UIFriends_Random");
    if (!_entryList.IsEmpty()) return;
    auto list = [this](const std::vector<FriendManager::Profile>& players) {
        CleanEntries();
        // Skips players who have a request from this player already, since asking them again would
        // be refused.
        for (const FriendManager::Profile& player : Meta::Present(players))
            if (!FriendManager::Instance()->HasAsked(player->BackendPlayerID))
                AddToList(_entryList, *FriendList, *player);
        SortEntries();
    };
    FriendManager::Instance()->GetRandomPlayers({this, list}, ExplainAndLeaveTab());
}

// The list must be emptied first, as the toggles return early when it has rows. On the name and
// code tabs there is nothing to refresh.
void PopupFriendSendRequest::Refresh() {
    if (_mode == FriendRequestMode::Facebook && IsFacebookLinked()) {
        CleanFacebook();
        ToggleFacebookMode();
    } else if (_mode == FriendRequestMode::Random) {
        CleanEntries();
        ToggleRandomMode();
    }
}

void PopupFriendSendRequest::CleanPlayerNames() {
    _playerNameList.Clear();
    NoResultText->Text = "UIFriendRequest_NoResult";
}

void PopupFriendSendRequest::FindFriend() {
    // Old results go at once, before the reply and even if the name turns out too long, so they do
    // not stand beside a different search.
    CleanPlayerNames();
    const std::string name(Trim(InputPlayerName->Text()));
    // Counted in UTF-16 units and not in bytes: a letter with an accent is one unit, most emoji
    // are two.
    if (int(Utf16Length(name)) >= Meta::Config().Player.MaxNameChar) return;
    auto list = [this](const FriendManager::FindPlayerByNameResponse& reply) {
        CleanPlayerNames();
        // Until a search is answered the label has its first text. From here on it says that
        // nobody matched, which is seen only if no row is added below.
        NoResultText->Text = "UIFriendRequest_NoMatch";
        for (const FriendManager::Profile& player : Meta::Present(reply.Players))
            if (!FriendManager::Instance()->Friends().contains(player->BackendPlayerID))
                AddToList(_playerNameList, *PlayerNameList, *player);
    };
    FriendManager::Instance()->FindPlayerByPlayerName(name, {this, list}, Popup);
}

void PopupFriendSendRequest::AddToList(FriendRows& rows, Rectangle& list, const Data::User::Public& player) {
    ShowPlayer(rows.Add(*FriendEntryTemplate, list), player);
}

// Those nearest to the player's own level first.
void PopupFriendSendRequest::SortEntries() {
    // The gap has no sign. For a player of level 10, rows of level 4, 12 and 9 have gaps 6, 2 and
    // 1 and end up as 9, 12, 4. The sort is stable, so 9 and 11 would keep the order in which they
    // came.
    auto gap = [](const FriendEntry& row) { return std::abs(row.FriendPublicData.Level - Meta::Player().Level); };
    _entryList.Sort([gap](const FriendEntry& a, const FriendEntry& b) { return gap(a) < gap(b); });
}

// ---- by code ---------------------------------------------------------------------------------------

std::optional<std::string> PopupFriendSendRequest::ReadFriendCode(std::string typed) {
    typed = std::string(Trim(typed));  // a copied one often brings a blank along
    const size_t length = Utf16Length(typed), dash = typed.find('-');
    // Two shapes are accepted: "abcd1234", 8 long without a dash, and "abcd-1234", 9 long with the
    // dash at index 4. Both come out as "ABCD1234". Something like "abc-12345" has its dash at
    // index 3 and gives no code.
    const bool isPlain = length == 8 && dash == typed.npos;
    const bool isAsShown = length == 9 && dash == 4;
    if (!isPlain && !isAsShown) return {};
    std::erase(typed, '-');
    return UpperCase(typed, "en");  // a Turkish "i" has another capital
}

// Only the shape is checked here; whether the code belongs to anybody is learnt from the lookup.
void PopupFriendSendRequest::ValidateFriendCode() {
    if (const auto code = ReadFriendCode(InputFriendCode->Text())) return SendFriendRequest(*code);
    Popups().AddPopupToDisplayStack(this);
    ShowMessage("UIFriends_InvalidCode");
}

// Sends no request to the other player yet: it looks up whose code this is and hands him to
// ConfirmAddFriend. The flag drops further presses until either reply clears it.
void PopupFriendSendRequest::SendFriendRequest(const std::string& friendCode) {
    if (std::exchange(_requesting, true)) return;
    auto onFound = [this](const FriendManager::FindPlayerByCodeResponse& reply) {
        WaitWindow().Hide();
        _requesting = false;
        if (reply.Player) ConfirmAddFriend(*reply.Player);
    };
    auto onFailed = [this](const Failure& failure) {
        WaitWindow().Hide();
        _requesting = false;
        // Stacked before the message replaces it, so that the player comes back and can correct
        // the code.
        Popups().AddPopupToDisplayStack(this);
        ShowMessage("UIFriends_ErrorFinding", {int(failure.Code)});
    };
    WaitWindow().Show();
    FriendManager::Instance()->FindPlayerByFriendCode(friendCode, {this, onFound}, {this, onFailed});
}

// ---- asking ----------------------------------------------------------------------------------------

void PopupFriendSendRequest::ConfirmAddFriend(const Data::User::Public& player) {
    PopupFriendSendRequestConfirmation& confirmation = *UIPopupContainer::MakeWay().PopupFriendSendRequestConfirmation;
    confirmation.UserData = player;
    confirmation.Show(Meta::Translate("UIFriends_ConfirmSendRequest"), [this, player] { Send(player); });
}

void PopupFriendSendRequest::Send(const Data::User::Public& player) {
    auto onSent = [] {
        WaitWindow().Hide();
        ShowMessage("UIFriends_Sent");
        FriendManager::Instance()->FriendsUpdated();
    };
    auto onRefused = [id = player.BackendPlayerID](const Failure& failure) { ExplainRefusal(failure, id); };
    ShowMessage("UIFriends_Sending");
    // The message stands until the outcome replaces it, and its button stays off so that it is not
    // closed before then.
    Popups().PopupMessage->SetIsOkButtonEnabled(false);
    WaitWindow().Show();
    FriendManager::Instance()->SendFriendRequest(player.FriendCode, {this, onSent}, {this, onRefused});
}

// Hides the wait window for every code, then picks the message.
void PopupFriendSendRequest::ExplainRefusal(const Failure& failure, const std::string& playerID) {
    WaitWindow().Hide();
    switch (failure.Code) {
        case FailureCodes::Friend_AlreadyHasRequest:  // of either to the other
            // The code does not say who asked whom. HasAsked tells the two cases apart: either
            // this player's request is still open, or the other one has sent his.
            return ShowMessage(FriendManager::Instance()->HasAsked(playerID) ? "UIFriends_SentAlready"
                                                                             : "BackendError_502");
        case FailureCodes::Friend_CannotFriendSelf: return ShowMessage("BackendError_506");
        case FailureCodes::Friend_MaxFriendReached: return ShowMessage("UIFriends_ErrorMaxFriends");
        case FailureCodes::Friend_OtherUserMaxFriendReached: return ShowMessage("UIFriends_ErrorOtherMaxFriends");
        case FailureCodes::Friend_AlreadyHasFriend:
            // The backend knows of a friendship that the local list lacks, so the list is fetched
            // again. There is nothing to explain, and the sending message is simply closed.
            FriendManager::Instance()->UpdateFriendsFromServer();
            return Popups().PopupMessage->Hide();
        default: return ShowMessage("UIFriends_ErrorSending", {int(failure.Code)});
    }
}
