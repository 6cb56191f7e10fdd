#pragma once
#include "backend/records/Social.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "foundation/TimeHelper.h"
#include "screens/CountdownText.h"

class UIRainbowText;

// One player in any list of players. Its mode says what stands beside his name. A challenge is answered by the row
// itself; its other buttons run what the list has given it.
class FriendEntry : public Component {
public:
    enum class Mode {
        Normal,
        Edit,
        Request,
        AddFriend,
        AddFriendConfirm,
        ChallengeSend,
        ChallengeReceive,
        ChallengeReward,
        Delete
    };
    enum class ContainerFrameType { Normal, Challenge, Defeat, Victory, Deactivated };
    using Challenge = Data::Shared<Data::Challenge::Entry>;
    using Action = std::function<void()>;

    Mode EntryMode = Mode::Normal;
    Ref<RichTextLabel> Name, Level, Status, RightMessage;
    Ref<SceneObject> Guest;
    Ref<UIRainbowText> RainbowNameLabel;  // in the place of the name
    Ref<Image> TorvekSkinImage, LunsaSkinImage;
    Ref<SceneObject> AddFriendPanel;
    Ref<Button> AddFriendButton;
    std::vector<std::shared_ptr<Sprite>> ContainerFrames;  // by ContainerFrameType
    Ref<SceneObject> ChallengeInfoPanel, ChallengeSendPanel, ChallengeReceivePanel, ChallengeRewardPanel;
    Ref<Button> RequestChallengeButton, AcceptChallengeButton, RejectChallengeButton, AttemptChallengeButton;
    Ref<Button> ClaimRewardButton, WatchReplayButton;
    Ref<RichTextLabel> ChallengeText, ExpireText, ChallengeLevel;
    Ref<RichTextLabel> YourScoreTitle, YourScore, FriendScoreTitle, FriendScore;
    Ref<SceneObject> YourStar, FriendStar;
    Color ColorHighLight = White, ColorRegular = White;
    Ref<SceneObject> TimerObject;
    Ref<Image> Container;
    Ref<SceneObject> RequestPanel;
    Ref<Button> EditButton;
    Ref<SceneObject> DeletePanel;  // in the place of the button
    Ref<Button> DeleteButton;

    Data::Shared<Data::Social::Friend> FriendData;  // none: he is no friend
    Data::User::Public FriendPublicData;
    Challenge ChallengeData;
    bool RequestingChallenge = false;  // for the list that sends them
    bool RewardClaimed = false;        // or the claim is on its way

    // ---- for the list ----
    void Forget();  // whom it showed before
    void SetFriendData(Data::Shared<Data::Social::Friend> friendData);
    void SetFriendPublicData(const Data::User::Public& profile);
    void SetChallengeEntry(Challenge challenge) { ChallengeData = std::move(challenge); }
    void SetEntryMode(Mode mode);
    // None keeps the challenge that the row has.
    void SetEntryChallengeSend(const Challenge& challenge);
    void SetEntryChallengeReceive(const Challenge& challenge);
    void SetEntryChallengeDone();
    void UpdateSendChallengeMessage();
    void HideStatus() { Status->SetText(""); }
    void DisplayRightMessage(std::string_view text);
    void ClearMessage() { DisplayRightMessage(""); }
    void RequestAccepted() { Node().SetActive(false); }
    void RequestRejected() { Node().SetActive(false); }
    int64_t FriendSince() const { return FriendData ? FriendData->FriendSince : 0; }
    DateTime ExpireTime() const;  // of the challenge

    void SetEditAction(Action action) { _actions.Edit = std::move(action); }
    void SetChallengeFriendAction(Action action) { _actions.ChallengeFriend = std::move(action); }
    void SetAcceptFriendAction(Action action) { _actions.AcceptFriend = std::move(action); }
    void SetRejectFriendAction(Action action) { _actions.RejectFriend = std::move(action); }
    void SetDeleteFriendAction(Action action) { _actions.DeleteFriend = std::move(action); }
    void SetOnChallengeStart(Action action) { _actions.OnChallengeStart = std::move(action); }

    // ---- its buttons, in FriendEntryActions.cpp ----
    void Edit() { Run(_actions.Edit); }
    void ChallengeFriend() { Run(_actions.ChallengeFriend); }
    void AcceptRequest() { Run(_actions.AcceptFriend); }
    void RejectRequest() { Run(_actions.RejectFriend); }
    void DeleteFriend() { Run(_actions.DeleteFriend); }
    void AddFriend();
    void AcceptChallenge();
    void RejectChallenge();
    void AttemptChallenge();
    void ClaimReward();
    void WatchReplay();
    void EditPlayerName();

    void OnFrame() override;

private:
    struct Actions {
        Action Edit, ChallengeFriend, AcceptFriend, RejectFriend, DeleteFriend, OnChallengeStart;
    };

    // A copy runs, since an action may hand this row to another player.
    static void Run(Action action) {
        if (action) action();
    }
    void Redraw(const Challenge& changed);

    void SetName(std::string_view name);
    void SetStatus();
    void SetFrame(ContainerFrameType frame) { Container->SetSprite(ContainerFrames.at(size_t(frame))); }
    void InitChallengeInfoPanel();
    void UpdateChallengeScores();
    void UpdateAddFriendMessage();
    void OfferFriendship(bool isOffered);
    void ShowOpenChallenge(std::string_view textKey);
    void ShowRejectedChallenge();
    void ChallengeMessage(std::string_view text);
    void UpdateExpireTimer();
    std::string_view TimeRemaining();

    bool IsRequested() const;  // as a friend, by the player
    bool IsExpired() const { return ExpireTime() <= TimeHelper::ServerTimeUpdated(); }

    Actions _actions;
    float _textUpdateTimer = 0;
    CountdownText _countdown;
    std::string _timeInMessage;  // as the message was last put together
};
