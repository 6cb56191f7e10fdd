/*
 * Draws one row of the reward list: its frame, an arrow for the player's own bracket, the rank
 * label and the reward tiles. SetRewardVisuals stands apart from the class because the results
 * popup fills its tiles with it too.
 */
#include "screens/social/events/PopupEventRewardsItem.h"

#include "presentation/localization/TranslatedText.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(PopupEventRewardsItem, Component, Container, SelfContainer, OtherContainer, Arrow, LabelRank,
          RewardedItemsSpawner)

void PopupEventRewardsItem::Init(const Data::User::RewardBundle& rewardBundle, Data::CelebrationType celebration,
                                 bool isSelf) {
    Container->SetSprite(isSelf ? SelfContainer : OtherContainer);
    Arrow->SetActive(isSelf);
    static constexpr const char* Podium[] = {"UIEventRewards_First", "UIEventRewards_Second", "UIEventRewards_Third"};
    // Ranks 1 to 3 have their own texts, rank 2 taking Podium[1]. Any other value is named by its
    // upper percentile, so the check also keeps the index inside the array.
    if (rewardBundle.Rank >= 1 && rewardBundle.Rank <= 3)
        LabelRank->SetTextAndParameters(Podium[rewardBundle.Rank - 1], {});
    else
        LabelRank->SetTextAndParameters("UIEventRewards_RankTop", {std::to_string(rewardBundle.ToPercentileRank)});
    SetRewardVisuals(*RewardedItemsSpawner, rewardBundle, celebration);
}

void SetRewardVisuals(UIRewardedItemsSpawner& tiles, const Data::User::RewardBundle& bundle,
                      Data::CelebrationType celebration) {
    // A spawner can be filled more than once, and tiles of an earlier reward would otherwise
    // remain.
    tiles.Clear();
    tiles.SetRuvizaz(bundle.Ruvizaz, false);
    tiles.SetRez(bundle.Rez, false);
    // Equipment and skins are known here by rarity and count, not by item, hence the random tiles.
    for (const auto& [rarity, count] : bundle.Equipments) tiles.AddRandomEquipment(rarity, count);
    if (!bundle.Skins) return;
    for (const auto& [rarity, count] : *bundle.Skins) tiles.AddRandomSkin(rarity, celebration, count);
}
