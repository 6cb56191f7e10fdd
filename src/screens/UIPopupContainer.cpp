/*
 * Registers the popups and adds what the plain stack can't know: whether the whole front end is at
 * rest, and how a leaderboard is opened. MakeWay puts a popup on the stack before its caller shows
 * another in its place.
 */
#include "screens/UIPopupContainer.h"

#include "screens/UIController.h"
#include "screens/social/events/PopupLeaderboards.h"
#include "startup/flow/LoadingFlowManager.h"
#include "startup/services/AdManager.h"
#include "startup/services/OfferwallManager.h"
#include "tutorial/TutorialManager.h"

// Each reference in the header has its entry here, marked as optional because a scene may lack the
// popup.
COMPONENT(UIPopupContainer, PopupStack, (PopupMessage, OptionalReference), (PopupConfirmation, OptionalReference),
          (PopupLevelUp, OptionalReference), (PopupLeaderboards, OptionalReference),
          (PopupFriendSendRequest, OptionalReference), (PopupFriendSendRequestConfirmation, OptionalReference),
          (PopupFriendReceivedRequest, OptionalReference), (PopupChangeName, OptionalReference),
          (PopupLootBoxDetails, OptionalReference), (PopupFanChestDetails, OptionalReference),
          (PopupChangeLanguage, OptionalReference), (PopupEventTickets, OptionalReference),
          (PopupChallengeFriend, OptionalReference), (PopupSkin, OptionalReference), (PopupCredits, OptionalReference),
          (PopupAudioSettings, OptionalReference), (PopupControlSettings, OptionalReference),
          (PopupDailyObjectives, OptionalReference), (PopupSettings, OptionalReference),
          (PopupEventRewards, OptionalReference), (PopupEventResults, OptionalReference),
          (PopupDailyRewards, OptionalReference), (PopupOpenRewards, OptionalReference),
          (PopupLinkSettings, OptionalReference), (PopupLinkReminder, OptionalReference),
          (PopupTutorialLevels, OptionalReference), (PopupEquipmentStats, OptionalReference),
          (PopupConsent, OptionalReference), (PopupPrivacy, OptionalReference), (PopupShopBuyInfo, OptionalReference),
          (PopupLootBoxBuy, OptionalReference), (PopupOneTimeOffer, OptionalReference),
          (PopupCelebration, OptionalReference))

UIPopupContainer& UIPopupContainer::MakeWay(PopupBase* popup) {
    // This has to come before the new popup is shown. The container is returned so that the caller
    // can go straight on to that popup.
    Instance()->AddPopupToDisplayStack(popup);
    return *Instance();
}

bool UIPopupContainer::IsIdle() const {
    // The tests stop at the first that fails, so the singletons are asked only when no popup is in
    // the way.
    return IsUncovered() && UIController::Instance()->MainMenu.Get()->IsVisible() &&
           LoadingFlowManager::Instance()->IsLoadingCompleted() &&
           !TutorialManager::Instance()->IsMenuTutorialPlaying() && !AdManager::Instance()->IsOpen() &&
           !OfferwallManager::Instance()->IsOpen();
}

void UIPopupContainer::OpenLeaderboard(const BoardRows& rows, const LevelData& level) {
    // Of the last two arguments exactly one is set, here the level and in the other overload the
    // event; that tells which kind of board it is.
    PopupLeaderboards->ShowLeaderboard(rows, &level, nullptr);
}

void UIPopupContainer::OpenLeaderboard(const BoardRows& rows, std::shared_ptr<Data::Event::EventData> event) {
    // The pointer is moved on, so the popup's call shares in owning the event.
    PopupLeaderboards->ShowLeaderboard(rows, nullptr, std::move(event));
}
