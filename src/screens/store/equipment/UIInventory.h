#pragma once
#include "presentation/windows/UIWindow.h"
#include "screens/store/equipment/EquipmentOrder.h"
#include "screens/store/equipment/UIEquipmentItem.h"

class ActionButtonVisual;
class AnimatedContent;
class UIAutoScrollRect;
class UIEquipmentInfo;
class UILoadout;
struct Failure;

// The tab of one character's items.
struct EquipmentSectionVisual {
    Data::Equipment::StatCategory Category{};
    Ref<AnimatedContent> EquipmentPanel;
    Ref<SceneObject> ImageTitle;
    Ref<ActionButtonVisual> Button;
    Ref<SceneObject> Notification, TutorialHighlight;
    std::string TextSubtitle;  // its key
};

// All items, owned or not, in a list for each character. Here they are put on, taken off and upgraded.
class UIInventory : public UIWindow {
public:
    using Item = std::shared_ptr<Equipment>;
    using StatCategory = Data::Equipment::StatCategory;

    Ref<ActionButtonVisual> ButtonInventory;  // in the menu's header
    Ref<SceneObject> NotificationEquipments;  // on that button
    Ref<SceneObject> NotificationStat, NotificationPowerup;
    std::vector<EquipmentSectionVisual> SectionVisuals;
    Ref<RichTextLabel> PersonLabel, QuantityText;
    Ref<AnimationUnit> AnimationSectionTitle;

    Ref<SceneObject> TorvekContainer, LunsaContainer;
    Ref<UIAutoScrollRect> AutoScrollTorvek, AutoScrollLunsa;
    Ref<UIToggleGroup> ItemsToggleGroup;
    Ref<UIEquipmentItem> EquipmentTemplate;
    Ref<SceneObject> EquipmentInfoContainer;
    Ref<UIEquipmentInfo> EquipmentInfoTemplate;
    Ref<UILoadout> LoadoutPanel;
    Ref<SceneObject> EmptyInventoryPanel;
    Ref<SceneObject> UpgradeBurst;

    Ref<SceneObject> SortingButton;
    Ref<UIToggle> SortDirectionButton;  // on: ascending
    Ref<RichTextLabel> SortTypeText;
    std::vector<SortConfig> SortOrderInfo;
    SortBy DefaultSortOrder{}, DefaultLockSortOrder{};  // each the first criterion of one of those

    void TryShowStatEquipment() { TryShowCategory(StatCategory::Stat); }
    void TryShowPowerupEquipment() { TryShowCategory(StatCategory::Powerup); }
    void SwapSortType();
    void SortInventory();
    void RemoveItemFromInventoryUI(const Equipment& equipment);
    void CleanAll();

    // ---- for the tutorials ----
    UIEquipmentItem* SelectedItem() const { return _selectedItem; }
    // Of the selected card; they select one if need be.
    SceneObject* TutorialHighlightEquip();
    SceneObject* TutorialHighlightInfo();
    SceneObject* TutorialHighlightTab(StatCategory category) const;  // none: its page is open
    UIEquipmentItem* GetEquipmentItem(const Equipment& equipment) const;
    void ScrollToEquipmentItem(UIEquipmentItem* card);

    void Back() override;
    void OnWake() override;
    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    using Cards = std::vector<Ref<UIEquipmentItem>>;

    // ---- cards ----
    void Populate();
    void UpdateEquipment();
    UIEquipmentItem* AddItemToInventoryUI(const Item& equipment);
    UIEquipmentItem* TakeCard(StatCategory category);
    void ReturnCard(UIEquipmentItem& card);
    void CleanInventory(Cards& cards);
    Cards& CardsOf(StatCategory category);
    UIEquipmentItem* FindCard(int equipmentID) const;
    void SortCards(Cards cards) const;
    bool UpdateEmptyState();

    // ---- categories and selection ----
    void InitializeCategories();
    void TryShowCategory(StatCategory category);
    void ShowCategory(StatCategory category);
    void ShowStatEquipment() { ShowCategory(StatCategory::Stat); }
    void ShowPowerupEquipment() { ShowCategory(StatCategory::Powerup); }
    void SwapCategory();
    void UpdateCaptions();
    void SetCategoryUpgradesSeen();
    void SelectDefaultEquipment(bool selectFirstIfNoneEquipped);
    void Select(UIEquipmentItem& card);
    void OnItemToggle(UIToggle* toggle);
    void SelectOwnItem();
    void FollowLoadoutSlot(const UIEquipmentItem& slot);
    void MarkSeen(UIEquipmentItem& card);
    void UpdateNotifications();

    // ---- requests ----
    void EquipItem(UIEquipmentItem* card);
    void UnequipItem(UIEquipmentItem* card);
    void UpgradeItem(UIEquipmentItem* card);
    void OnEquipped(const Item& item, int unequippedID);
    void OnUnequipped(const Item& item);
    void OnUpgraded(const Item& item);
    void OnEquipFailure(const Failure& failure);
    void EndUpgrade();

    Cards _statEquipment, _powerupEquipment;  // in the order of the configuration
    Cards _spareCards;                        // not the level's pool: every run empties that
    Cards* _currentList = nullptr;            // none before the first opening
    StatCategory _currentCategory = StatCategory::Stat;
    Ref<UIEquipmentItem> _selectedItem;
    Ref<UIEquipmentInfo> _equipmentInfo;
    size_t _sortConfigIndex = 0, _sortLockConfigIndex = 0;
    bool _isEquipping = false, _isUpgrading = false;
    double _lastUpdateNotificationTime = 0;
};
