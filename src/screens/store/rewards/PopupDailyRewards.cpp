#include "screens/store/rewards/PopupDailyRewards.h"

#include "foundation/TimeHelper.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(PopupDailyRewards, PopupBase, RewardedItemsSpawner, BestRewardSpawner, SpriteContainerClaimed,
          SpriteContainerCurrent, SpriteContainerUpcoming, RewardClaimedTemplate, TimerContainer, ReadyNote, TimeLabel)

void PopupDailyRewards::Show() {
    PopupBase::Show();
    _time = std::max(DailyRewardManager::Instance()->TimeUntilClaim(), 0.f);
    ShowTime();
    CreateDays();
}

void PopupDailyRewards::OnFrame() {
    if (_time <= 0) return;
    _time = std::max(_time - Time::Delta(), 0.f);
    if (int(_time) < _oldTimeSecond || _time <= 0) ShowTime();
}

void PopupDailyRewards::ShowTime() {
    _oldTimeSecond = int(_time);
    TimerContainer->SetActive(_time > 0);
    ReadyNote->SetActive(_time <= 0);
    TimeLabel->SetText(TimeHelper::FormatTimeSeconds(_time));
}

// ---- the days ----

void PopupDailyRewards::CreateDays() {
    const DailyRewardManager& gifts = *DailyRewardManager::Instance();
    const auto& rewards = gifts.RewardsConfig().Rewards;
    const int days = int(rewards.size());
    const int today = gifts.CurrentIndex() < days ? gifts.CurrentIndex() : 0;

    RewardedItemsSpawner->Clear();
    BestRewardSpawner->Clear();
    for (int day = 0; day < days; ++day) {
        const auto* reward = rewards.Find(day);
        UIRewardedItemsSpawner& tiles = day == days - 1 ? *BestRewardSpawner : *RewardedItemsSpawner;
        UIRewardedItem* tile = reward ? AddTile(tiles, *reward) : nullptr;
        if (!tile) continue;
        if (day < today)
            MarkClaimed(*tile);
        else
            tile->ImageContainer->SetSprite(day == today && _time <= 0 ? SpriteContainerCurrent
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
    SceneObject& mark = *Clone(RewardClaimedTemplate, &tile.Node());
    mark.SetLocalScale(1);
    mark.SetLocalPosition(Vector2(0, 0));
    mark.SetActive(true);
}
