#pragma once
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/animation/AnimatedContent.h"
#include "screens/store/chests/UILootBoxItem.h"

class AnimationMove;

// The row of chest slots below the level cards. It shows and hides itself.
class UILootBox : public AnimatedContent {
public:
    Ref<UILootBoxItem> LootBoxTemplate;  // its copies go beside it
    // The flight of a chest that was won; it has the same parent as the slots.
    Ref<AnimationUnit> AnimationGainChest;
    Ref<AnimationMove> AnimationGainChestMove;
    Ref<Image> AnimationGainChestImage;

    LootBoxManager::Box CurrentLootboxGainAnimated;  // in flight, or none

    const std::vector<Ref<UILootBoxItem>>& UILootBoxes() const { return _uiLootBoxes; }
    const Data::OrderedMap<int, LootBoxManager::Box>& LootBoxes() const;
    int LootBoxCount() const { return int(_uiLootBoxes.size()); }
    // These three give none where there is no such slot.
    UILootBoxItem* GetLootBoxItemByIndex(int index) const;
    UILootBoxItem* GetReadyToUnlockLootBox() const;
    UILootBoxItem* GetUnlockingLootBox() const;  // or ready to open
    bool HasChestToOpen() const;                 // also while the row is hidden
    bool IsFilled() const;                       // it shows what the player has

    void AnimateChestGain(SceneObject& destination, const LootBoxManager::Box& lootboxData);  // one at a time

    void OnStart() override;
    void OnFrame() override;

protected:
    void OnShow() override { Create(LootBoxManager::Config().MaxCount); }

private:
    void Create(int count);
    void UpdateItems();

    std::vector<Ref<UILootBoxItem>> _uiLootBoxes;  // by slot
};
