#pragma once
#include "screens/store/equipment/UIEquipmentItem.h"

class UIEquipmentStat;

// All about one item: its card, name, rarity, level, copies, and a row for each of its stats.
class UIEquipmentInfo : public Component {
public:
    using Item = std::shared_ptr<Equipment>;
    using StatCategory = Data::Equipment::StatCategory;

    Ref<SceneObject> Content, EmptyNote;  // with an item, and without
    Ref<RichTextLabel> NameText, RarityText, LevelText, DuplicatesToUpgrade;
    Ref<SceneObject> EquipmentLoreVideo;
    Ref<SceneObject> TutorialHighlightInfo;
    Ref<Image> ImageContainer;
    Ref<Image> Watermark;  // the item once more, faintly, behind its stats
    std::shared_ptr<Sprite> PowerupContainerImage, StatContainerImage;
    Ref<AnimationUnit> StatPanelPulseScaleAnimation;  // its object holds the rows
    Ref<UIEquipmentStat> StatsInfoTemplate;
    Ref<SceneObject> EquipmentContainer;
    Ref<UIEquipmentItem> EquipmentTemplate;
    std::shared_ptr<SpriteAtlas> EquipmentAtlas;

    bool AlwaysDisplayUpgrade = false;  // the next level shows even without the copies for it

    const Item& EquipmentData() const { return _data; }
    void SetEquipmentData(Item item);  // or none
    void UpdateContent();
    void SetImageContainer(StatCategory category);
    void TrySetImageContainer(StatCategory category);  // only while it is empty
    std::shared_ptr<Sprite> GetEquipmentSprite(const std::string& textureName) const;

    void OnHelp();
    void WatchEquipmentLoreVideo();

private:
    void ShowHead(const Equipment& item);
    void ShowStats(const Equipment& item);
    UIEquipmentStat& Row(size_t index);
    void HideRowsFrom(size_t index);

    Item _data;
    int _upgradeDuplicateCost = 0;
    Ref<UIEquipmentItem> _equipmentUI;
    std::vector<Ref<UIEquipmentStat>> _statsInfo;
};
