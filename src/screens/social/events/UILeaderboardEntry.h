/*
 * Holds the widgets, sprites and data of one leaderboard row. One of the two public initializers
 * fills it, and the data it keeps then serves the button handlers and the check made every frame.
 */
#pragma once
#include "backend/records/Social.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "metagame/events/LeaderboardEntry.h"

class UIRainbowText;

// One row of a leaderboard. It is filled once, right after it is made.
class UILeaderboardEntry : public Component {
public:
    // The order matters: the first three values equal Rank - 1, and each value is an index into
    // CrownSprites.
    enum class RankType { Gold, Silver, Bronze, Player, Default };
    using Picture = std::shared_ptr<Sprite>;
    using Event = Data::Shared<Data::Event::EventData>;

    Ref<RichTextLabel> Rank, PlayerName, PlayerLevel, Score;
    Ref<UIRainbowText> RainbowNameLabel;  // in the place of the name
    Ref<Image> Background;
    Picture SpriteCurrentUserContainer, SpriteOtherUserContainer;
    Picture SpriteCurrentUserBlackContainer, SpriteOtherUserBlackContainer;
    Ref<Button> AddFriendButton;
    Ref<SceneObject> ButtonWatchReplay;
    Ref<Image> ImageTorvekSkin, ImageLunsaSkin;
    Ref<Image> RankFrame, RankCrown;
    Ref<SceneObject> FaceMask, TorvekFace, LunsaFace;
    Ref<Image> PanelScore, PanelVazi;
    std::vector<Picture> FrameSprites;  // of the first three
    std::vector<Picture> CrownSprites;  // by RankType

    void InitializeEventEntry(const LeaderboardEntry& entryData, Event eventData, bool isFriendsLeaderboard);
    void InitializeLevelEntry(const LeaderboardEntry& entryData);

    void AddFriend();
    void WatchReplay();

    void OnFrame() override { CheckAddFriendButtonState(); }

private:
    void InitializeEntry(const LeaderboardEntry& entryData, bool isFriendsLeaderboard);
    // The lower bound keeps unranked entries, whose Rank is below 1, from giving a negative sprite
    // index.
    bool IsOnPodium() const { return _entryData.Rank >= 1 && _entryData.Rank <= 3; }
    void SetRankFrame();
    void SetRankCrown();
    void ShowAsFeatured();
    bool HasFace() const;
    void CheckAddFriendButtonState();

    Event _eventData;  // none on a level's board
    // The row's own copy, read by the buttons long after the initializer has returned.
    LeaderboardEntry _entryData;
    // True from a press of the add button until its lookup succeeds or fails.
    bool _requesting = false;
    bool _isCurrentUser = false;
};
