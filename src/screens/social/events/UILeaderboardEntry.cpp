/*
 * Fills one leaderboard row from an entry and handles its two buttons. The initializers for an
 * event and for a level share InitializeEntry, then each writes the score and decides whether the
 * row is featured. The entry and the event are kept because the buttons need them later: one looks
 * the player up and opens a friend request, the other starts a replay of the entry.
 */
#include "screens/social/events/UILeaderboardEntry.h"

#include "backend/request/SocialRequests.h"
#include "level/run/LevelManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/social/FriendManager.h"
#include "presentation/widgets/UIRainbowText.h"
#include "screens/ResultTime.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/events/PopupLeaderboards.h"
#include "screens/social/friends/PopupFriendSendRequest.h"
#include "simulation/run/GameResult.h"

COMPONENT(UILeaderboardEntry, Component, Rank, PlayerName, PlayerLevel, Score, RainbowNameLabel, Background,
          SpriteCurrentUserContainer, SpriteOtherUserContainer, SpriteCurrentUserBlackContainer,
          SpriteOtherUserBlackContainer, AddFriendButton, ButtonWatchReplay, ImageTorvekSkin, ImageLunsaSkin, RankFrame,
          RankCrown, FaceMask, TorvekFace, LunsaFace, PanelScore, PanelVazi, FrameSprites, CrownSprites, AddFriend,
          WatchReplay)

using namespace SocialScreens;

namespace {
// Values of an entry's Tag that put a face on its row; with another tag HasFace is false.
constexpr int TorvekTag = 1, LunsaTag = 2;
}

void UILeaderboardEntry::InitializeEventEntry(const LeaderboardEntry& entryData, Event eventData,
                                              bool isFriendsLeaderboard) {
    _eventData = std::move(eventData);
    InitializeEntry(entryData, isFriendsLeaderboard);
    const bool isRace = _eventData->Mode == Data::Event::Mode::Race;
    Score->SetText(isRace ? ResultTimeText(float(entryData.Score))
                          : GameResult::GetDisplayDistance(entryData.Score, true));
    // Comes after InitializeEntry, because ShowAsFeatured copies the text of PlayerName.
    if (HasFace()) ShowAsFeatured();
}

void UILeaderboardEntry::InitializeLevelEntry(const LeaderboardEntry& entryData) {
    // Passing true keeps the add button hidden, as on a friends' board.
    InitializeEntry(entryData, true);
    Score->SetText(GameResult::GetDisplayDistance(entryData.Score, true));
    const std::vector<std::string>& guests = Meta::Config().Leaderboard.GuestLBPlayerIDs;
    // A guest named in the configuration gets the rainbow name even without a face.
    if (HasFace() || std::ranges::find(guests, entryData.UserId) != guests.end()) ShowAsFeatured();
    // There is no event on a level's board, and WatchReplay dereferences one.
    ButtonWatchReplay->SetActive(false);
}

void UILeaderboardEntry::InitializeEntry(const LeaderboardEntry& entryData, bool isFriendsLeaderboard) {
    _entryData = entryData;
    _isCurrentUser = entryData.UserId == Meta::PlayerID();
    // Ranks below 1 all read as rank 0, the same text the popup gives a player without an entry.
    Rank->SetText(entryData.Rank < 1 ? EventManager::GetRankString(0) : std::to_string(entryData.Rank));
    PlayerName->SetText(NeutralizeForeignText(entryData.Username));
    PlayerLevel->SetText(Format("Common_Level", {entryData.Level}));
    ShowSkins(*ImageTorvekSkin, entryData.TorvekSkin, *ImageLunsaSkin, entryData.LunsaSkin);

    Background->SetSprite(_isCurrentUser ? SpriteCurrentUserContainer : SpriteOtherUserContainer);
    for (Image* panel : {PanelVazi, PanelScore})
        panel->SetSprite(_isCurrentUser ? SpriteCurrentUserBlackContainer : SpriteOtherUserBlackContainer);
    SetRankFrame();
    SetRankCrown();
    // Set before the check that follows, which skips a hidden button.
    AddFriendButton->Node().SetActive(!_isCurrentUser && !isFriendsLeaderboard);
    CheckAddFriendButtonState();
}

void UILeaderboardEntry::SetRankFrame() {
    RankFrame->Node().SetActive(IsOnPodium());
    // Ranks 1 to 3 use indexes 0 to 2, so FrameSprites needs three pictures; at() throws if one is
    // absent.
    if (IsOnPodium()) RankFrame->SetSprite(FrameSprites.at(size_t(_entryData.Rank - 1)));
}

void UILeaderboardEntry::SetRankCrown() {
    // A podium place goes before the player's own crown: the player's row gets Silver, index 1, at
    // rank 2 and Player, index 3, at rank 7. Someone else's row at rank 7 gets Default, index 4.
    RankType crown = _isCurrentUser ? RankType::Player : RankType::Default;
    if (IsOnPodium()) crown = RankType(_entryData.Rank - 1);
    RankCrown->SetSprite(CrownSprites.at(size_t(crown)));
}

bool UILeaderboardEntry::HasFace() const { return _entryData.Tag == TorvekTag || _entryData.Tag == LunsaTag; }

void UILeaderboardEntry::ShowAsFeatured() {
    PlayerName->Node().SetActive(false);
    // The rainbow label takes over the text already neutralized for PlayerName, so the name must
    // be set first.
    RainbowNameLabel->Text->SetText(PlayerName->Text());
    RainbowNameLabel->Node().SetActive(true);
    FaceMask->SetActive(HasFace());
    TorvekFace->SetActive(_entryData.Tag == TorvekTag);
    LunsaFace->SetActive(_entryData.Tag == LunsaTag);
}

// ---- its buttons -----------------------------------------------------------------------------------

void UILeaderboardEntry::CheckAddFriendButtonState() {
    if (!AddFriendButton->Node().IsActiveSelf()) return;
    const FriendManager& friends = *FriendManager::Instance();
    const std::string& id = _entryData.UserId;
    // Asked again each frame, so the button locks once a request is sent or the friend list fills
    // up while the row is on view.
    AddFriendButton->Interactable = !friends.HasMaxFriend() && !friends.HasAsked(id) && !friends.Friends().contains(id);
}

void UILeaderboardEntry::AddFriend() {
    // Only one lookup runs at a time: further presses are ignored until either callback clears the
    // flag.
    if (std::exchange(_requesting, true)) return;
    auto onFound = [this](const FriendManager::FindPlayerByCodeResponse& reply) {
        _requesting = false;
        // The lookup may find nobody, or the leaderboard may have been closed in the meantime;
        // then no request window opens.
        if (!reply.Player || !Popups().PopupLeaderboards->IsVisible()) return;
        Popups().PopupFriendSendRequest->ConfirmAddFriend(*reply.Player);
    };
    auto onFailed = [this](const Failure& failure) {
        _requesting = false;
        ShowMessage("UIFriends_ErrorFinding", {int(failure.Code)});
    };
    FriendManager::Instance()->FindPlayerByID(_entryData.UserId, {this, onFound}, {this, onFailed});
}

void UILeaderboardEntry::WatchReplay() {
    LevelManager& levels = *LevelManager::Instance();
    // A second press while a level is loading must not start another replay.
    if (levels.IsGameLoading) return;
    levels.StartEventReplay(*_eventData, _entryData);
    Popups().PopupLeaderboards.Get()->Hide();
}
