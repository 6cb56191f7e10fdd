/*
 * Chooses the pictures for tiles whose reward is drawn by lot, and plays the gain animation of a
 * tile. The Init methods look up a sprite by rarity and hand EntryOf a general one for a rarity
 * without an entry. They write to ImageReward unchecked, so these tiles need that image although
 * the base class registers it as optional.
 */
#include "screens/store/rewards/UIRewardedItem.h"

#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/animation/AnimationUnit.h"

COMPONENT(UIRewardedItem, Component, (LabelValue, OptionalReference), (LabelOldValue, OptionalReference),
          (StrikeImage, OptionalReference), (ImageReward, OptionalReference), (ImageContainer, OptionalReference),
          (AnimationGain, OptionalReference), Value)
COMPONENT(UIRewardedItemRandomEquipment, UIRewardedItem)
COMPONENT(UIRewardedItemRandomSkin, UIRewardedItem, CelebrationIcon)
COMPONENT(UIRewardedItemRandomBigSkinTorvek, UIRewardedItem)

void UIRewardedItem::PlayGainAnimation() {
    if (AnimationGain) AnimationGain->Play();
}

void UIRewardedItemRandomEquipment::Init(int rarity) {
    const EquipmentManager& items = *EquipmentManager::Instance();
    ImageReward->SetSprite(Meta::EntryOf(items.RandomEquipmentRaritySprites, rarity, items.RandomEquipmentSprite));
}

void UIRewardedItemRandomSkin::Init(int rarity, Data::CelebrationType celebration) {
    const SkinsManager& skins = *SkinsManager::Instance();
    ImageReward->SetSprite(Meta::EntryOf(skins.RandomSkinRaritySprites, rarity, skins.RandomSkinSprite));
    CelebrationIcon->SetSprite(CelebrationManager::Instance()->GetRandomSkinIconSprite(celebration));
    // Without a sprite for the celebration the icon is hidden rather than left blank.
    CelebrationIcon->Node().SetActive(CelebrationIcon->Sprite() != nullptr);
}

void UIRewardedItemRandomBigSkinTorvek::Init(int rarity) {
    const auto& pictures = SkinsManager::Instance()->RandomBigSkinRaritySprites;
    // This table has no separate general picture, so its entry 0 takes that part.
    ImageReward->SetSprite(Meta::EntryOf(pictures, rarity, Meta::EntryOf(pictures, 0)));
}
