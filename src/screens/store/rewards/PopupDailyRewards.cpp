/*
 * Lays out a row of daily gifts, with the last day in a spawner of its own, and runs the countdown
 * to the next claim. ShowTime stores the seconds left in _secondsLeft, and CreateDays reads them
 * to choose the current day's frame, so ShowTime has to run first. OnFrame repeats both steps when
 * the countdown reaches zero.
 */
#include "screens/store/rewards/PopupDailyRewards.h"

#include "foundation/TimeHelper.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(PopupDailyRewards, PopupBase, RewardedItemsSpawner, BestRewardSpawner, SpriteContainerClaimed,
          SpriteContainerCurrent, SpriteContainerUpcoming, RewardClaimedTemplate, TimerContainer, ReadyNote, TimeLabel)

void PopupDailyRewards::Show() {
    PopupBase::Show();
    ShowTime();
    CreateDays();
}

void PopupDailyRewards::OnFrame() {
    // At 0 the countdown is over and the clock is not read again until the next Show. Before that,
    // work is done only when the whole second changes.
    if (_secondsLeft == 0 || SecondsLeft() == _secondsLeft) return;
    ShowTime();
    if (_secondsLeft == 0) CreateDays();  // the next one stands out
}

int PopupDailyRewards::SecondsLeft() {
    // Rounded up, so 0.2 seconds still count as 1 and 0 appears only when the wait is really over.
    // A negative time becomes 0.
    return int(std::ceil(std::max(DailyRewardManager::Instance()->TimeUntilClaim(), 0.f)));
}

void PopupDailyRewards::ShowTime() {
    _secondsLeft = SecondsLeft();
    TimerContainer->SetActive(_secondsLeft > 0);
    ReadyNote->SetActive(_secondsLeft == 0);
    TimeLabel->SetText(TimeHelper::FormatTimeSeconds(_secondsLeft));
}

// ---- the days ----

void PopupDailyRewards::CreateDays() {
    const DailyRewardManager& gifts = *DailyRewardManager::Instance();
    const auto& rewards = gifts.RewardsConfig().Rewards;
    const int days = int(rewards.size());
    // An index past the last day starts the calendar over: with 7 rewards, index 7 gives day 0,
    // and no tile is marked as claimed.
    const int today = gifts.CurrentIndex() < days ? gifts.CurrentIndex() : 0;

    RewardedItemsSpawner->Clear();
    BestRewardSpawner->Clear();
    for (int day = 0; day < days; ++day) {
        const auto* reward = rewards.Find(day);
        UIRewardedItemsSpawner& tiles = day == days - 1 ? *BestRewardSpawner : *RewardedItemsSpawner;
        UIRewardedItem* tile = reward ? AddTile(tiles, *reward) : nullptr;
        // A day without a reward, or with a type that AddTile has no case for, is left out and the
        // rest go on.
        if (!tile) continue;
        if (day < today)
            MarkClaimed(*tile);
        else
            tile->ImageContainer->SetSprite(day == today && _secondsLeft == 0 ? SpriteContainerCurrent
                                                                              : SpriteContainerUpcoming);
    }
}

UIRewardedItem* PopupDailyRewards::AddTile(UIRewardedItemsSpawner& tiles,
                                           const Data::GameConfiguration::DailyRewardConfigData& reward) {
    using enum Data::GameConfiguration::DailyRewardType;
    switch (reward.Type) {
        case Ruvizaz: return tiles.AddRuvizaz(int(reward.Amount));
        case Rez: return tiles.AddRez(int(reward.Amount));
        case LootBoxBronze: return tiles.AddLootBox(Data::LootBoxRarity::Bronze);
        case LootBoxSilver: return tiles.AddLootBox(Data::LootBoxRarity::Silver);
        case LootBoxGold: return tiles.AddLootBox(Data::LootBoxRarity::Gold);
    }
    return nullptr;
}

void PopupDailyRewards::MarkClaimed(UIRewardedItem& tile) {
    tile.ImageContainer->SetSprite(SpriteContainerClaimed);
    // The mark is a child of the tile, so scale 1 and position 0 are relative to it.
    SceneObject& mark = *Clone(RewardClaimedTemplate, &tile.Node());
    mark.SetLocalScale(1);
    mark.SetLocalPosition(Vector2(0, 0));
    mark.SetActive(true);
}
