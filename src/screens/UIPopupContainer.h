/*
 * Gives the rest of the program one object through which it reaches any popup, on top of the stack
 * that orders them. Popups are held as PopupBase and named only by forward declarations, so
 * including this header does not pull in their classes. A caller usually takes the container from
 * Instance(), tests the reference it needs, and then shows the popup directly, queues it, or uses
 * MakeWay to put the open one back afterwards.
 */
#pragma once
#include "presentation/windows/PopupConfirmation.h"
#include "presentation/windows/PopupMessage.h"
#include "presentation/windows/PopupStack.h"
#include "screens/ScreenRef.h"

namespace Backend::Request::Leaderboard {
// Enough for a reference to a vector of rows; whoever builds or reads one needs the full type.
struct Row;
}
namespace Data::Event {
struct EventData;
}
// Used below only by reference, so the declaration will do.
struct LevelData;
class PopupAudioSettings;
class PopupCelebration;
class PopupChallengeFriend;
class PopupChangeLanguage;
class PopupChangeName;
class PopupConsent;
class PopupControlSettings;
class PopupCredits;
class PopupDailyObjectives;
class PopupDailyRewards;
class PopupEquipmentStats;
class PopupEventResults;
class PopupEventRewards;
class PopupEventTickets;
class PopupFanChestDetails;
class PopupFriendReceivedRequest;
class PopupFriendSendRequest;
class PopupFriendSendRequestConfirmation;
class PopupLeaderboards;
class PopupLevelUp;
class PopupLinkSettings;
class PopupLootBoxBuy;
class PopupLootBoxDetails;
class PopupOneTimeOffer;
class PopupOpenRewards;
class PopupPrivacy;
class PopupSettings;
class PopupShopBuyInfo;
class PopupSkin;
class PopupTutorialLevels;

// The way to every popup. Each reference takes the object of its name below; in a scene without that popup it is
// none. See content/templates/ui/popups.json.
class UIPopupContainer : public PopupStack {
public:
    // Calling a popup's own methods through -> needs its header at that place. Get() gives the
    // PopupBase, with which it can be shown, hidden or asked without it.
    template <class Popup>
    using PopupRef = ScreenRef<Popup, PopupBase>;

    // These two are plain references, as their headers are included above and their classes are
    // known to everyone who uses the container.
    Ref<::PopupMessage> PopupMessage;
    Ref<::PopupConfirmation> PopupConfirmation;
    // The leading colons are needed here and below: the member has the name of its class and hides
    // it inside this one.
    PopupRef<::PopupLevelUp> PopupLevelUp;
    PopupRef<::PopupLeaderboards> PopupLeaderboards;
    PopupRef<::PopupFriendSendRequest> PopupFriendSendRequest;
    PopupRef<::PopupFriendSendRequestConfirmation> PopupFriendSendRequestConfirmation;
    PopupRef<::PopupFriendReceivedRequest> PopupFriendReceivedRequest;
    PopupRef<::PopupChangeName> PopupChangeName;
    PopupRef<::PopupLootBoxDetails> PopupLootBoxDetails;
    PopupRef<::PopupFanChestDetails> PopupFanChestDetails;
    PopupRef<::PopupChangeLanguage> PopupChangeLanguage;
    PopupRef<::PopupEventTickets> PopupEventTickets;
    PopupRef<::PopupChallengeFriend> PopupChallengeFriend;
    PopupRef<::PopupSkin> PopupSkin;
    PopupRef<::PopupCredits> PopupCredits;
    PopupRef<::PopupAudioSettings> PopupAudioSettings;
    PopupRef<::PopupControlSettings> PopupControlSettings;
    PopupRef<::PopupDailyObjectives> PopupDailyObjectives;
    PopupRef<::PopupSettings> PopupSettings;
    PopupRef<::PopupEventRewards> PopupEventRewards;
    PopupRef<::PopupEventResults> PopupEventResults;
    PopupRef<::PopupDailyRewards> PopupDailyRewards;
    PopupRef<::PopupOpenRewards> PopupOpenRewards;
    PopupRef<::PopupLinkSettings> PopupLinkSettings;
    // A second object of the class PopupLinkSettings, so the two references share their methods
    // but not their state.
    PopupRef<::PopupLinkSettings> PopupLinkReminder;
    PopupRef<::PopupTutorialLevels> PopupTutorialLevels;
    PopupRef<::PopupEquipmentStats> PopupEquipmentStats;
    PopupRef<::PopupConsent> PopupConsent;
    PopupRef<::PopupPrivacy> PopupPrivacy;
    PopupRef<::PopupShopBuyInfo> PopupShopBuyInfo;
    PopupRef<::PopupLootBoxBuy> PopupLootBoxBuy;
    PopupRef<::PopupOneTimeOffer> PopupOneTimeOffer;
    PopupRef<::PopupCelebration> PopupCelebration;

    // With the first board, which the caller has fetched.
    using BoardRows = std::vector<Backend::Request::Leaderboard::Row>;
    // For the board of a level; the caller keeps the level.
    void OpenLeaderboard(const BoardRows& rows, const LevelData& level);
    // For the board of an event, whose ownership is shared.
    void OpenLeaderboard(const BoardRows& rows, std::shared_ptr<Data::Event::EventData> event);

    // Stricter than having no popup open: the main menu has to be visible and loading completed as
    // well.
    bool IsIdle() const override;  // and the menus are there, without a lesson, a film or the page of odd jobs

    // That popup, or else the open one, comes back after the one that takes its place:
    //   UIPopupContainer::MakeWay(this).PopupCredits.Get()->Show();
    static UIPopupContainer& MakeWay(PopupBase* popup = Instance()->GetCurrentPopup());
    // Narrows the stack's own instance, so it is null if there is none or if it is a stack of
    // another class. Callers that may run in such a scene test it first.
    static UIPopupContainer* Instance() { return dynamic_cast<UIPopupContainer*>(PopupStack::Instance()); }
};
