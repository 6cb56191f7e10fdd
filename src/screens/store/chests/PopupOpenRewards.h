#pragma once
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/windows/PopupBase.h"

class AnimatedContent;
class AnimationEventSound;
class AnimationSpriteSequence;
class UIRewardedItemsSpawner;

// A chest opens, gives up what it holds one tap at a time, and ends on all of it. The player owns it all already, so
// closing early loses nothing.
class PopupOpenRewards : public PopupBase {
public:
    using Equipments = std::vector<Data::User::EquipmentRewardData>;
    using Skins = std::vector<Data::User::SkinRewardData>;

    Ref<UIRewardedItemsSpawner> StepByStepRewardedItemsSpawner, SummaryRewardedItemsSpawner;
    Ref<SceneObject> PanelSummary;
    Ref<ScrollView> SummaryList;
    float MinSummaryZoom = 1, MaxSummaryZoom = 1;  // between these, few tiles grow to fill the list
    Ref<AnimationUnit> AnimationStepByStepItem;
    Ref<AnimatedContent> PanelItemCount;
    Ref<RichTextLabel> LabelItemCount;
    std::shared_ptr<Sprite> SolidRewardContainer;  // the ground of currency tiles
    Ref<AnimatedContent> PanelItemDetails;
    Ref<AnimationUnit> AnimationItemDetailsChanged;
    Ref<RichTextLabel> LabelItemTitle, LabelItemSubtitle, LabelItemRarity;

    Ref<AnimationUnit> AnimationOpenChest, AnimationChestJump;
    Ref<AnimationSpriteSequence> ImageClosedSequence, ImageBackSequence, ImageFrontSequence;
    Ref<Image> ImageBack, ImageFront;
    Ref<AnimationEventSound> OpenSound;
    Ref<SceneObject> GlowMask;

    void ShowLootBoxReward(Data::LootBoxRarity rarity, const Data::LootBox::LootBoxDropData& dropData);
    void ShowEventReward(Data::CelebrationType type, int ruvizaz, int rez, int xp, const Equipments& equipments,
                         const Skins& skins);
    using PopupBase::Show;
    // Without a look, the contents come out of thin air. While one is open, the next waits until it has closed.
    void Show(const LootBoxManager::UIChestData* chestData, int ruvizaz, int rez, int xp, const Equipments& equipments,
              const Skins& skins);

    void OnChestOpen() { _isChestOpened = true; }  // a cue of the opening
    int ItemsLeft() const;                         // the one that shows included

    void OnFrame() override;
    void Submit() override;  // goes on as a tap does, and then closes

protected:
    void OnHidden() override;

private:
    struct Contents {
        int Ruvizaz, Rez, XP;
        const Equipments& Items;
        const Skins& Outfits;
    };

    void DressChest(const LootBoxManager::UIChestData* chest);
    void FillRewards(UIRewardedItemsSpawner& spawner, const Contents& contents);
    void FillStepByStepRewards(Contents contents);
    void FillSummaryRewards(const Contents& contents);
    void ShowNext();
    void SetItemStepIndex(int index);
    void ShowSummary();

    int _currentStepByStepItemIndex = -1;
    bool _isChestOpened = false;
};
