#pragma once
#include "backend/records/Equipment.h"
#include "presentation/widgets/UIToggle.h"

class AnimationUnit;
class Equipment;

// The card of one item, wherever an item is drawn. Its slot type decides which of its parts show.
class UIEquipmentItem : public UIToggle {
public:
    using Item = std::shared_ptr<Equipment>;
    using StatCategory = Data::Equipment::StatCategory;
    using Event = Notice<UIEquipmentItem*>;

    enum class SlotType { Inventory, Loadout, Info, Locked, Shop, Chest, ShopPack };

    struct CategorySpecificUI {
        std::shared_ptr<Sprite> ContainerShape, EmptyRarityIcon;
        Ref<SceneObject> Background, BackgroundLocked;
    };

    // The socket and its picture.
    Ref<Image> ShapeBackground, SelectedImage, RarityImage, OutlineImage;
    std::vector<CategorySpecificUI> CategoryUI;  // by category
    std::shared_ptr<SpriteAtlas> EquipmentAtlas;
    Ref<SceneObject> EquipmentObject;
    Ref<Image> EquipmentImage;
    std::vector<Ref<Image>> StatImages;
    std::vector<Ref<SceneObject>> DisableWhenEmpty;  // and when locked
    Ref<SceneObject> NewItemIcon, EquippedCheckmark;

    // Level and copies.
    Ref<SceneObject> StatPanel, UpgradeablePanel, MaxLevelPanel;
    Ref<Slider> QuantitySlider;
    Ref<RichTextLabel> QuantityText, LevelText;
    Ref<Image> ProgressFilling;
    Color RegularFillingColor = White, UpgradeableFillingColor = White;
    std::shared_ptr<TextStyle> RegularLevelMaterial, UpgradeableLevelMaterial;

    // An item that the player does not own.
    Ref<SceneObject> Lock, LockPanel;
    Ref<RichTextLabel> LockedText;
    std::shared_ptr<Material> LockedImageMaterial;
    Color LockedImageColor = White;

    // Selected in the inventory.
    Ref<SceneObject> EquipButton, UnequipButton, UpgradeButtonPanel;
    Ref<Button> UpgradeButton;
    Ref<RichTextLabel> RuvizazToUpgrade;

    Ref<SceneObject> TutorialHighlight, EquipTutorialHighlight, UpgradeTutorialHighlight;
    Ref<CanvasGroup> FadeGroup;
    std::vector<Ref<Graphic>> ColoredObjects;  // dimmed with a slot of the loadout
    Ref<AnimationUnit> AnimationReadyToUpgrade, PulseScaleAnimation;

    Event OnEquip, OnUnequip, OnUpgrade;

    Item EquipmentData;  // none: an empty socket
    SlotType UIType = SlotType::Inventory;
    StatCategory Category = StatCategory::Stat;

    void SetEquipmentData(Item equipment, SlotType type);  // the only way to fill a card
    void EquipInSlot(Item toEquip);                        // of the loadout, in place of what it holds
    bool Holds(int equipmentID) const;
    bool CanUpgrade() const;
    bool IsLocked() const { return UIType == SlotType::Locked; }
    static std::shared_ptr<Sprite> FindPicture(const SpriteAtlas& atlas, const std::string& textureName);

    // Its buttons.
    void Equip() { InvokeEvent(OnEquip); }
    void Unequip() { InvokeEvent(OnUnequip); }
    void Upgrade();
    void PlayToggleSound();

    void UpdateVisuals() override;
    void OnFrame() override;

private:
    void ShowItem(const Equipment& item);
    void ShowCopies(const Equipment& item);
    void ShowEmptySocket();
    void UpdateSocket(bool isSelected);
    void UpdateButtons(bool isSelected);
    void UpdateStatImages();
    void UpdateStatArea(bool isSelected);
    void UpdateMarks();

    bool IsOneOf(std::initializer_list<SlotType> types) const;
    bool HasCopiesToUpgrade() const;
    void InvokeEvent(Event& action);
    void LaunchConfirm(std::string_view message, Event& action);  // a text key

    bool _canLevelUp = false;
    int _upgradeDuplicateCost = 0, _upgradeRuvizazCost = 0;
};
