/*
 * Lists the reward brackets of an event and marks the one the player's present rank falls into.
 * Show notes the event and rank, fills the header and requests the brackets; OnGetRewardBracket
 * rebuilds the rows when they arrive and takes the wait window away.
 */
#include "screens/social/events/PopupEventRewards.h"

#include "backend/user/FailurePopup.h"
#include "metagame/rules/EventRules.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/events/EventHeader.h"
#include "screens/social/events/PopupEventRewardsItem.h"

COMPONENT(PopupEventRewards, PopupBase, LabelEventType, LabelRank, PopupEventRewardsItemTemplate, BracketList,
          ListScroll, PanelLevelInfo)

using namespace SocialScreens;

void PopupEventRewards::Show(EventManager::Event eventData) {
    // The event must not be null, as it is dereferenced at once. It and _currentRank are set
    // before the request because the reply handler reads both.
    _eventData = std::move(eventData);
    const Data::Event::EventData& event = *_eventData;
    const EventManager::EventPlayerInfo* standing = EventManager::Instance()->EventPlayerInfos().Find(event.GUID);
    _currentRank = standing ? standing->Rank : 0;

    PanelLevelInfo->SetEventLevelInfo(&event);
    LabelRank->SetText(EventManager::GetRankString(_currentRank));
    LabelEventType->Text = event.Type == Data::Event::EventType::Daily ? "UIEvent_Daily" : "UIEvent_Weekly";

    auto list = [this](const RewardManager::Brackets& brackets, int players) { OnGetRewardBracket(brackets, players); };
    auto onFailed = [this](const Failure& failure) {
        // A popup that was closed in the meantime is not put back on the stack.
        if (IsVisible()) Popups().AddPopupToDisplayStack(this);
        Popup(failure);
    };
    WaitWindow().Show();
    RewardManager::Instance()->GetRewardBracket(event, Rules::RewardTypeOf(event), {this, list}, {this, onFailed});
    Show();
}

void PopupEventRewards::OnGetRewardBracket(RewardManager::Brackets rewardBundles, int playerCount) {
    // The rows of the previous reply go first, or the new brackets would be appended to them.
    for (PopupEventRewardsItem* row : _eventRewardItems) Destroy(&row->Node());
    _eventRewardItems.clear();
    ScrollToTop(*BracketList);

    // The richest bracket comes first, measured by the sum of both currencies: 100 + 20 stands
    // before 50 + 50. Equipment and skins do not count, and equal sums keep the order they arrived
    // in.
    auto worth = [](const Data::User::RewardBundle& bundle) { return bundle.Ruvizaz + bundle.Rez; };
    std::ranges::stable_sort(rewardBundles, std::greater(), worth);
    PopupEventRewardsItem* ownRow = nullptr;
    for (const Data::User::RewardBundle& bundle : rewardBundles) {
        PopupEventRewardsItem* row = Clone(PopupEventRewardsItemTemplate, &BracketList->Node());
        // The player count is passed along with the rank because brackets can be given in
        // percentiles, which a rank alone cannot be compared with.
        const bool isOwn = Rules::IsInBracket(bundle, _currentRank, playerCount);
        row->Init(bundle, _eventData->Celebration, isOwn);
        _eventRewardItems.push_back(row);
        if (isOwn) ownRow = row;
    }
    // Waits until all rows exist. Without a bracket of his own the list stays at the top; if
    // several match, the last one is scrolled to.
    if (ownRow) ListScroll->ScrollTo(&ownRow->Node());
    WaitWindow().Hide();
}
