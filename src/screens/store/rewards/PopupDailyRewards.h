#pragma once
#include "backend/records/GameConfiguration.h"
#include "presentation/windows/PopupBase.h"

class UIRewardedItem;
class UIRewardedItemsSpawner;

// The calendar of the gifts for coming back. They are claimed in the shop.
class PopupDailyRewards : public PopupBase {
public:
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawner;
    Ref<UIRewardedItemsSpawner> BestRewardSpawner;  // that of the last day, which stands larger
    std::shared_ptr<Sprite> SpriteContainerClaimed, SpriteContainerCurrent, SpriteContainerUpcoming;
    Ref<SceneObject> RewardClaimedTemplate;
    Ref<SceneObject> TimerContainer;
    Ref<SceneObject> ReadyNote;  // in its place while a gift waits
    Ref<RichTextLabel> TimeLabel;

    void Show() override;
    void OnFrame() override;

private:
    void CreateDays();
    static UIRewardedItem* AddTile(UIRewardedItemsSpawner& tiles,
                                   const Data::GameConfiguration::DailyRewardConfigData& reward);  // or none
    void MarkClaimed(UIRewardedItem& tile);
    static int SecondsLeft();  // until the next one can be claimed
    void ShowTime();

    int _secondsLeft = 0;
};
