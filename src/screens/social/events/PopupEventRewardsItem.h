#pragma once
#include "backend/records/Rewards.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class TranslatedText;
class UIRewardedItemsSpawner;

// One bracket of ranks with what it earns.
class PopupEventRewardsItem : public Component {
public:
    Ref<Image> Container;
    std::shared_ptr<Sprite> SelfContainer, OtherContainer;
    Ref<SceneObject> Arrow;  // points at the player's bracket
    Ref<TranslatedText> LabelRank;
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawner;

    void Init(const Data::User::RewardBundle& rewardBundle, Data::CelebrationType celebration, bool isSelf);
};

// Replaces the tiles by those of a bracket.
void SetRewardVisuals(UIRewardedItemsSpawner& tiles, const Data::User::RewardBundle& bundle,
                      Data::CelebrationType celebration);
