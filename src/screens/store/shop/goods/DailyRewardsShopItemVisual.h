#pragma once
#include "backend/records/GameConfiguration.h"
#include "screens/store/shop/EverySecond.h"
#include "screens/store/shop/goods/ShopItemVisual.h"

// The gift of the day, or the wait for the next one.
class DailyRewardsShopItemVisual : public ShopItemVisual {
public:
    using RewardType = Data::GameConfiguration::DailyRewardType;

    static std::optional<Data::LootBoxRarity> LootBoxType(RewardType type);
    void ResetClaimTime();  // shows the gift that is next

    void RefreshLayout() override;
    void OnBuy() override;
    void OnBuyFail(const Failure& failure) override;
    void OnInfo() override;
    void OnUpdate() override;

private:
    void OnClaimed(RewardType type, const Data::Shared<Data::LootBox::LootBoxDropData>& drop);
    void UpdateWait();

    EverySecond _oldClaimSec;
    bool _isClaiming = false;
};
