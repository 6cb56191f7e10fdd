/*
 * Draws one player's row for the friend lists, friend requests and challenges. SetFriendData and
 * SetFriendPublicData supply the player, and SetEntryMode turns on the panels that fit the mode.
 * For challenges, SetEntryChallengeReceive and SetEntryChallengeSend read the challenge's state
 * and the player's side in it, choose the mode and then adjust what SetEntryMode has reset.
 * OnFrame refreshes the texts that depend on time or on sent requests. The friend must be set
 * before the challenge, because SetFriendData drops the challenge.
 */
#include "screens/social/friends/FriendEntry.h"

#include "level/run/LevelManager.h"
#include "metagame/social/ChallengeSide.h"
#include "metagame/social/FriendManager.h"
#include "presentation/widgets/UIRainbowText.h"
#include "screens/PlayerLevel.h"
#include "screens/social/SocialScreens.h"
#include "simulation/run/GameResult.h"

ENUMERATION(FriendEntry::Mode, Normal, Edit, Request, AddFriend, AddFriendConfirm, ChallengeSend, ChallengeReceive,
            ChallengeReward, Delete)
COMPONENT(FriendEntry, Component, EntryMode, Name, Level, Guest, Status, RightMessage, RainbowNameLabel,
          TorvekSkinImage, LunsaSkinImage, AddFriendPanel, AddFriendButton, ContainerFrames, ChallengeInfoPanel,
          ChallengeSendPanel, ChallengeReceivePanel, ChallengeRewardPanel, RequestChallengeButton,
          AcceptChallengeButton, RejectChallengeButton, AttemptChallengeButton, ClaimRewardButton, WatchReplayButton,
          ChallengeText, ExpireText, ChallengeLevel, YourScoreTitle, YourScore, YourStar, FriendScoreTitle, FriendScore,
          FriendStar, ColorHighLight, ColorRegular, TimerObject, Container, RequestPanel, EditButton, DeletePanel,
          DeleteButton, Edit, ChallengeFriend, AcceptRequest, RejectRequest, DeleteFriend, AddFriend, AcceptChallenge,
          RejectChallenge, AttemptChallenge, ClaimReward, WatchReplay, EditPlayerName)

using namespace SocialScreens;
using Data::Challenge::ChallengeState;

namespace {
// In seconds, as it is compared with summed frame times.
constexpr float TimeToWaitForTextUpdate = 1;
// Someone last seen within these five minutes still counts as online.
constexpr int64_t OnlineThreshold = 300'000;  // milliseconds
// 30 days in milliseconds, beyond which the status no longer says how long ago.
constexpr int64_t LongGone = 30 * 86'400'000LL;
constexpr int RainbowTag = 1;
}  // namespace

void FriendEntry::OnFrame() {
    _textUpdateTimer += Time::Delta();
    // Limits the work below to about once a second; the other frames only add up time.
    if (_textUpdateTimer <= TimeToWaitForTextUpdate) return;
    _textUpdateTimer = 0;

    // Texts are put together only when they would read differently.
    if (EntryMode == Mode::AddFriend && IsRequested() != RightMessage->Node().IsActiveSelf()) UpdateAddFriendMessage();
    // Without a challenge there is no countdown to compare, so the row is refreshed each time,
    // which keeps the request button in step with the challenges remaining.
    if (EntryMode == Mode::ChallengeSend && (!ChallengeData || TimeRemaining() != _timeInMessage))
        UpdateSendChallengeMessage();
    if (EntryMode == Mode::ChallengeReceive || EntryMode == Mode::ChallengeReward) UpdateExpireTimer();
}

// ---- the player ------------------------------------------------------------------------------------

void FriendEntry::Forget() {
    // Drops the challenge as well. EntryMode and FriendPublicData stay as they were until they are
    // set again.
    SetFriendData(nullptr);
    _actions = {};
    RequestingChallenge = RewardClaimed = false;
    AddFriendButton->Interactable = true;
    TimerObject->SetActive(true);
}

void FriendEntry::SetFriendData(Data::Shared<Data::Social::Friend> friendData) {
    FriendData = std::move(friendData);
    // The old challenge belonged to the player shown before.
    ChallengeData = nullptr;
}

void FriendEntry::SetFriendPublicData(const Data::User::Public& profile) {
    FriendPublicData = profile;
    // EntryMode is read here, so the mode should be set before the profile where the node's name
    // matters.
    if (EntryMode != Mode::AddFriendConfirm) Node().SetName(profile.BackendPlayerID);  // tells the rows of a list apart
    SetName(profile.DisplayName);
    const auto [levelKey, level] = PlayerLevelText(profile.Level, profile.ParagonLevel);
    Level->SetText(Format(levelKey, {level}));
    SetStatus();
    ShowSkins(*TorvekSkinImage, profile.TorvekSkin, *LunsaSkinImage, profile.LunsaSkin);
    // Exactly one of the two labels is shown; SetName has given both the same text.
    Name->Node().SetActive(profile.Tag != RainbowTag);
    RainbowNameLabel->Node().SetActive(profile.Tag == RainbowTag);
}

void FriendEntry::SetName(std::string_view name) {
    Name->SetText(NeutralizeForeignText(name));
    // Copies the label's text rather than the raw name, so the rainbow label shows the neutralized
    // form too.
    RainbowNameLabel->Text->SetText(Name->Text());
}

void FriendEntry::SetStatus() {
    // Zero stands for no known time, and counting from it would give a huge absence.
    if (FriendPublicData.LastOnline == 0) return HideStatus();
    // The threshold is taken off first, so the absence counts from the end of the online period.
    // Last seen 4 minutes ago gives -60,000 and reads as online; 65 minutes ago gives 3,600,000,
    // one hour offline.
    const int64_t offline = Meta::ServerNow() - FriendPublicData.LastOnline - OnlineThreshold;
    if (offline < 0) return Status->SetText(Meta::Translate("UIFriends_Online"));
    if (offline >= LongGone) return Status->SetText(Meta::Translate("UIFriends_Offline"));
    Status->SetText(Format("UIFriends_OfflineAgo", {TimeHelper::FormatRemainingTimeMs(offline)}));
}

// ---- modes -----------------------------------------------------------------------------------------

void FriendEntry::SetEntryMode(Mode mode) {
    EntryMode = mode;
    // Resets stars, colours, labels and frame, so callers that want others must set them after
    // SetEntryMode.
    InitChallengeInfoPanel();

    const bool showsChallenge = mode == Mode::ChallengeReceive || mode == Mode::ChallengeReward;
    EditButton->Node().SetActive(mode == Mode::Edit);
    AddFriendPanel->SetActive(mode == Mode::AddFriend);
    RequestPanel->SetActive(mode == Mode::Request);
    ChallengeSendPanel->SetActive(mode == Mode::ChallengeSend);
    ChallengeReceivePanel->SetActive(mode == Mode::ChallengeReceive);
    ChallengeRewardPanel->SetActive(mode == Mode::ChallengeReward);
    ChallengeInfoPanel->SetActive(showsChallenge);
    ChallengeText->Node().SetActive(showsChallenge);
    // Deleting is offered only for a friend: without FriendData both delete controls stay hidden.
    DeletePanel->SetActive(FriendData && (mode == Mode::Normal || showsChallenge));
    DeleteButton->Node().SetActive(FriendData && mode == Mode::Delete);

    // For a player already asked, this hides the AddFriendPanel turned on above and shows the
    // message in its place.
    if (mode == Mode::AddFriend)
        UpdateAddFriendMessage();
    else
        ClearMessage();
}

void FriendEntry::InitChallengeInfoPanel() {
    YourStar->SetActive(false);
    FriendStar->SetActive(false);
    Guest->SetActive(false);
    for (RichTextLabel* label : {YourScoreTitle, YourScore, FriendScoreTitle, FriendScore}) {
        label->SetColor(ColorRegular);
        // ShowRejectedChallenge may have hidden these labels, so they are turned on again for
        // whatever comes next.
        label->Node().SetActive(true);
    }
    ExpireText->SetColor(ColorRegular);
    UpdateChallengeScores();

    // A finished challenge gets its final frame later, in SetEntryChallengeDone.
    if (!ChallengeData || ChallengeData->State == ChallengeState::Done) return SetFrame(ContainerFrameType::Normal);
    SetFrame(ChallengeSide::IsSender(*ChallengeData) ? ContainerFrameType::Deactivated : ContainerFrameType::Challenge);
}

void FriendEntry::DisplayRightMessage(std::string_view text) {
    RightMessage->SetText(text);
    // An empty text hides the label. OnFrame relies on this, taking a visible label to mean that
    // the request is already shown as sent.
    RightMessage->Node().SetActive(!text.empty());
}

bool FriendEntry::IsRequested() const { return FriendManager::Instance()->HasAsked(FriendPublicData.BackendPlayerID); }

void FriendEntry::UpdateAddFriendMessage() {
    const bool isRequested = IsRequested();
    DisplayRightMessage(isRequested ? Meta::Translate("UIFriends_RequestSent") : "");
    AddFriendPanel->SetActive(!isRequested);
}

void FriendEntry::OfferFriendship(bool isOffered) {
    // Must follow SetEntryMode, which hides this panel in the challenge modes. Someone who is
    // already a friend gets no offer.
    AddFriendPanel->SetActive(isOffered && !FriendData);
    AddFriendButton->Interactable = !IsRequested();
}

// ---- a challenge in the friends window -------------------------------------------------------------

void FriendEntry::UpdateChallengeScores() {
    if (!ChallengeData) return;
    const bool isSender = ChallengeSide::IsSender(*ChallengeData);
    const int from = ChallengeData->ScoreFrom, to = ChallengeData->ScoreTo;
    // The scores are stored by sender and receiver and shown by side: with ScoreFrom 500 and
    // ScoreTo 300, the receiver sees 300 as their own and 500 as the friend's.
    YourScore->SetText(GameResult::GetDisplayDistance(isSender ? from : to, true));
    FriendScore->SetText(GameResult::GetDisplayDistance(isSender ? to : from, true));
}

void FriendEntry::SetEntryChallengeReceive(const Challenge& challenge) {
    // Null keeps the challenge already held, so the row can be redrawn without passing it again.
    if (challenge) ChallengeData = challenge;
    if (!ChallengeData) return SetEntryMode(Mode::Normal);
    ChallengeLevel->SetText(LevelManager::Instance()->TitleOf(ChallengeData->LevelGUID));

    const bool isSender = ChallengeSide::IsSender(*ChallengeData);
    switch (ChallengeData->State) {
        case ChallengeState::Pending:
            // A request that ran out unanswered is no longer shown as a challenge.
            if (IsExpired()) return SetEntryMode(Mode::Normal);
            ShowOpenChallenge(isSender ? "UIChallenge_Requested" : "UIChallenge_Request");
            break;
        case ChallengeState::Accepted:
            ShowOpenChallenge("UIChallenge_On");
            // Only the sender gets the offer here, and it comes after ShowOpenChallenge, whose
            // mode change hides the panel.
            OfferFriendship(isSender);
            break;
        case ChallengeState::Rejected:
            // Its sender is spared the news.
            isSender ? ShowOpenChallenge("UIChallenge_Requested") : ShowRejectedChallenge();
            break;
        case ChallengeState::Done:
            RewardClaimed = ChallengeSide::IsRewardCollected(*ChallengeData);
            // Expiry alone does not remove the row: a reward not yet collected keeps it on view.
            if (IsExpired() && RewardClaimed)
                SetEntryMode(Mode::Normal);
            else
                SetEntryChallengeDone();
            break;
    }
    // Comes last because each SetEntryMode above hides the guest mark.
    Guest->SetActive(!FriendData);
}

void FriendEntry::ShowOpenChallenge(std::string_view textKey) {
    SetEntryMode(Mode::ChallengeReceive);
    ChallengeText->SetText(Meta::Translate(textKey));
    const bool waitsForAnswer = ChallengeSide::WaitsForAnswer(*ChallengeData);
    // Once the challenge is accepted, the run left to do is the receiver's, so the sender gets no
    // attempt button.
    const bool waitsForRun =
        !ChallengeSide::IsSender(*ChallengeData) && ChallengeData->State == ChallengeState::Accepted;
    AcceptChallengeButton->Node().SetActive(waitsForAnswer);
    RejectChallengeButton->Node().SetActive(waitsForAnswer);
    AttemptChallengeButton->Node().SetActive(waitsForRun);
    // Writes the time at once instead of leaving an old text until the next refresh in OnFrame.
    UpdateExpireTimer();
}

void FriendEntry::ShowRejectedChallenge() {
    ShowOpenChallenge("UIChallenge_Rejected");
    // ShowOpenChallenge has just made these labels visible, so they can be hidden only now.
    for (RichTextLabel* label : {YourScoreTitle, YourScore, FriendScoreTitle, FriendScore})
        label->Node().SetActive(false);
    SetFrame(ContainerFrameType::Deactivated);
}

void FriendEntry::SetEntryChallengeDone() {
    // There is no separate text for a draw: if Winner is not this player, the row reads as lost.
    const bool hasWon = ChallengeData->Winner == Meta::PlayerID();
    RewardClaimed = ChallengeSide::IsRewardCollected(*ChallengeData);
    SetEntryMode(Mode::ChallengeReward);
    ChallengeText->SetText(Meta::Translate(hasWon ? "UIChallenge_Won" : "UIChallenge_Lost"));
    ClaimRewardButton->Node().SetActive(!RewardClaimed);
    YourStar->SetActive(hasWon);
    FriendStar->SetActive(!hasWon);

    if (RewardClaimed) {
        SetFrame(ContainerFrameType::Deactivated);
    } else {
        SetFrame(hasWon ? ContainerFrameType::Victory : ContainerFrameType::Defeat);
        // These colours have to follow SetEntryMode, which resets them to ColorRegular. After a
        // win both titles are white; after a loss the friend's is highlighted and the player's own
        // stays regular.
        ExpireText->SetColor(White);
        YourScoreTitle->SetColor(hasWon ? White : ColorRegular);
        FriendScoreTitle->SetColor(hasWon ? White : ColorHighLight);
    }
    UpdateExpireTimer();
    Guest->SetActive(!FriendData);
    // Friendship is offered once the reward has been collected, so until then the row has only the
    // claim to press.
    OfferFriendship(RewardClaimed);
}

// ---- a challenge to be sent ------------------------------------------------------------------------

void FriendEntry::SetEntryChallengeSend(const Challenge& challenge) {
    if (challenge) ChallengeData = challenge;
    SetEntryMode(Mode::ChallengeSend);
    // Follows SetEntryMode, which turns the send panel on and clears the message; a running
    // challenge then replaces them.
    UpdateSendChallengeMessage();
}

void FriendEntry::UpdateSendChallengeMessage() {
    // A new challenge can be sent only when none is held or both sides have collected. If the
    // sender has collected and the receiver has not, the old one still blocks the row.
    const bool isFree = !ChallengeData || (ChallengeData->RewardFromCollected && ChallengeData->RewardToCollected);
    RequestChallengeButton->Node().SetActive(isFree);
    // Remembered so that OnFrame can tell when the countdown reads differently.
    _timeInMessage = TimeRemaining();
    if (isFree) {
        // With no challenges remaining the button stays visible but cannot be pressed.
        RequestChallengeButton->Interactable = FriendManager::Instance()->ChallengesRemaining() > 0;
        return ClearMessage();
    }

    const bool isSender = ChallengeSide::IsSender(*ChallengeData);
    // The key for an accepted challenge; the other states replace it below.
    std::string_view key = "UIChallenge_Ongoing";
    switch (ChallengeData->State) {
        case ChallengeState::Pending: key = isSender ? "UIChallenge_Sent" : "UIChallenge_Pending"; break;
        // The sender's text does not say that the challenge was rejected.
        case ChallengeState::Rejected: key = isSender ? "UIChallenge_Pending" : "UIChallenge_In"; break;
        case ChallengeState::Done: key = IsExpired() ? "UIChallenge_RewardPending" : "UIChallenge_In"; break;
        case ChallengeState::Accepted: break;
    }
    ChallengeMessage(Format(key, {_timeInMessage}));
}

void FriendEntry::ChallengeMessage(std::string_view text) {
    // Panels and message exclude each other; SetEntryMode decides on the panels again.
    ChallengeSendPanel->SetActive(false);
    ChallengeReceivePanel->SetActive(false);
    SetFrame(ContainerFrameType::Deactivated);
    DisplayRightMessage(text);
}

// ---- the time left ---------------------------------------------------------------------------------

void FriendEntry::UpdateExpireTimer() {
    // After expiry both the timer object and its text disappear, so no run-out countdown is left
    // standing.
    TimerObject->SetActive(!IsExpired());
    ExpireText->SetText(IsExpired() ? "" : TimeRemaining());
}

std::string_view FriendEntry::TimeRemaining() {
    // The placeholder lets callers format a text without checking for a challenge first.
    if (!ChallengeData) return "--";
    return _countdown.Until(ChallengeData->ExpireDate);
}

DateTime FriendEntry::ExpireTime() const {
    // ExpireDate is in milliseconds. Without a challenge the time is made from zero, so a null
    // pointer is never read.
    return TimeHelper::FromMilliseconds(ChallengeData ? double(ChallengeData->ExpireDate) : 0);
}
