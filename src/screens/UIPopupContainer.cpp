#include "screens/UIPopupContainer.h"

#include "screens/social/events/PopupLeaderboards.h"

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
    Instance()->AddPopupToDisplayStack(popup);
    return *Instance();
}

void UIPopupContainer::OpenLeaderboard(const BoardRows& rows, const LevelData& level) {
    PopupLeaderboards->ShowLeaderboard(rows, &level, nullptr);
}

void UIPopupContainer::OpenLeaderboard(const BoardRows& rows, std::shared_ptr<Data::Event::EventData> event) {
    PopupLeaderboards->ShowLeaderboard(rows, nullptr, std::move(event));
}
