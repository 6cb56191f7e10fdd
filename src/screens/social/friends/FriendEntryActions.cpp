// What the buttons of a player's row ask of the backend. A list may be rebuilt while a reply is on its way, so
// nothing here counts on the row still showing the same player.
#include "backend/request/SocialRequests.h"
#include "backend/user/Currencies.h"
#include "level/run/LevelManager.h"
#include "metagame/Meta.h"
#include "metagame/social/ChallengeManager.h"
#include "presentation/localization/FontSprites.h"
#include "screens/main/profile/PopupChangeName.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/friends/FriendEntry.h"
#include "screens/social/friends/PopupFriendSendRequest.h"
#include "simulation/ghosts/GhostManager.h"

using namespace SocialScreens;

namespace {

constexpr float PauseAfterAccepting = 1.5f;  // seconds in which its reward flies to the counter

// The key is kept as a bare pointer until the reply comes, so it must outlive the request. The
// callers here pass string literals, which do.
FailureAnswer ExplainWith(const char* key) {
    return [key](const Failure& failure) {
        WaitWindow().Hide();
        ShowMessage(key, {failure.Code});
    };
}

// The backend may still refuse the run, and then the list is there as before.
Task TellOfStart(LevelManager& levels, FriendEntry::Action onChallengeStart) {
    while (levels.IsGameLoading) co_await NextFrame();
    if (levels.InPlay) onChallengeStart();
}

// Loads the ghost first and starts the level only in the reply to that. AttemptChallenge comes
// here directly, AcceptChallenge by way of ChallengeAcceptedRoutine.
void Attempt(const FriendEntry::Challenge& challenge, const FriendEntry::Action& onChallengeStart) {
    LevelManager* levels = LevelManager::Instance();
    // Drops a press that comes while a level is already loading, and a row without a challenge.
    if (!challenge || levels->IsGameLoading) return;
    WaitWindow().Show();
    // Both parameters are references, but [=] copies what they refer to. The reply thus keeps its
    // own challenge and action, even if the row has been given another since.
    auto start = [=] {
        if (!levels->StartChallenge(challenge->ChallengeID)) return WaitWindow().Hide();
        // TellOfStart takes the action by value, so the waiting task owns its copy after this
        // lambda has gone.
        if (onChallengeStart) levels->StartTask(TellOfStart(*levels, onChallengeStart));
    };
    auto giveUp = [levels](const Failure& failure) { levels->OnGhostLoadFail(failure); };
    GhostManager::Instance()->LoadGhost(challenge->GhostIDFrom, {levels, start}, {levels, giveUp}, false, false,
                                        challenge->ClientVersion);
}

// Parameters are taken by value because the routine sleeps: the reply and the lambda that started
// it are gone when it goes on, and references to them would dangle.
Task ChallengeAcceptedRoutine(FriendEntry::Challenge challenge, FriendEntry::Action onChallengeStart) {
    co_await RealSeconds(PauseAfterAccepting);
    Attempt(challenge, onChallengeStart);
}

}  // namespace

void FriendEntry::AddFriend() { Popups().PopupFriendSendRequest->ConfirmAddFriend(FriendPublicData); }

void FriendEntry::AttemptChallenge() { Attempt(ChallengeData, _actions.OnChallengeStart); }

// Replies and the routine are bound to the friends menu and not to the row, and capture nothing of
// the row. The run therefore starts even if the row shows somebody else by then.
void FriendEntry::AcceptChallenge() {
    if (!ChallengeData) return;
    UIWindow* window = UIController::Instance()->FriendsMenu.Get();
    auto onAccepted = [window,
                       onStart = _actions.OnChallengeStart](const ChallengeManager::AcceptChallengeResponse& reply) {
        // Comes before the check of the entry, so that the counter is right even when the reply
        // brings no challenge to play.
        Currencies::UpdateCurrency(CurrencyType::Rez, reply.RezTotal, CurrencyUpdateReason::ChallengeAccept);
        if (!reply.ChallengeEntry) return WaitWindow().Hide();
        window->StartTask(ChallengeAcceptedRoutine(reply.ChallengeEntry, onStart));
    };
    WaitWindow().Show(true);
    ChallengeManager::Instance()->AcceptChallenge(ChallengeData->ChallengeID, {window, onAccepted},
                                                  ExplainWith("UIChallenge_AcceptFailed"));
}

// Asks first and sends only on yes. The challenge is captured when the button is pressed, so the
// yes concerns the one in the question, whatever the row holds by then.
void FriendEntry::RejectChallenge() {
    if (!ChallengeData) return;
    auto reject = [this, challenge = ChallengeData] {
        auto onRejected = [this, challenge] {
            Redraw(ChallengeManager::Instance()->FindChallenge(challenge->ChallengeID));
        };
        ChallengeManager::Instance()->RejectChallenge(challenge->ChallengeID, {this, onRejected},
                                                      ExplainWith("UIChallenge_RejectFailed"));
    };
    // A row without FriendData shows a stranger, whose name stands only in the public profile.
    const std::string& name = FriendData ? FriendData->DisplayName : FriendPublicData.DisplayName;
    const std::string question = Format("Popup_Confirm_DeclineChallenge", {NeutralizeForeignText(name)});
    Popups().PopupConfirmation->Show(question, reject, nullptr, true, "Common_Yes");
}

// RewardClaimed is set before the request goes out, so a second press does nothing. Success leaves
// it set; a failure takes it back, so that the player can try again.
void FriendEntry::ClaimReward() {
    if (!ChallengeData || RewardClaimed) return;
    auto onClaimed = [this](const ChallengeManager::ChallengeRewardResponse& reply) {
        WaitWindow().Hide();
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, reply.RuvizazTotal, CurrencyUpdateReason::ChallengeReward);
        const std::string amount = FontSprites::Amount(FontSprites::Ruvizaz, reply.RuvizazAwarded);
        Popups().PopupMessage->Show(Format("UIChallenge_RewardReceive", {amount}) + "\n");
        Redraw(reply.ChallengeEntry);
    };
    auto onFailed = [this](const Failure& failure) {
        RewardClaimed = false;
        ExplainWith("UIChallenge_ClaimFailed")(failure);
    };
    RewardClaimed = true;
    WaitWindow().Show();
    ChallengeManager::Instance()->ClaimReward(ChallengeData->ChallengeID, {this, onClaimed}, {this, onFailed});
}

// Draws the changed challenge only if the row still holds the same one. If the row went from
// challenge 7 to 9 during the request, a reply about 7 must not overwrite 9, so the lists are told
// to redraw themselves instead. A missing entry takes the same way.
void FriendEntry::Redraw(const Challenge& changed) {
    const bool isStillHere = changed && ChallengeData && ChallengeData->ChallengeID == changed->ChallengeID;
    if (!isStillHere) return ChallengeManager::Instance()->ChallengeUpdated();  // then the whole list
    // Must come before the calls below: they are handed no challenge, and a null one means that
    // the row keeps what it has.
    ChallengeData = changed;
    changed->State == Data::Challenge::ChallengeState::Done ? SetEntryChallengeDone()
                                                            : SetEntryChallengeReceive(nullptr);
}

void FriendEntry::WatchReplay() { ShowMessage("UIChallenge_NoReplay"); }

void FriendEntry::EditPlayerName() {
    Popups().PopupChangeName->Show(Answer<>(this, [this] { SetName(Meta::Player().DisplayName); }));
}
