#pragma once
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "presentation/windows/PopupBase.h"

class EventHeader;
class PopupEventRewardsItem;
class TranslatedText;
class UIAutoScrollRect;

// What the ranks of a running event earn, and where the player would end up now.
class PopupEventRewards : public PopupBase {
public:
    Ref<TranslatedText> LabelEventType;
    Ref<RichTextLabel> LabelRank;
    Ref<PopupEventRewardsItem> PopupEventRewardsItemTemplate;
    Ref<Rectangle> BracketList;
    Ref<UIAutoScrollRect> ListScroll;
    Ref<EventHeader> PanelLevelInfo;

    using PopupBase::Show;
    void Show(EventManager::Event eventData);

private:
    void OnGetRewardBracket(RewardManager::Brackets rewardBundles, int playerCount);

    std::vector<Ref<PopupEventRewardsItem>> _eventRewardItems;
    EventManager::Event _eventData;
    int64_t _currentRank = 0;  // 0: none
};
