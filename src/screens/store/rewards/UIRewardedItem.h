#pragma once
#include "backend/records/Records.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationUnit;

// The tile of one reward. A UIRewardedItemsSpawner makes and fills it.
class UIRewardedItem : public Component {
public:
    Ref<RichTextLabel> LabelValue;
    Ref<RichTextLabel> LabelOldValue;  // what an offer gives otherwise,
    Ref<Rectangle> StrikeImage;        // struck out
    Ref<Image> ImageReward;
    Ref<Image> ImageContainer;
    Ref<AnimationUnit> AnimationGain;

    int Value = 0;
    std::string Title, Subtitle, RarityText;  // translated; shown beside it when it comes out of a chest
    bool ShowRarityText = false;

    void PlayGainAnimation();
};

// ---- what is drawn by lot; a rarity that is none stands for any ----

class UIRewardedItemRandomEquipment : public UIRewardedItem {
public:
    void Init(int rarity);
};

class UIRewardedItemRandomSkin : public UIRewardedItem {
public:
    Ref<Image> CelebrationIcon;

    void Init(int rarity, Data::CelebrationType celebration);
};

class UIRewardedItemRandomBigSkinTorvek : public UIRewardedItem {
public:
    void Init(int rarity);
};
